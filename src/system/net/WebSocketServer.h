#pragma once

#include <cstdint>
#include <span>

#include "core/Signal.h"
#include "system/net/Reach.h"
#include "system/net/WebSockets.h"

namespace zandrel {

/// The server's side of `WebSocketClient`, without encryption: that is for the proxy in front of it. Everything it has
/// to tell is raised inside `Poll`.
class WebSocketServer {
public:
    using ClientId = WebSockets::Id;

    /// Port 0 takes any free one. Throws when the port cannot be had.
    explicit WebSocketServer(std::uint16_t port, Reach reach = Reach::NETWORK);

    Signal<ClientId> Joined;
    /// With the close code.
    Signal<ClientId, int> Left;
    Signal<ClientId, std::span<const std::uint8_t>> Received;

    void Poll();
    /// Sends one binary message; false when the client is gone.
    bool Send(ClientId client, std::span<const std::uint8_t> message) { return sockets.Send(client, message); }
    /// After what was sent before; `Left` follows.
    void Disconnect(ClientId client, int code = WS_NORMAL) { sockets.Close(client, code); }

    /// In numbers; empty when the client is gone.
    std::string AddressOf(ClientId client) const { return sockets.AddressOf(client); }

    std::uint16_t Port() const { return sockets.Port(); }
    std::size_t NumClients() const { return sockets.NumOpen(); }

private:
    WebSockets sockets;
};

}  // namespace zandrel
