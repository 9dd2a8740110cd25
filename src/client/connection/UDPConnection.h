/*
 * Binds the common connection interface to a UDP client, which does the work when it is polled.
 */
#pragma once

#include "client/connection/IConnection.h"
#include "system/net/UdpClient.h"
#include "system/net/UdpTransport.h"

namespace zandrel {

/// The usual way: one datagram for each message.
class UDPConnection final : public IConnection {
public:
    UDPConnection();

    void Poll() override { client.Poll(); }
    bool IsConnected() const override { return client.IsConnected(); }
    // Until the connection stands, a cautious 1024 bytes are given as the limit.
    int MaxPacketSize() const override { return IsConnected() ? int{MAX_DATAGRAM_BYTES} : 1024; }
    const char* Protocol() const override { return "udp"; }

    static constexpr std::uint16_t PORT = 5056;

private:
    void Open(const std::string& address) override;
    void Close() override { client.Disconnect(); }
    void Deliver(std::span<const std::uint8_t> message, Delivery delivery) override;

    UdpClient client;
    // Declared after the client, and so destroyed before it.
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
