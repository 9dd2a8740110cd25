/*
 * Passes the events of the listening sockets on as signals, in the order they came, with the
 * socket's id as the client's.
 */
#include "system/net/WebSocketServer.h"

namespace zandrel {

namespace {

constexpr std::size_t MAX_MESSAGE_BYTES = 64U << 10U;

}  // namespace

WebSocketServer::WebSocketServer(std::uint16_t port, Reach reach) : sockets(port, MAX_MESSAGE_BYTES, reach) {}

void WebSocketServer::Poll() {
    for (const WebSockets::Event& event : sockets.Poll()) {
        switch (event.kind) {
            case WebSockets::Event::Kind::OPENED:
                Joined.Raise(event.id);
                break;
            case WebSockets::Event::Kind::MESSAGE:
                Received.Raise(event.id, event.bytes);
                break;
            default:
                // Stands for CLOSED: FAILED belongs to outgoing connections, and the server makes
                // none.
                Left.Raise(event.id, event.code);
        }
    }
}

}  // namespace zandrel
