/*
 * Passes the events of a UDP client on to whoever listens to the connection, and messages the
 * other way, with or without repetition until they arrive.
 */
#include "client/connection/UDPConnection.h"

#include "core/Text.h"

namespace zandrel {

UDPConnection::UDPConnection() {
    subscriptions.push_back(client.Connected.Subscribe([this] { OnOpened(); }));
    subscriptions.push_back(client.Disconnected.Subscribe([this](UdpEnd end) { OnClosed(std::string(NameOf(end))); }));
    subscriptions.push_back(client.Errored.Subscribe([this](const std::string& error) { Errored.Raise(error); }));
    subscriptions.push_back(
        client.Received.Subscribe([this](std::span<const std::uint8_t> message) { MessageReceived.Raise(message); }));
}

void UDPConnection::Open(const std::string& address) {
    const std::size_t colon = address.rfind(':');
    const auto port = colon == std::string::npos ? std::nullopt : ParseNumber<std::uint16_t>(address.substr(colon + 1));
    // "host:7000" leads to port 7000 and "host" to 5056. If what follows the last colon is no port
    // number, the whole text stays the address.
    client.Connect(port ? address.substr(0, colon) : address, port.value_or(PORT));
}

void UDPConnection::Deliver(std::span<const std::uint8_t> message, Delivery delivery) {
    if (delivery == Delivery::UNTIL_ARRIVED) {
        client.SendReliably(message);
    } else {
        client.Send(message);
    }
}

}  // namespace zandrel
