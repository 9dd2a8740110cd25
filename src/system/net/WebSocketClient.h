#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/Signal.h"
#include "system/net/HostLookup.h"
#include "system/net/WebSockets.h"

namespace zandrel {

/// One WebSocket to a server. Everything it has to tell is raised inside `Poll`; a listener may open another one or
/// destroy it.
class WebSocketClient {
public:
    Signal<> Opened;
    /// With the close code; also after an attempt that failed.
    Signal<int> Closed;
    Signal<const std::string&> Errored;
    Signal<std::span<const std::uint8_t>> Received;

    /// An address of the form "wss://host:port/path" or "ws://…". A host with several addresses is tried at each of
    /// them. Drops an earlier socket without a word.
    void Open(const std::string& url);
    void Close(int code = WS_NORMAL);
    void Poll();

    bool IsOpen() const { return open; }
    /// Sends one binary message; false while the socket is not open.
    bool Send(std::span<const std::uint8_t> message) { return open && sockets->Send(id, message); }

private:
    void ConnectToNextAddress();
    /// Stops when a listener has ended the attempt.
    void Raise(const std::vector<WebSockets::Event>& events);

    std::unique_ptr<WebSockets> sockets;
    WebSockets::Target target;
    HostLookup lookup;
    std::deque<std::string> untried;  // addresses of the host
    bool connecting = false;
    bool open = false;
    WebSockets::Id id = 0;
    std::shared_ptr<void> attempt;           // lives until the next one, or as long as this
    std::vector<WebSockets::Event> waiting;  // what needs no library, for the next poll
};

}  // namespace zandrel
