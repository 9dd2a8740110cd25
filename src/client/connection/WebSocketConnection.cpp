/*
 * Passes the events of a WebSocket on to the connection's listeners and turns a server's address
 * into a URL.
 */
#include "client/connection/WebSocketConnection.h"

#include "core/Text.h"

namespace zandrel {

WebSocketConnection::WebSocketConnection(const ServiceAddresses& backendAddresses) : backend(backendAddresses) {
    subscriptions.push_back(socket.Opened.Subscribe([this] { OnOpened(); }));
    subscriptions.push_back(socket.Closed.Subscribe([this](int code) { OnClosed(WebSocketCodeName(code)); }));
    subscriptions.push_back(socket.Errored.Subscribe([this](const std::string& error) { Errored.Raise(error); }));
    subscriptions.push_back(
        socket.Received.Subscribe([this](std::span<const std::uint8_t> message) { MessageReceived.Raise(message); }));
}

std::string WebSocketConnection::UrlFor(const std::string& address, const std::string& backend) {
    const bool isLocal = address == "localhost" || address.starts_with("localhost:");
    if (!isLocal && !backend.starts_with("http://")) return "wss://" + address;
    const bool hasPort = ParseNumber<std::uint16_t>(address.substr(address.rfind(':') + 1)).has_value();
    return "ws://" + address + (hasPort ? "" : ":50001");
}

}  // namespace zandrel
