#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

struct _ENetPeer;

namespace zandrel {

/// Why a connection over UDP ended.
enum class UdpEnd : std::uint32_t {
    TIMEOUT = 0,  // the library reports it by this number, so nobody may send it
    REMOTE_CONNECTION_CLOSE = 1,
    CONNECTION_REJECTED = 2,
    DISCONNECT_PEER_CALLED,
    CONNECTION_FAILED,
    UNKNOWN_HOST,
    NETWORK_UNREACHABLE,
    HOST_UNREACHABLE,
};

/// Its name in reports, such as "Timeout".
std::string_view NameOf(UdpEnd end);

/// The most bytes that travel as one datagram. The library would split longer messages and hold up all that follow
/// until every part has come, so those are refused.
inline constexpr std::size_t MAX_DATAGRAM_BYTES = 1372;

/// One message, one datagram: not repeated, not ordered. False when it is too long or the peer is not connected.
bool SendDatagram(_ENetPeer* peer, std::span<const std::uint8_t> message);
/// Repeated until it has arrived, and of any length: for the few messages that a connection begins with.
bool SendReliably(_ENetPeer* peer, std::span<const std::uint8_t> message);

/// What every peer needs from both sides as soon as it is connected.
void OnPeerConnected(_ENetPeer* peer);
/// Once a second both sides ask each connected peer whether it is still there. The library repeats a question after
/// ever longer pauses, so that only a new one gets through soon after the line is back. Time in which this side did not
/// listen itself, since its machine slept or a frame took long, is no silence of the other.
class PeerWatch {
public:
    bool IsDue();
    void Ask(_ENetPeer* peer) const;

private:
    std::uint32_t lastTime = 0;
    std::uint32_t patience = 0;
};

}  // namespace zandrel
