#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "core/Signal.h"
#include "system/net/HostLookup.h"
#include "system/net/UdpTransport.h"

struct _ENetEvent;
struct _ENetHost;

namespace zandrel {

/// One connection to a server over UDP. Everything it has to tell is raised inside `Poll`; a listener may connect anew
/// or destroy it.
class UdpClient {
public:
    UdpClient() = default;
    ~UdpClient();
    UdpClient(const UdpClient&) = delete;
    UdpClient& operator=(const UdpClient&) = delete;

    Signal<> Connected;
    /// Also after an attempt that failed; exactly once for each `Connect` that no other one replaced.
    Signal<UdpEnd> Disconnected;
    /// A trouble with the network that the connection may survive.
    Signal<const std::string&> Errored;
    Signal<std::span<const std::uint8_t>> Received;

    /// Three attempts within 3.5 seconds. Ends an earlier connection, which tells its server but not its listeners.
    void Connect(const std::string& host, std::uint16_t port);
    void Disconnect();
    void Poll();

    bool IsConnected() const { return state == State::CONNECTED; }
    bool Send(std::span<const std::uint8_t> message);
    bool SendReliably(std::span<const std::uint8_t> message);

private:
    enum class State { IDLE, LOOKING_UP, CONNECTING, CONNECTED };

    void StartConnecting();
    void Handle(const _ENetEvent& event);
    void HandleSocketError(int error);
    void End(UdpEnd end);
    void Close();

    State state = State::IDLE;
    HostLookup lookup;
    std::uint16_t port = 0;
    _ENetHost* host = nullptr;  // stays after the end, so that the farewell is repeated until it has arrived
    _ENetPeer* peer = nullptr;
    std::optional<UdpEnd> ended;  // to be raised by the next poll
    int lastError = 0;
    PeerWatch watch;
    std::shared_ptr<void> life = std::make_shared<int>();  // tells a poll that this is gone
};

}  // namespace zandrel
