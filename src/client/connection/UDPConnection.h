#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "core/Signal.h"
#include "system/net/UdpClient.h"

namespace zandrel {

/// The line to a game server. All its news come inside `Poll`.
class UDPConnection {
public:
    UDPConnection();

    Signal<> Connected;
    /// With the reason that `Disconnect` was given, or else the network's own.
    Signal<const std::string&> Disconnected;
    Signal<const std::string&> Errored;
    Signal<std::span<const std::uint8_t>> MessageReceived;

    /// A host, which may name its port behind a colon.
    void Connect(const std::string& address);
    void Disconnect(const std::string& reason = "");
    void Poll() { client.Poll(); }
    bool IsConnected() const { return client.IsConnected(); }

    /// One datagram, which may be lost. Nothing while there is no connection.
    void Send(std::span<const std::uint8_t> message) { client.Send(message); }
    void SendReliably(const std::string& message);

    static constexpr std::uint16_t PORT = 5056;
    static constexpr const char* PROTOCOL = "udp";

private:
    UdpClient client;
    std::string disconnectReason;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
