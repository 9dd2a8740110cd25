#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "system/net/Reach.h"

struct lws;
struct lws_context;
struct lws_protocols;

namespace zandrel {

/// The protocol's close codes that are given here; others come from the other side.
enum WebSocketCode : int {
    WS_NORMAL = 1000,
    WS_AWAY = 1001,
    WS_NO_STATUS = 1005,
    WS_ABNORMAL = 1006,
    WS_TOO_BIG = 1009
};

/// A close code's name in reports, such as "Normal"; the number in decimal when it has none.
std::string WebSocketCodeName(int code);

/// What the client's and the server's side share: the library's state, the sockets, and what happened to them.
class WebSockets {
public:
    /// Never used twice.
    using Id = std::uint32_t;

    struct Event {
        enum class Kind { OPENED, FAILED, CLOSED, MESSAGE };

        Kind kind;
        Id id;
        int code = 0;                     // of CLOSED
        std::vector<std::uint8_t> bytes;  // of MESSAGE; the reason of FAILED as text
    };

    struct Target {
        std::string address;  // in numbers
        std::string host;     // as the certificate names it
        std::string path;
        std::uint16_t port = 0;
        bool secure = false;
    };

    /// With a port it listens there, with port 0 on any free one. Throws when the port cannot be had.
    /// Secure targets need `knowsCertificates`, which takes time and memory.
    WebSockets(std::optional<std::uint16_t> port, std::size_t maxMessageBytes, Reach reach = Reach::NETWORK,
               bool knowsCertificates = false);
    ~WebSockets();
    WebSockets(const WebSockets&) = delete;
    WebSockets& operator=(const WebSockets&) = delete;

    Id Connect(const Target& target);
    /// As one binary message. False when the socket is gone, or too slow for what it is sent, which ends it.
    bool Send(Id id, std::span<const std::uint8_t> message);
    /// After what was sent before.
    void Close(Id id, int code);

    /// Does what can be done without waiting, and tells what has happened.
    std::vector<Event> Poll();

    std::string AddressOf(Id id) const;
    std::uint16_t Port() const;
    std::size_t NumOpen() const { return sockets.size(); }

private:
    struct Socket {
        Id id = 0;
        lws* handle = nullptr;
        std::deque<std::vector<std::uint8_t>> outgoing;  // each with the room in front that the library asks for
        std::size_t waitingBytes = 0;
        std::vector<std::uint8_t> incoming;
        bool closing = false;
        int closeCode = WS_ABNORMAL;
    };

    static int Callback(lws* handle, int reason, void* user, void* bytes, std::size_t size);
    int Handle(lws* handle, int reason, std::span<const std::uint8_t> bytes);
    bool HasPlaceFor(const std::string& caller) const;
    Socket& Add(lws* handle);
    void Remove(lws* handle, Event event);
    int Write(Socket& socket);
    int Read(Socket& socket, std::span<const std::uint8_t> bytes);

    std::size_t maxMessage;
    std::unique_ptr<lws_protocols[]> protocols;
    lws_context* context = nullptr;
    std::unordered_map<Id, std::unique_ptr<Socket>> sockets;
    std::unordered_map<const lws*, std::string> callers;  // addresses, also of who never asks for a WebSocket
    std::vector<Event> events;
    Id lastId = 0;
    bool busy = false;  // something moved in this round of the poll
};

}  // namespace zandrel
