/*
 * Runs one libwebsockets context, for listening or for connecting out, and turns its callbacks
 * into a list of events. `Send` and `Close` only queue work and ask for a writeable callback; the
 * writing is done when `Poll` services the context, whose callbacks come through `Callback` to
 * `Handle`. A connection's handle carries a pointer to its `Socket`, which `Add` creates and
 * `Remove` destroys, leaving the final event. A nonzero result from `Handle` tells the library to
 * end the connection.
 */
#include "system/net/WebSockets.h"

#include <algorithm>
#include <arpa/inet.h>
#include <chrono>
#include <libwebsockets.h>
#include <utility>

#include "system/net/OwnAddresses.h"
#include "system/net/PortError.h"

namespace zandrel {

namespace {

// 4 MiB of unsent payload for one socket; `Send` gives up on a receiver that falls further behind.
constexpr std::size_t MAX_WAITING_BYTES = 4U << 20U;
constexpr auto LONGEST_POLL = std::chrono::milliseconds(5);  // so that a flood cannot stop the matches
constexpr int SECONDS_TO_ANSWER = 10;
constexpr std::ptrdiff_t MOST_CONNECTIONS = 40;  // of one address in the network, or they would take all there are

std::string AddressOf(lws* handle) {
    char text[64] = {};
    lws_get_peer_simple(handle, text, sizeof text);
    return text;
}

std::string AddressOf(const lws_filter_network_conn_args& caller) {
    char text[INET_ADDRSTRLEN] = {};
    // Listening contexts have IPv6 switched off, so a caller's address is an IPv4 one and the cast
    // holds.
    const auto& address = reinterpret_cast<const sockaddr_in&>(caller.cli_addr);
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
    return text;
}

}  // namespace

std::string WebSocketCodeName(int code) {
    static constexpr std::pair<int, const char*> NAMES[] = {
        {0, "NotSet"},
        {WS_NORMAL, "Normal"},
        {WS_AWAY, "Away"},
        {1002, "ProtocolError"},
        {1003, "UnsupportedData"},
        {1004, "Undefined"},
        {WS_NO_STATUS, "NoStatus"},
        {WS_ABNORMAL, "Abnormal"},
        {1007, "InvalidData"},
        {1008, "PolicyViolation"},
        {WS_TOO_BIG, "TooBig"},
        {1010, "MandatoryExtension"},
        {1011, "ServerError"},
        {1015, "TlsHandshakeFailure"},
    };
    for (const auto& [known, name] : NAMES) {
        if (known == code) return name;
    }
    return std::to_string(code);
}

WebSockets::WebSockets(std::optional<std::uint16_t> port, std::size_t maxMessageBytes, Reach reach,
                       bool knowsCertificates)
    : maxMessage(maxMessageBytes), protocols(std::make_unique<lws_protocols[]>(2)) {
    lws_set_log_level(0, nullptr);  // events tell what went wrong
    // The second entry stays zeroed and marks the end of the list. The library keeps the pointer,
    // so the array is a member and outlives the context.
    protocols[0].name = "zandrel";
    protocols[0].callback = [](lws* handle, lws_callback_reasons reason, void* user, void* bytes, std::size_t size) {
        return Callback(handle, reason, user, bytes, size);
    };
    lws_context_creation_info info{};
    info.port = port ? *port : CONTEXT_PORT_NO_LISTEN;
    info.iface = reach == Reach::NETWORK ? nullptr : "127.0.0.1";
    info.protocols = protocols.get();
    info.user = this;
    // With -1 the process keeps its user and group.
    info.gid = -1;
    info.uid = -1;
    info.timeout_secs = SECONDS_TO_ANSWER;
    // With IPv6 the library would take every interface, whatever it was told.
    if (port) info.options = LWS_SERVER_OPTION_DISABLE_IPV6;
    if (knowsCertificates) info.options |= LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
    // Where the port is taken, the library would forget a part of the context that it makes together with its host.
    info.options |= LWS_SERVER_OPTION_EXPLICIT_VHOSTS;
    context = lws_create_context(&info);
    // The context comes without a host of its own, so one is made here from the same settings. It
    // has no name given and is therefore called "default", by which `Connect` and `Port` find it.
    if (context && lws_create_vhost(context, &info)) return;
    // A constructor that throws gets no destructor call, so the context has to go here.
    lws_context_destroy(context);
    throw PortError("TCP", port.value_or(0));
}

WebSockets::~WebSockets() {
    // Connections that are still open get their last callbacks in here. These use `callers`,
    // `sockets` and `events`, which live until this body is done.
    lws_context_destroy(context);
}

WebSockets::Id WebSockets::Connect(const Target& target) {
    // A game on its own machine needs no way around a proxy that the player's network asks for.
    if (IsThisMachine(target.address)) lws_set_proxy(lws_get_vhost_by_name(context, "default"), ":0");
    Socket& socket = Add(nullptr);
    // Copied now, because `socket` may be destroyed before the return.
    const Id id = socket.id;
    lws_client_connect_info info{};
    info.context = context;
    // The connection goes to the number from the lookup, while `host` is the name for the request
    // and the certificate.
    info.address = target.address.c_str();
    info.port = target.port;
    info.path = target.path.c_str();
    info.host = target.host.c_str();
    info.ssl_connection = target.secure ? LCCSCF_USE_SSL : 0;
    info.local_protocol_name = protocols[0].name;
    // Lets `Handle` find the socket in callbacks that come before the connection stands; until
    // then its `handle` is null, so `Send` and `Close` have to wait for OPENED.
    info.opaque_user_data = &socket;
    // A failure that shows at once has removed the socket and left its event.
    lws_client_connect_via_info(&info);
    return id;
}

bool WebSockets::Send(Id id, std::span<const std::uint8_t> message) {
    const auto entry = sockets.find(id);
    if (entry == sockets.end() || entry->second->closing) return false;
    Socket& socket = *entry->second;
    // With 4194000 bytes waiting, 400 more would pass the 4194304 allowed: the new message is
    // dropped and the socket begins to close.
    if (socket.waitingBytes + message.size() > MAX_WAITING_BYTES) {
        Close(id, WS_ABNORMAL);
        return false;
    }
    // The library writes the frame's header into the LWS_PRE bytes in front of the payload.
    std::vector<std::uint8_t> framed(LWS_PRE + message.size());
    std::copy(message.begin(), message.end(), framed.begin() + LWS_PRE);
    socket.waitingBytes += message.size();
    socket.outgoing.push_back(std::move(framed));
    lws_callback_on_writable(socket.handle);
    return true;
}

void WebSockets::Close(Id id, int code) {
    const auto entry = sockets.find(id);
    // `closing` is set in the same step, so a second call changes neither the code nor the time
    // limit, and `Send` refuses from here on.
    if (entry == sockets.end() || std::exchange(entry->second->closing, true)) return;
    entry->second->closeCode = code;
    lws_callback_on_writable(entry->second->handle);
    // Whoever takes nothing of it any more would stay for ever.
    lws_set_timeout(entry->second->handle, PENDING_TIMEOUT_CLOSE_SEND, SECONDS_TO_ANSWER);
}

std::vector<WebSockets::Event> WebSockets::Poll() {
    const auto latest = std::chrono::steady_clock::now() + LONGEST_POLL;
    // Repeats while a round read, wrote or met a new caller, and stops after a quiet round or when
    // the time is up. Events pile up over the rounds, together with a failure that `Connect` left
    // between polls.
    do {
        busy = false;
        lws_service(context, -1);  // does not wait; 0 would, for ever
    } while (busy && std::chrono::steady_clock::now() < latest);
    return std::exchange(events, {});
}

std::string WebSockets::AddressOf(Id id) const {
    const auto entry = sockets.find(id);
    // Qualified, because the member of the same name hides the free function.
    return entry == sockets.end() ? "" : zandrel::AddressOf(entry->second->handle);
}

std::uint16_t WebSockets::Port() const {
    // Asks the library, since the port that was requested may have been 0.
    return static_cast<std::uint16_t>(lws_get_vhost_listen_port(lws_get_vhost_by_name(context, "default")));
}

int WebSockets::Callback(lws* handle, int reason, void* details, void* bytes, std::size_t size) {
    auto* self = static_cast<WebSockets*>(lws_context_user(lws_get_context(handle)));
    // Handled apart, since `details` holds the caller's address here and there is no `Socket` yet.
    // A result of -1 turns the caller away.
    if (reason == LWS_CALLBACK_FILTER_NETWORK_CONNECTION) {
        self->busy = true;  // others may wait behind this caller
        return self->HasPlaceFor(zandrel::AddressOf(*static_cast<lws_filter_network_conn_args*>(details))) ? 0 : -1;
    }
    return self->Handle(handle, reason, std::span(static_cast<const std::uint8_t*>(bytes), bytes ? size : 0));
}

int WebSockets::Handle(lws* handle, int reason, std::span<const std::uint8_t> bytes) {
    // Noted as soon as the connection is accepted, well before a `Socket` exists, so that
    // unfinished handshakes count in `HasPlaceFor` too.
    if (reason == LWS_CALLBACK_SERVER_NEW_CLIENT_INSTANTIATED) callers[handle] = zandrel::AddressOf(handle);
    if (reason == LWS_CALLBACK_WSI_DESTROY) callers.erase(handle);
    if (reason == LWS_CALLBACK_HTTP) return -1;  // only WebSockets are served
    // Browsers name the page that asks, and none has any business with a game that somebody plays beside it.
    const bool isFromWebPage =
        reason == LWS_CALLBACK_FILTER_PROTOCOL_CONNECTION && lws_hdr_total_length(handle, WSI_TOKEN_ORIGIN) > 0;
    if (isFromWebPage) return -1;
    // An incoming connection gets its `Socket` once the handshake is done, an outgoing one has had
    // it since `Connect`; from the next line on both are treated alike.
    if (reason == LWS_CALLBACK_ESTABLISHED) lws_set_opaque_user_data(handle, &Add(handle));
    auto* socket = static_cast<Socket*>(lws_get_opaque_user_data(handle));
    // Either the handshake is still going on, or `Remove` has cleared the pointer; so no
    // connection reports its end twice.
    if (!socket) return 0;
    switch (reason) {
        case LWS_CALLBACK_ESTABLISHED:
        case LWS_CALLBACK_CLIENT_ESTABLISHED:
            socket->handle = handle;
            events.push_back({Event::Kind::OPENED, socket->id});
            return 0;
        case LWS_CALLBACK_RECEIVE:
        case LWS_CALLBACK_CLIENT_RECEIVE:
            return Read(*socket, bytes);
        case LWS_CALLBACK_SERVER_WRITEABLE:
        case LWS_CALLBACK_CLIENT_WRITEABLE:
            return Write(*socket);
        case LWS_CALLBACK_WS_PEER_INITIATED_CLOSE:
            // The code comes high byte first: 0x03 0xE8 gives 768 + 232 = 1000, WS_NORMAL. When
            // this side began the close, its own code stays.
            if (!socket->closing) socket->closeCode = bytes.size() < 2 ? WS_NO_STATUS : bytes[0] << 8U | bytes[1];
            return 0;
        case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
            // The event is complete before `Remove` runs, which destroys `socket`.
            Remove(handle, {Event::Kind::FAILED, socket->id, 0, {bytes.begin(), bytes.end()}});
            return 0;
        case LWS_CALLBACK_CLOSED:
        case LWS_CALLBACK_CLIENT_CLOSED:
            Remove(handle, {Event::Kind::CLOSED, socket->id, socket->closeCode, {}});
            return 0;
        default:
            return 0;
    }
}

bool WebSockets::HasPlaceFor(const std::string& caller) const {
    const auto isTheirs = [&](const auto& known) { return known.second == caller; };
    // The new caller is not in `callers` yet: with 39 known the 40th gets in, with 40 the next is
    // refused. This machine itself has no limit.
    return IsThisMachine(caller) || std::ranges::count_if(callers, isTheirs) < MOST_CONNECTIONS;
}

WebSockets::Socket& WebSockets::Add(lws* handle) {
    // On the heap, because the library holds the address until `Remove`, whatever the map does
    // meanwhile.
    auto socket = std::make_unique<Socket>();
    socket->id = ++lastId;
    socket->handle = handle;
    return *sockets.emplace(socket->id, std::move(socket)).first->second;
}

void WebSockets::Remove(lws* handle, Event event) {
    // Cleared first, so that a later callback cannot reach the destroyed `Socket`.
    lws_set_opaque_user_data(handle, nullptr);
    sockets.erase(event.id);
    events.push_back(std::move(event));
}

// Writes until the queue is empty or the connection takes no more, and in that case asks to be
// called again. The close is looked at only with an empty queue, which is what lets earlier
// messages go out first.
int WebSockets::Write(Socket& socket) {
    busy = true;
    while (!socket.outgoing.empty() && !lws_send_pipe_choked(socket.handle)) {
        std::vector<std::uint8_t> framed = std::move(socket.outgoing.front());
        socket.outgoing.pop_front();
        const std::size_t size = framed.size() - LWS_PRE;
        // Without LWS_PRE, to match what `Send` added.
        socket.waitingBytes -= size;
        if (lws_write(socket.handle, framed.data() + LWS_PRE, size, LWS_WRITE_BINARY) < 0) return -1;
    }
    if (!socket.outgoing.empty()) {
        lws_callback_on_writable(socket.handle);
        return 0;
    }
    if (!socket.closing) return 0;
    lws_close_reason(socket.handle, static_cast<lws_close_status>(socket.closeCode), nullptr, 0);
    return -1;
}

int WebSockets::Read(Socket& socket, std::span<const std::uint8_t> bytes) {
    busy = true;
    // Checked before storing, so `incoming` never outgrows the limit: with 65536 allowed and 60000
    // stored, another 6000 end the connection. `closeCode` is set for the CLOSED event that
    // follows.
    if (socket.incoming.size() + bytes.size() > maxMessage) {
        socket.closeCode = WS_TOO_BIG;
        lws_close_reason(socket.handle, LWS_CLOSE_STATUS_MESSAGE_TOO_LARGE, nullptr, 0);
        return -1;
    }
    socket.incoming.insert(socket.incoming.end(), bytes.begin(), bytes.end());
    // A message may come in several frames and a frame in several pieces; it is whole when the
    // last frame has nothing left to come.
    if (!lws_is_final_fragment(socket.handle) || lws_remaining_packet_payload(socket.handle) > 0) return 0;
    events.push_back({Event::Kind::MESSAGE, socket.id, 0, std::exchange(socket.incoming, {})});
    return 0;
}

}  // namespace zandrel
