/*
 * Sends messages over ENet, sets how long a silent peer is kept, and names the reasons for an end.
 * Both send functions share one helper on channel 0. `PeerWatch::IsDue` has to say true before
 * `Ask` goes round the peers, since it works out the patience that `Ask` hands on.
 */
#include "system/net/UdpTransport.h"

#include <algorithm>
#include <enet/enet.h>

namespace zandrel {

namespace {

constexpr enet_uint32 PATIENCE = 10'000;  // milliseconds without an answer

bool Send(ENetPeer* peer, std::span<const std::uint8_t> message, enet_uint32 flags) {
    ENetPacket* packet = enet_packet_create(message.data(), message.size(), flags);
    if (packet && enet_peer_send(peer, 0, packet) == 0) return true;
    // ENet takes the packet over when the send succeeds; after a refusal it still belongs to this
    // function and would leak.
    if (packet) enet_packet_destroy(packet);
    return false;
}

}  // namespace

std::string_view NameOf(UdpEnd end) {
    switch (end) {
        case UdpEnd::TIMEOUT:
            return "Timeout";
        case UdpEnd::REMOTE_CONNECTION_CLOSE:
            return "RemoteConnectionClose";
        case UdpEnd::CONNECTION_REJECTED:
            return "ConnectionRejected";
        case UdpEnd::DISCONNECT_PEER_CALLED:
            return "DisconnectPeerCalled";
        case UdpEnd::CONNECTION_FAILED:
            return "ConnectionFailed";
        case UdpEnd::UNKNOWN_HOST:
            return "UnknownHost";
        case UdpEnd::NETWORK_UNREACHABLE:
            return "NetworkUnreachable";
        case UdpEnd::HOST_UNREACHABLE:
            return "HostUnreachable";
    }
    // Reached by a number outside the enum that was cast to it.
    return "RemoteConnectionClose";
}

bool SendDatagram(ENetPeer* peer, std::span<const std::uint8_t> message) {
    return message.size() <= MAX_DATAGRAM_BYTES && Send(peer, message, ENET_PACKET_FLAG_UNSEQUENCED);
}

bool SendReliably(ENetPeer* peer, std::span<const std::uint8_t> message) {
    return Send(peer, message, ENET_PACKET_FLAG_RELIABLE);
}

void OnPeerConnected(ENetPeer* peer) {
    // The 0 keeps the library's own limit; with minimum and maximum equal, the length of the
    // silence alone decides.
    enet_peer_timeout(peer, 0, PATIENCE, PATIENCE);
    // By itself the library drops datagrams on purpose as soon as the latency wavers.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
}

bool PeerWatch::IsDue() {
    constexpr enet_uint32 BETWEEN_QUESTIONS = 1000;
    constexpr enet_uint32 LONGEST_PAUSE = 60'000;
    const enet_uint32 passed = enet_time_get() - lastTime;
    if (passed < BETWEEN_QUESTIONS) return false;
    lastTime += passed;
    // What exceeds one second is added: after a gap of 4000 ms the peers get 10000 + 3000 = 13000,
    // and however long the gap, no more than 70000.
    patience = PATIENCE + std::min(passed - BETWEEN_QUESTIONS, LONGEST_PAUSE);
    return true;
}

void PeerWatch::Ask(ENetPeer* peer) const {
    enet_peer_timeout(peer, 0, patience, patience);
    enet_peer_ping(peer);
}

}  // namespace zandrel
