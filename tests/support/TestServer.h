#pragma once

#include <arpa/inet.h>
#include <atomic>
#include <cstdint>
#include <functional>
#include <poll.h>
#include <string>
#include <string_view>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace zandrel {

/// Answers one request for each connection, byte for byte as the test says, on a port of this machine: any free one, or
/// that of a server that has ended.
class TestServer {
public:
    /// The socket of one connection and the whole request. The connection is closed when the answer returns.
    using Answer = std::function<void(int socket, const std::string& request)>;

    enum class Reading { WHOLE_REQUEST, LEFT_TO_THE_ANSWER };

    explicit TestServer(Answer answerToUse, Reading readingToUse = Reading::WHOLE_REQUEST, std::uint16_t wantedPort = 0)
        : answer(std::move(answerToUse)), reading(readingToUse) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(wantedPort);
        socklen_t size = sizeof address;
        listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        const int yes = 1;
        setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 128);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        accepting = std::thread([this] { Accept(); });
    }
    ~TestServer() {
        ending = true;
        accepting.join();
        for (std::thread& connection : connections)
            connection.join();
        close(listener);
    }

    std::string Url(std::string_view path = "/") const {
        return "http://127.0.0.1:" + std::to_string(port) + std::string(path);
    }
    std::uint16_t Port() const { return port; }

    bool IsEnding() const { return ending; }
    /// For answers that never come: returns when the test ends.
    void WaitForEnd() const {
        while (!ending)
            usleep(1000);
    }

    /// Its head, and as much as that says.
    std::string ReadMessage(int socket) const {
        std::string message;
        std::size_t whole = std::string::npos;
        while (!ending && message.size() < whole) {
            pollfd waiting{socket, POLLIN, 0};
            if (poll(&waiting, 1, 5) <= 0) continue;
            char bytes[4096];
            const ssize_t count = recv(socket, bytes, sizeof bytes, 0);
            if (count <= 0) break;
            message.append(bytes, static_cast<std::size_t>(count));
            const std::size_t head = message.find("\r\n\r\n");
            if (head == std::string::npos) continue;
            const std::size_t length = message.find("Content-Length: ");
            whole = head + 4 + (length < head ? std::stoul(message.substr(length + 16)) : 0);
        }
        return message;
    }

    static void Write(int socket, std::string_view bytes) { send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL); }

private:
    void Accept() {
        while (!ending) {
            pollfd waiting{listener, POLLIN, 0};
            if (poll(&waiting, 1, 5) <= 0) continue;
            const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
            connections.emplace_back([this, socket] {
                answer(socket, reading == Reading::WHOLE_REQUEST ? ReadMessage(socket) : "");
                close(socket);
            });
        }
    }

    Answer answer;
    Reading reading;
    int listener;
    std::uint16_t port = 0;
    std::atomic<bool> ending = false;
    std::thread accepting;
    std::vector<std::thread> connections;
};

}  // namespace zandrel
