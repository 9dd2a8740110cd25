#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/Signal.h"
#include "engine/net/HostLookup.h"
#include "engine/net/WebSockets.h"

namespace zandrel {

/// One WebSocket to a server. Everything it has to tell is raised inside `Poll`.
class WebSocketClient {
public:
    Signal<> Opened;
    /// With the close code; also after an attempt that failed.
    Signal<int> Closed;
    Signal<const std::string&> Errored;
    Signal<std::span<const std::uint8_t>> Received;

    /// An address of the form "wss://host:port/path" or "ws://…". Drops an earlier socket without a word.
    void Open(const std::string& url);
    void Close(int code = WS_NORMAL);
    void Poll();

    bool IsOpen() const { return open; }
    /// Sends one binary message; false while the socket is not open.
    bool Send(std::span<const std::uint8_t> message) { return open && sockets->Send(id, message); }

private:
    void Raise(const WebSockets::Event& event);

    std::unique_ptr<WebSockets> sockets;
    WebSockets::Target target;
    HostLookup lookup;
    bool lookingUp = false;
    bool open = false;
    WebSockets::Id id = 0;
    int attempt = 0;
    std::vector<WebSockets::Event> waiting;  // what needs no library, for the next poll
};

}  // namespace zandrel
