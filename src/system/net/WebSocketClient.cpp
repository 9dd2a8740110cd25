/*
 * Takes one connection from a URL through the host lookup and the host's addresses to an open
 * socket. `Open` parses and starts the lookup; `Poll` connects, collects events and hands them to
 * `Raise` for the signals. What `Open` and `Close` have to tell waits in `waiting` for the next
 * poll. `attempt` marks the current connection, so that `Raise` notices when a listener has
 * replaced it or destroyed the client.
 */
#include "system/net/WebSocketClient.h"

#include <libwebsockets.h>
#include <string_view>
#include <utility>

namespace zandrel {

namespace {

constexpr std::size_t MAX_ANSWER_BYTES = 16U << 20U;

WebSockets::Event Failure(std::string_view reason) {
    return {WebSockets::Event::Kind::FAILED, 0, 0, {reason.begin(), reason.end()}};
}

// None when the text is no address of a WebSocket.
std::optional<WebSockets::Target> Parse(std::string url) {
    const char* protocol = nullptr;
    const char* host = nullptr;
    const char* path = nullptr;
    int port = 0;
    // The parser cuts the text up in place and points into it, hence the parameter by value and
    // the copies made before returning.
    if (lws_parse_uri(url.data(), &protocol, &host, &port, &path) != 0) return std::nullopt;
    const bool secure = std::string_view(protocol) == "wss";
    if ((!secure && std::string_view(protocol) != "ws") || !*host || port < 1 || port > 0xFFFF) return std::nullopt;
    // The path comes without its first slash: "a/b" becomes "/a/b".
    return WebSockets::Target{{}, host, std::string("/") + path, static_cast<std::uint16_t>(port), secure};
}

}  // namespace

void WebSocketClient::Open(const std::string& url) {
    // Dropping the old token makes a `Raise` that is still running stop before the old
    // connection's next event.
    attempt = std::make_shared<int>();
    sockets.reset();
    waiting.clear();
    open = false;
    const std::optional<WebSockets::Target> parsed = Parse(url);
    connecting = parsed.has_value();
    if (!parsed) return waiting.push_back(Failure("This is no address of a WebSocket"));
    target = *parsed;
    lookup = HostLookup(target.host, HostLookup::Family::ANY);
}

// An open socket ends through the library, whose CLOSED comes with a later poll; one still
// connecting is dropped and gets its CLOSED from here. Otherwise nothing happens.
void WebSocketClient::Close(int code) {
    if (open) {
        open = false;
        sockets->Close(id, code);
    } else if (std::exchange(connecting, false)) {
        sockets.reset();
        waiting.push_back({WebSockets::Event::Kind::CLOSED, 0, code, {}});
    }
}

void WebSocketClient::Poll() {
    if (connecting && !sockets && lookup.Done()) {
        const std::vector<std::string> found = lookup.Addresses();
        untried.assign(found.begin(), found.end());
        if (untried.empty()) {
            waiting.push_back(Failure("The host is unknown"));
        } else {
            sockets = std::make_unique<WebSockets>(std::nullopt, MAX_ANSWER_BYTES, Reach::NETWORK, target.secure);
            ConnectToNextAddress();
        }
    }
    std::vector<WebSockets::Event> events = std::exchange(waiting, {});
    if (sockets) {
        for (WebSockets::Event& event : sockets->Poll()) {
            // When all of three addresses fail, the first two failures are passed over and only
            // the third is reported.
            if (event.kind == WebSockets::Event::Kind::FAILED && !untried.empty()) {
                ConnectToNextAddress();
            } else {
                events.push_back(std::move(event));
            }
        }
    }
    // Comes last and works on a local list, since a listener may reset `sockets` or destroy this
    // object.
    Raise(events);
}

void WebSocketClient::ConnectToNextAddress() {
    target.address = untried.front();
    untried.pop_front();
    id = sockets->Connect(target);
}

void WebSocketClient::Raise(const std::vector<WebSockets::Event>& events) {
    const std::weak_ptr<void> current = attempt;
    for (const WebSockets::Event& event : events) {
        connecting = false;
        switch (event.kind) {
            case WebSockets::Event::Kind::OPENED:
                open = true;
                Opened.Raise();
                break;
            case WebSockets::Event::Kind::MESSAGE:
                Received.Raise(event.bytes);
                break;
            case WebSockets::Event::Kind::CLOSED:
                open = false;
                Closed.Raise(event.code);
                break;
            case WebSockets::Event::Kind::FAILED:
                open = false;
                Errored.Raise(std::string(event.bytes.begin(), event.bytes.end()));
                // A listener of `Errored` may have ended the attempt; `current` is local, so it
                // can be asked even then.
                if (!current.expired()) Closed.Raise(WS_ABNORMAL);
                break;
        }
        if (current.expired()) return;
    }
}

}  // namespace zandrel
