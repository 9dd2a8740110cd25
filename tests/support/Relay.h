#pragma once

#include <arpa/inet.h>
#include <cstdint>
#include <string>
#include <sys/socket.h>
#include <unistd.h>

namespace zandrel {

/// The line over UDP between one player's program and a server on this machine. It can be cut, and lets the program
/// play as if it were at another address.
class Relay {
public:
    explicit Relay(std::uint16_t server, const std::string& from = "127.0.0.1") {
        Bind(inner, "127.0.0.1", 0);
        Bind(outer, from, 0);
        const sockaddr_in other = AddressOf("127.0.0.1", server);
        connect(outer, reinterpret_cast<const sockaddr*>(&other), sizeof other);
    }
    ~Relay() {
        close(inner);
        close(outer);
    }
    Relay(const Relay&) = delete;
    Relay& operator=(const Relay&) = delete;

    /// Where the program finds the server.
    std::uint16_t Port() const {
        sockaddr_in own{};
        socklen_t size = sizeof own;
        getsockname(inner, reinterpret_cast<sockaddr*>(&own), &size);
        return ntohs(own.sin_port);
    }
    /// Carries what both sides have sent, or loses it.
    void Poll() {
        char bytes[65536];
        socklen_t size = sizeof player;
        ssize_t come = 0;
        while ((come = recvfrom(inner, bytes, sizeof bytes, MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&player),
                                &size)) >= 0) {
            if (!isCut) send(outer, bytes, static_cast<std::size_t>(come), 0);
        }
        while ((come = recv(outer, bytes, sizeof bytes, MSG_DONTWAIT)) >= 0) {
            if (isCut) continue;
            sendto(inner, bytes, static_cast<std::size_t>(come), 0, reinterpret_cast<const sockaddr*>(&player),
                   sizeof player);
        }
    }

    bool isCut = false;

private:
    static sockaddr_in AddressOf(const std::string& address, std::uint16_t port) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_port = htons(port);
        inet_pton(AF_INET, address.c_str(), &place.sin_addr);
        return place;
    }
    static void Bind(int socket, const std::string& address, std::uint16_t port) {
        const sockaddr_in own = AddressOf(address, port);
        bind(socket, reinterpret_cast<const sockaddr*>(&own), sizeof own);
    }

    const int inner = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const int outer = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in player{};
};

}  // namespace zandrel
