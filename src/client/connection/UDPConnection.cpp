#include "client/connection/UDPConnection.h"

#include <utility>

#include "core/Text.h"

namespace zandrel {

UDPConnection::UDPConnection() {
    subscriptions.push_back(client.Connected.Subscribe([this] { Connected.Raise(); }));
    subscriptions.push_back(client.Disconnected.Subscribe([this](UdpEnd end) {
        const std::string asked = std::exchange(disconnectReason, "");
        Disconnected.Raise(asked.empty() ? std::string(NameOf(end)) : asked);
    }));
    subscriptions.push_back(client.Errored.Subscribe([this](const std::string& error) { Errored.Raise(error); }));
    subscriptions.push_back(
        client.Received.Subscribe([this](std::span<const std::uint8_t> message) { MessageReceived.Raise(message); }));
}

void UDPConnection::Connect(const std::string& address) {
    disconnectReason.clear();
    const std::size_t colon = address.rfind(':');
    const auto port = colon == std::string::npos ? std::nullopt : ParseNumber<std::uint16_t>(address.substr(colon + 1));
    client.Connect(port ? address.substr(0, colon) : address, port.value_or(PORT));
}

void UDPConnection::Disconnect(const std::string& reason) {
    disconnectReason = reason;
    client.Disconnect();
}

void UDPConnection::SendReliably(const std::string& message) {
    client.SendReliably({reinterpret_cast<const std::uint8_t*>(message.data()), message.size()});
}

}  // namespace zandrel
