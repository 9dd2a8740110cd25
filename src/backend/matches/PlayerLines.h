#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "core/Signal.h"
#include "system/net/UdpServer.h"
#include "system/net/WebSocketServer.h"

namespace zandrel {

/// The connections of players, whichever transport they came by.
class PlayerLines {
public:
    static constexpr std::size_t MOST_PLAYERS = 500;

    struct Id {
        bool isWeb = false;
        std::uint32_t number = 0;
        auto operator<=>(const Id&) const = default;
    };

    /// Each transport has a usual port. Free ones are one number for both.
    enum class Ports { USUAL, USUAL_OR_FREE, FREE };
    /// Throws when the ports cannot be had.
    PlayerLines(Reach reach, Ports ports);

    Signal<Id> Joined;
    Signal<Id> Left;
    Signal<Id, std::span<const std::uint8_t>> Received;

    void Poll();
    void Flush();

    void Send(Id line, std::span<const std::uint8_t> message);
    void SendReliably(Id line, std::span<const std::uint8_t> message);
    /// Whether all that was sent reliably is there.
    bool HasArrived(Id line) const;
    void Disconnect(Id line);
    std::string AddressOf(Id line) const;

    /// 0 for the usual ports.
    std::uint16_t Port() const { return port; }

private:
    void Listen(std::uint16_t udpPort, std::uint16_t webPort, Reach reach);

    std::unique_ptr<UdpServer> udp;
    std::unique_ptr<WebSocketServer> web;
    std::uint16_t port = 0;
};

}  // namespace zandrel
