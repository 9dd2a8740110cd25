#pragma once

#include <limits>

#include "accounts/ServiceAddresses.h"
#include "client/connection/IConnection.h"
#include "system/net/WebSocketClient.h"

namespace zandrel {

/// The same messages over a WebSocket, where nothing gets lost, but everything waits for what is late.
class WebSocketConnection final : public IConnection {
public:
    explicit WebSocketConnection(const ServiceAddresses& backendAddresses);

    void Poll() override { socket.Poll(); }
    bool IsConnected() const override { return socket.IsOpen(); }
    int MaxPacketSize() const override { return std::numeric_limits<int>::max(); }
    const char* Protocol() const override { return "ws"; }

    /// Where a server is found, such as "ws://localhost:50001" or "wss://play.example.org". Who hosts for friends has
    /// no certificate: neither the backend nor its matches are encrypted there.
    static std::string UrlFor(const std::string& address, const std::string& backend);

private:
    void Open(const std::string& address) override { socket.Open(UrlFor(address, backend.rooms)); }
    void Close() override { socket.Close(); }
    void Deliver(std::span<const std::uint8_t> message, Delivery /*delivery*/) override { socket.Send(message); }

    const ServiceAddresses& backend;
    WebSocketClient socket;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
