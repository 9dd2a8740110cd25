/*
 * Keeps one ENet connection as a small state machine. Connect only starts the search for the
 * address; Poll begins the connection once that is found, and ENet's events lead to CONNECTED and
 * back to IDLE. End merely notes the reason, and Poll raises it as its last step, when nothing of
 * this object is needed afterwards. `host` may outlive `peer`, since a farewell needs later polls
 * to be delivered.
 */
#include "system/net/UdpClient.h"

#include <cerrno>
#include <enet/enet.h>
#include <system_error>
#include <utility>

namespace zandrel {

UdpClient::~UdpClient() {
    Close();
}

void UdpClient::Connect(const std::string& hostName, std::uint16_t portToUse) {
    Close();
    // An end that was not raised yet belongs to the connection being replaced, and its listeners
    // hear nothing of it.
    ended.reset();
    port = portToUse;
    lookup = HostLookup(hostName, HostLookup::Family::IPV4);
    state = State::LOOKING_UP;
}

void UdpClient::StartConnecting() {
    ENetAddress address{};
    const std::vector<std::string> found = lookup.Addresses();
    if (found.empty() || enet_address_set_host_ip(&address, found[0].c_str()) != 0) return End(UdpEnd::UNKNOWN_HOST);
    address.port = port;
    host = enet_host_create(nullptr, 1, 1, 0, 0);
    peer = host ? enet_host_connect(host, &address, 1, 0) : nullptr;
    if (!peer) return End(UdpEnd::CONNECTION_FAILED);
    enet_peer_timeout(peer, 4, 1, 3000);  // attempts at 0, 0.5 and 1.5 s
    state = State::CONNECTING;
}

void UdpClient::Disconnect() {
    if (state == State::IDLE) return;
    if (peer) enet_peer_disconnect(peer, static_cast<enet_uint32>(UdpEnd::REMOTE_CONNECTION_CLOSE));
    End(UdpEnd::DISCONNECT_PEER_CALLED);
}

void UdpClient::Poll() {
    if (state == State::LOOKING_UP && lookup.Done()) StartConnecting();
    if (state == State::CONNECTED && watch.IsDue()) watch.Ask(peer);
    // Lives on the stack, so that it can still be asked after a listener has destroyed this
    // object; from then on no member may be touched.
    const std::weak_ptr<void> self = life;
    ENetEvent event{};
    int result = 0;
    // A listener may connect anew, which replaces the host.
    while (host && (result = enet_host_service(host, &event, 0)) > 0) {
        Handle(event);
        if (self.expired()) return;
    }
    if (result < 0) HandleSocketError(errno);
    // Emptied before the listener runs, because that may call Connect or destroy this object.
    if (!self.expired() && ended) Disconnected.Raise(*std::exchange(ended, std::nullopt));
}

void UdpClient::Handle(const ENetEvent& event) {
    if (event.type == ENET_EVENT_TYPE_RECEIVE) {
        const std::unique_ptr<ENetPacket, decltype(&enet_packet_destroy)> packet(event.packet, &enet_packet_destroy);
        if (state == State::CONNECTED) Received.Raise(std::span(packet->data, packet->dataLength));
    } else if (state == State::IDLE) {
        Close();  // the farewell has arrived
    } else if (event.type == ENET_EVENT_TYPE_CONNECT) {
        OnPeerConnected(peer);
        state = State::CONNECTED;
        Connected.Raise();
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
        const auto reason = static_cast<UdpEnd>(event.data);
        // A server that never answered counts as a failed attempt, not as a lost connection.
        const bool neverConnected = state == State::CONNECTING && reason == UdpEnd::TIMEOUT;
        End(neverConnected ? UdpEnd::CONNECTION_FAILED : reason);
    }
}

void UdpClient::HandleSocketError(int error) {
    if (state == State::IDLE) return Close();
    if (state == State::CONNECTING) {
        End(error == ENETUNREACH    ? UdpEnd::NETWORK_UNREACHABLE
            : error == EHOSTUNREACH ? UdpEnd::HOST_UNREACHABLE
                                    : UdpEnd::CONNECTION_FAILED);
    }
    // The same error in a row is told once: 101, 101, 113 raise two signals.
    if (std::exchange(lastError, error) != error) Errored.Raise(std::generic_category().message(error));
}

bool UdpClient::Send(std::span<const std::uint8_t> message) {
    if (!IsConnected() || !SendDatagram(peer, message)) return false;
    enet_host_flush(host);  // the next poll would be a frame later
    return true;
}

bool UdpClient::SendReliably(std::span<const std::uint8_t> message) {
    if (!IsConnected() || !zandrel::SendReliably(peer, message)) return false;
    enet_host_flush(host);
    return true;
}

void UdpClient::End(UdpEnd end) {
    state = State::IDLE;
    peer = nullptr;
    ended = end;
}

void UdpClient::Close() {
    // Only a connection not yet ended still has its peer here; this farewell is sent once and not
    // repeated.
    if (peer) enet_peer_disconnect_now(peer, static_cast<enet_uint32>(UdpEnd::REMOTE_CONNECTION_CLOSE));
    state = State::IDLE;
    peer = nullptr;
    lastError = 0;
    if (!host) return;
    enet_host_flush(host);
    enet_host_destroy(std::exchange(host, nullptr));
}

}  // namespace zandrel
