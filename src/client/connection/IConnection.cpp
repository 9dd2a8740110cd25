/*
 * Holds what both kinds of line share: messages that wait for a connection, and the reason for its
 * end. Calls go from here to the transport's Open, Close and Deliver, and it reports back through
 * OnOpened and OnClosed, which raise the signals.
 */
#include "client/connection/IConnection.h"

#include <utility>

#include "client/connection/UDPConnection.h"
#include "client/connection/WebSocketConnection.h"

namespace zandrel {

std::unique_ptr<IConnection> IConnection::Make(GameTransport transport, const ServiceAddresses& backend) {
    if (transport == GameTransport::WEB_SOCKET) return std::make_unique<WebSocketConnection>(backend);
    return std::make_unique<UDPConnection>();
}

void IConnection::Connect(const std::string& address) {
    disconnectReason.clear();
    Open(address);
}

void IConnection::Disconnect(const std::string& reason) {
    disconnectReason = reason;
    Close();
}

void IConnection::Send(std::span<const std::uint8_t> message) {
    SendOrKeep(message, Delivery::ONCE);
}

void IConnection::SendReliably(const std::string& message) {
    SendOrKeep({reinterpret_cast<const std::uint8_t*>(message.data()), message.size()}, Delivery::UNTIL_ARRIVED);
}

void IConnection::SendOrKeep(std::span<const std::uint8_t> message, Delivery delivery) {
    if (IsConnected()) return Deliver(message, delivery);
    queuedMessages.push_back({{message.begin(), message.end()}, delivery});
}

void IConnection::OnOpened() {
    // Waiting messages go out before Connected is raised, so they precede whatever its listeners
    // send.
    for (const Message& message : std::exchange(queuedMessages, {}))
        Deliver(message.bytes, message.delivery);
    Connected.Raise();
}

void IConnection::OnClosed(const std::string& ownReason) {
    // Queue and reason are cleared before the signal, since a listener may connect anew and
    // already send for the next line.
    queuedMessages.clear();
    const std::string asked = std::exchange(disconnectReason, "");
    Disconnected.Raise(asked.empty() ? ownReason : asked);
}

}  // namespace zandrel
