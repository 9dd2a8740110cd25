/*
 * Binds the port, runs the library's server on a thread and turns its requests into those of the
 * office. Each request first passes a handler that refuses web pages and whatever is not plain.
 * Posts then wait for a turn, while listeners to events take a place for as long as their stream
 * lasts and are written to by WriteNews. Ending has an order: the server stops, the streams end,
 * and then the thread can be joined.
 */
#include "backend/server/HttpServer.h"

#include <climits>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "backend/Office.h"
#include "backend/live/LiveRequests.h"
#include "backend/server/GuardedServer.h"
#include "core/LoggerBase.h"
#include "system/net/OwnAddresses.h"
#include "system/net/PortError.h"

namespace zandrel {

namespace {

// Callers lets one such address have 50 calls at a time, and a stream holds one throughout, so ten
// remain for other requests.
constexpr int MOST_STREAMS = 40;  // of each address in the network, behind which many friends may be
constexpr const char* JSON_TYPE = "application/json";

std::string WithoutPort(const std::string& host) {
    // "[::1]:80" becomes "[::1]" and "localhost:80" becomes "localhost". Without a colon find
    // gives npos, and substr takes the whole.
    const std::size_t end = host.starts_with('[') ? host.find(']') + 1 : host.find(':');
    return host.substr(0, end);
}

std::string NameOfMachine() {
    char name[256] = {};
    gethostname(name, sizeof name - 1);
    return name;
}

/// Web pages in the player's browser must not reach the backend. They give themselves away by their origin, or by the
/// name under which they were led here.
bool ComesFromWebPage(const httplib::Request& request) {
    const std::string host = WithoutPort(request.get_header_value("Host"));
    const std::string machine = NameOfMachine();
    const bool isOwnName = IsThisMachine(host) || host == "localhost" || host == request.local_addr ||
                           host == machine || host == machine + ".local";
    return request.has_header("Origin") || !isOwnName;
}

std::string TokenOf(const httplib::Request& request) {
    constexpr std::string_view SCHEME = "Bearer ";
    const std::string value = request.get_header_value("Authorization");
    return value.starts_with(SCHEME) ? value.substr(SCHEME.size()) : "";
}

Request Translate(const httplib::Request& request) {
    return {.path = request.path,
            .body = request.body,
            .idToken = TokenOf(request),
            .sender = request.remote_addr,
            .host = WithoutPort(request.get_header_value("Host")),
            .isLocal = IsThisMachine(request.remote_addr)};
}

void Write(const Reply& reply, httplib::Response& response) {
    response.status = reply.status;
    response.set_content(reply.body, JSON_TYPE);
}

/// Writes what comes until one side closes.
bool WriteNews(EventStream& stream, std::chrono::milliseconds betweenSigns, httplib::DataSink& sink) {
    const EventStream::News news = stream.Take(betweenSigns);
    // A line that begins with a colon is a comment in an event stream. Clients skip it, but
    // writing it shows whether the connection still stands.
    std::string text = news.events.empty() ? ":\n\n" : "";
    for (const std::string& event : news.events)
        text += "data: " + event + "\n\n";
    if (!sink.write(text.data(), text.size())) return false;
    // Only after the write, so that the last events still go out before the answer ends.
    if (!news.isOpen) sink.done();
    return true;
}

/// Unlike the library's own options, these let nobody share the port.
void AllowQuickRestart(int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
}

/// Whoever has lost the network says nothing about it: without a limit of its own the system would go on sending to
/// them for a quarter of an hour, and friends would see them online.
void EndLostConnections(int socket) {
    // The time runs only while something sent is not acknowledged. On a quiet stream the signs of
    // life see to that.
    const unsigned milliseconds = 4000;
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
}

}  // namespace

HttpServer::HttpServer(Office& whole, std::uint16_t port, Reach reach, std::string health, double secondsBetweenSigns)
    : office(whole),
      betweenSigns(static_cast<int>(secondsBetweenSigns * 1000)),
      server(std::make_unique<GuardedServer>()) {
    int socket = -1;
    // Set before binding, as the library calls this for the socket it makes then. That happens
    // within this constructor, so a local can take the number.
    server->set_socket_options([&socket](int made) {
        AllowQuickRestart(made);
        EndLostConnections(made);  // also those that are accepted
        socket = made;
    });
    server->set_tcp_nodelay(true);
    AddRoutes(health);
    const char* address = reach == Reach::NETWORK ? "0.0.0.0" : "127.0.0.1";
    const int bound = port == 0 ? server->bind_to_any_port(address) : server->bind_to_port(address, port) ? port : -1;
    if (bound <= 0) throw PortError("TCP", port);
    // The library lets five callers wait for an answer. Whoever comes next would try again a second later.
    listen(socket, SOMAXCONN);
    usedPort = static_cast<std::uint16_t>(bound);
    listening = std::thread([this] { server->listen_after_bind(); });
    // The library's stop does nothing before the server runs, and a destructor that came too early
    // would wait forever for the thread.
    while (!server->is_running())
        std::this_thread::yield();
}

HttpServer::~HttpServer() {
    server->stop();
    // The listening thread returns only when Callers has joined its threads, and those that write
    // news stay until their streams end.
    Guard(office.logger, "HttpServer",
          [this] { office.Do([this] { office.live.EndStreams([](const SignIns::User&) { return true; }); }); });
    listening.join();
}

void HttpServer::AddRoutes(const std::string& health) {
    server->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        const bool isJson = request.get_header_value("Content-Type").starts_with(JSON_TYPE);
        // A page can post a form elsewhere without the browser asking there first, but not as
        // JSON.
        const bool isClient = !ComesFromWebPage(request) && (request.method != "POST" || isJson);
        if (isClient && GuardedServer::IsPlain(request)) return httplib::Server::HandlerResponse::Unhandled;
        Write(RequestError(403, "Backend/NotAllowed").ToReply(), response);
        return httplib::Server::HandlerResponse::Handled;
    });
    const auto answerInTurn = [this](Turns& queue) {
        return [this, &queue](const httplib::Request& request, httplib::Response& response) {
            // Held until the reply is written into the response, so that the processor time of the
            // office is charged to this address.
            const Turns::Turn turn = queue.Take(request.remote_addr);
            Write(office.Answer(Translate(request)), response);
        };
    };
    // Has to stand before the pattern for all posts, as the library takes the first that matches.
    server->Post("/database/here", answerInTurn(turnsOfSigns));
    server->Post(".*", answerInTurn(turns));
    server->Get("/database/events", [this](const httplib::Request& request, httplib::Response& response) {
        try {
            const int most = IsThisMachine(request.remote_addr) ? INT_MAX : MOST_STREAMS;
            const auto place = streams.Take(request.remote_addr, most);
            if (!place) throw RequestError(429, "Backend/TooOften");
            const auto stream = OpenEventStream(office, Translate(request), request.get_param_value("client"));
            // The provider holds the place, which is given back when the library drops it. If
            // opening the stream fails, that happens on leaving the try block.
            response.set_chunked_content_provider(
                "text/event-stream",
                [this, stream, place](std::size_t, httplib::DataSink& sink) {
                    return WriteNews(*stream, betweenSigns, sink);
                },
                [this, stream](bool) {
                    Guard(office.logger, "HttpServer", [&] { office.Do([&] { office.live.Closed(*stream); }); });
                });
        } catch (const RequestError& error) {
            Write(error.ToReply(), response);
        }
    });
    server->Get("/health", [health](const httplib::Request&, httplib::Response& response) {
        response.set_content(health, JSON_TYPE);
    });
    server->Get("/cdn-cgi/trace", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("loc=US\n", "text/plain");
    });
    server->Get("/content/[^/]+/configuration.bytes", [this](const httplib::Request&, httplib::Response& response) {
        response.set_content(office.rules.ConfigurationBytes(), "application/octet-stream");
    });
}

}  // namespace zandrel
