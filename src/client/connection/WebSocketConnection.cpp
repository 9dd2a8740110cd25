#include "client/connection/WebSocketConnection.h"

namespace zandrel {

namespace {

constexpr const char* LOCAL_HOST = "localhost";
constexpr const char* LOCAL_PORT = ":50001";

}  // namespace

WebSocketConnection::WebSocketConnection() {
    subscriptions.push_back(socket.Opened.Subscribe([this] { OnOpened(); }));
    subscriptions.push_back(socket.Closed.Subscribe([this](int code) { OnClosed(WebSocketCodeName(code)); }));
    subscriptions.push_back(socket.Errored.Subscribe([this](const std::string& error) { Errored.Raise(error); }));
    subscriptions.push_back(
        socket.Received.Subscribe([this](std::span<const std::uint8_t> message) { MessageReceived.Raise(message); }));
}

std::string WebSocketConnection::UrlFor(const std::string& address) {
    if (address == LOCAL_HOST) return "ws://" + address + LOCAL_PORT;
    const bool isLocal = address.starts_with(std::string(LOCAL_HOST) + ":");
    return (isLocal ? "ws://" : "wss://") + address;
}

}  // namespace zandrel
