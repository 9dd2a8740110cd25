#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <string_view>

#include "TestServer.h"

namespace zandrel {

/// The way from players to a backend on this machine. What they ask always arrives; answers may not.
class Road {
public:
    /// Says whether the answer to a function arrives, and may take its time for that. Called by any thread.
    using Passes = std::function<bool(const std::string& function)>;

    Road(const std::string& backend, Passes passesToUse)
        : port(static_cast<std::uint16_t>(std::stoi(backend.substr(backend.rfind(':') + 1)))),
          passes(std::move(passesToUse)) {}

    /// As of a backend on this machine, for which no network is needed.
    std::string Url() const { return "http://localhost:" + std::to_string(server.Port()); }

    /// While it is broken no answer arrives, and news do not, either.
    std::atomic<bool> isBroken = false;
    /// The backend hears no question that begins so.
    std::atomic<const char*> unheard = "";

private:
    void Carry(int player, const std::string& request) {
        const std::string_view lost = unheard.load();
        if (!lost.empty() && request.starts_with(lost)) return;
        const int backend = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(port);
        if (connect(backend, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) {
            TestServer::Write(backend, request);
            request.starts_with("GET /database/events") ? CarryNews(backend, player)
                                                        : CarryAnswer(backend, player, request);
        }
        close(backend);
    }
    void CarryAnswer(int backend, int player, const std::string& request) const {
        constexpr std::string_view FUNCTION = "POST /GameFunction/";
        const std::string answer = server.ReadMessage(backend);
        const std::size_t end = request.find(' ', FUNCTION.size());
        const bool isFunction = request.starts_with(FUNCTION);
        if (isFunction && !passes(request.substr(FUNCTION.size(), end - FUNCTION.size()))) return;
        if (!isBroken) TestServer::Write(player, answer);
    }
    void CarryNews(int backend, int player) const {
        char bytes[4096];
        while (!isBroken && !server.IsEnding()) {
            pollfd waiting[] = {{backend, POLLIN, 0}, {player, POLLIN, 0}};
            if (poll(waiting, 2, 5) <= 0) continue;
            if (waiting[1].revents != 0) return;  // the player has hung up
            const ssize_t count = recv(backend, bytes, sizeof bytes, 0);
            if (count <= 0) return;
            TestServer::Write(player, {bytes, static_cast<std::size_t>(count)});
        }
    }

    const std::uint16_t port;
    const Passes passes;
    TestServer server{[this](int player, const std::string& request) { Carry(player, request); }};
};

}  // namespace zandrel
