#pragma once

#include <limits>

#include "client/connection/IConnection.h"
#include "system/net/WebSocketClient.h"

namespace zandrel {

/// The same messages over a WebSocket, where nothing gets lost, but everything waits for what is late. It is encrypted
/// unless the server runs on this machine.
class WebSocketConnection final : public IConnection {
public:
    WebSocketConnection();

    void Poll() override { socket.Poll(); }
    bool IsConnected() const override { return socket.IsOpen(); }
    int MaxPacketSize() const override { return std::numeric_limits<int>::max(); }
    const char* Protocol() const override { return "ws"; }

    /// Where a server is found, such as "ws://localhost:50001" or "wss://play.example.org".
    static std::string UrlFor(const std::string& address);

private:
    void Open(const std::string& address) override { socket.Open(UrlFor(address)); }
    void Close() override { socket.Close(); }
    void Deliver(std::span<const std::uint8_t> message, Delivery /*delivery*/) override { socket.Send(message); }

    WebSocketClient socket;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
