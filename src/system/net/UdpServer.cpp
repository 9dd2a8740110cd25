/*
 * Serves many clients through one ENet host. Poll renews the flood filter, frees places held by
 * old knocks, and then handles events within fixed limits: Handle passes them to Join, Leave or
 * Received. Each place among the host's peers has an entry in `ids`, and `clients` leads from the
 * id back to the peer, so callers keep ids that no later client takes over when a place is used
 * again.
 */
#include "system/net/UdpServer.h"

#include <algorithm>
#include <arpa/inet.h>
#include <enet/enet.h>
#include <memory>
#include <ranges>
#include <string>
#include <utility>

#include "system/net/PortError.h"

namespace zandrel {

namespace {

constexpr std::size_t PLACES_TO_REFUSE = 8;  // whoever finds the server full is told so instead of hearing nothing
constexpr std::size_t MAX_KNOCKING = 200;    // on their way in or out, without an answer yet
constexpr std::size_t MAX_CLIENTS_OF_ADDRESS = 100;  // also of those that only knock
constexpr std::size_t MAX_PACKET_BYTES = 64U << 10U;
constexpr int BUFFER_BYTES = 4 << 20;           // while a step takes long; the system may give less
constexpr enet_uint32 DATAGRAMS_AT_ONCE = 256;  // are read by the library before it returns
// So that a flood cannot stop the matches.
constexpr int MAX_EVENTS_IN_A_POLL = 20'000;
constexpr enet_uint32 MAX_DATAGRAMS_IN_A_POLL = 5'000;

bool IsKnocking(const ENetPeer& peer) {
    return peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT || peer.state == ENET_PEER_STATE_DISCONNECTING ||
           peer.state == ENET_PEER_STATE_DISCONNECT_LATER;
}

/// The library asks it about each datagram, and throws away those for which it answers 1.
int ThrowAwayFloods(ENetHost* host, ENetEvent*) {
    return static_cast<FloodFilter*>(host->peers->data)->Admits(host->receivedAddress.host) ? 0 : 1;
}

}  // namespace

UdpServer::UdpServer(std::uint16_t port, std::size_t maxClients, Reach reach) : capacity(maxClients) {
    ENetAddress address{};
    address.host = reach == Reach::NETWORK ? ENET_HOST_ANY : htonl(INADDR_LOOPBACK);
    address.port = port;
    host = enet_host_create(&address, maxClients + MAX_KNOCKING + PLACES_TO_REFUSE, 1, 0, 0);
    if (!host) throw PortError("UDP", port);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, BUFFER_BYTES);
    filter.emplace(host->socket);
    // The intercept function gets nothing of this object but the host, so the first peer's free
    // pointer leads it to the filter. `filter` must stay where it is as long as the host lives.
    host->peers->data = &*filter;
    host->intercept = ThrowAwayFloods;
    ids.resize(host->peerCount);
    pollsKnocked.resize(host->peerCount);
    // Not for THIS_MACHINE, where all clients share one address.
    if (reach == Reach::NETWORK) host->duplicatePeers = MAX_CLIENTS_OF_ADDRESS;
    host->maximumPacketSize = MAX_PACKET_BYTES;
    host->maximumWaitingData = 4 * MAX_PACKET_BYTES;
}

UdpServer::~UdpServer() {
    for (const auto& [id, client] : clients) {
        // One farewell, which nobody repeats, as the host goes right after. Left is not raised.
        enet_peer_disconnect_now(client.peer, static_cast<enet_uint32>(UdpEnd::REMOTE_CONNECTION_CLOSE));
    }
    enet_host_destroy(host);
}

void UdpServer::Poll() {
    filter->Update();
    ForgetOldKnocks();
    if (watch.IsDue()) {
        for (const auto& [id, client] : clients)
            watch.Ask(client.peer);
    }
    // The library counts here also what the filter throws away, so that a flood uses up the limit
    // too.
    host->totalReceivedPackets = 0;
    int numEvents = 0;
    while (numEvents < MAX_EVENTS_IN_A_POLL && host->totalReceivedPackets < MAX_DATAGRAMS_IN_A_POLL) {
        // 256 datagrams without an event, as from a flood, make the library return nothing
        // although more may wait; only fewer than that show that the socket is empty.
        const enet_uint32 before = host->totalReceivedPackets;
        ENetEvent event{};
        if (enet_host_service(host, &event, 0) > 0) {
            ++numEvents;
            Handle(event);
        } else if (host->totalReceivedPackets - before < DATAGRAMS_AT_ONCE) {
            return;  // it has read all there are
        }
    }
}

/// Whoever has asked for a connection, or was sent away, and never answers keeps a place until the library gives up.
void UdpServer::ForgetOldKnocks() {
    std::vector<std::size_t> knocking;
    for (std::size_t place = 0; place < host->peerCount; ++place) {
        const bool isKnocking = IsKnocking(host->peers[place]);
        pollsKnocked[place] = isKnocking ? pollsKnocked[place] + 1 : 0;
        if (isKnocking) knocking.push_back(place);
    }
    if (knocking.size() <= MAX_KNOCKING) return;
    const auto firstOld = knocking.begin() + MAX_KNOCKING;
    // Puts the 200 that have knocked for the fewest polls in front. Of 205 the five that have
    // waited longest are left behind them and lose their places.
    std::ranges::nth_element(knocking, firstOld, {}, [this](std::size_t place) { return pollsKnocked[place]; });
    for (auto place = firstOld; place != knocking.end(); ++place) {
        // A reset produces no event, so Leave has to be called here; it does nothing for those
        // that never joined.
        enet_peer_reset(&host->peers[*place]);
        pollsKnocked[*place] = 0;
        Leave(&host->peers[*place], UdpEnd::TIMEOUT);
    }
}

void UdpServer::Handle(const ENetEvent& event) {
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
        Join(event.peer);
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
        Leave(event.peer, static_cast<UdpEnd>(event.data));
    } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
        const std::unique_ptr<ENetPacket, decltype(&enet_packet_destroy)> packet(event.packet, &enet_packet_destroy);
        const ClientId id = IdOf(event.peer);
        if (clients.contains(id)) Received.Raise(id, std::span(packet->data, packet->dataLength));
    }
}

void UdpServer::Join(ENetPeer* peer) {
    // Whoever was sent away may never answer that.
    const auto numStaying = std::ranges::count(clients | std::views::values, false, &Client::sentAway);
    // With a capacity of 8 and one of 8 clients sent away, 7 stay and a new one is let in.
    if (std::cmp_greater_equal(numStaying, capacity)) {
        enet_peer_disconnect(peer, static_cast<enet_uint32>(UdpEnd::CONNECTION_REJECTED));
        return;
    }
    OnPeerConnected(peer);
    const ClientId id = ++lastId;
    IdOf(peer) = id;
    clients.emplace(id, Client{peer});
    Joined.Raise(id);
}

void UdpServer::Leave(const ENetPeer* peer, UdpEnd end) {
    // The place loses its id at once, since the library gives it to somebody else later. The entry
    // goes before the signal, so that listeners find the client gone.
    const auto client = clients.find(std::exchange(IdOf(peer), 0));
    if (client == clients.end()) return;
    const ClientId id = client->first;
    if (client->second.sentAway) end = UdpEnd::DISCONNECT_PEER_CALLED;
    clients.erase(client);
    Left.Raise(id, end);
}

void UdpServer::Flush() {
    enet_host_flush(host);
}

UdpServer::ClientId& UdpServer::IdOf(const ENetPeer* peer) {
    return ids[static_cast<std::size_t>(peer - host->peers)];
}

ENetPeer* UdpServer::Find(ClientId client) const {
    const auto entry = clients.find(client);
    return entry == clients.end() ? nullptr : entry->second.peer;
}

bool UdpServer::Send(ClientId client, std::span<const std::uint8_t> message) {
    ENetPeer* peer = Find(client);
    return peer && SendDatagram(peer, message);
}

bool UdpServer::SendReliably(ClientId client, std::span<const std::uint8_t> message) {
    ENetPeer* peer = Find(client);
    return peer && zandrel::SendReliably(peer, message);
}

bool UdpServer::HasArrived(ClientId client) const {
    const ENetPeer* peer = Find(client);
    // Counts reliable bytes that were sent and not yet acknowledged; what is merely queued is not
    // among them until a poll or Flush sends it.
    return peer && peer->reliableDataInTransit == 0;
}

std::string UdpServer::AddressOf(ClientId client) const {
    char text[INET_ADDRSTRLEN] = {};
    const ENetPeer* peer = Find(client);
    if (peer) enet_address_get_host_ip(&peer->address, text, sizeof text);
    return text;
}

void UdpServer::Disconnect(ClientId client) {
    const auto entry = clients.find(client);
    // A second call changes nothing. The client stays in `clients` until its farewell is answered
    // or given up, and what was queued for it is sent first.
    if (entry == clients.end() || std::exchange(entry->second.sentAway, true)) return;
    enet_peer_disconnect_later(entry->second.peer, static_cast<enet_uint32>(UdpEnd::REMOTE_CONNECTION_CLOSE));
}

std::uint16_t UdpServer::Port() const {
    return host->address.port;
}

}  // namespace zandrel
