/*
 * Serves players over datagrams and WebSockets as if they were one transport. The constructor
 * opens both servers, then passes their events on through shared signals, marking each id with the
 * transport it came from. Calls for a line go back to the right server by that mark, since both
 * may use the same number. Nothing here polls by itself, so the owner must call Poll.
 */
#include "backend/matches/PlayerLines.h"

#include <stdexcept>

namespace zandrel {

namespace {

constexpr std::uint16_t UDP_PORT = 5056;
constexpr std::uint16_t WEB_PORT = 50001;
constexpr int MOST_TRIES = 20;

}  // namespace

PlayerLines::PlayerLines(Reach reach, Ports ports) {
    // Listen sets `udp` last, so a null `udp` means that no attempt has succeeded yet.
    for (int tries = 0; !udp; ++tries) {
        const bool isUsual = tries == 0 && ports != Ports::FREE;
        try {
            Listen(isUsual ? UDP_PORT : 0, isUsual ? WEB_PORT : 0, reach);
        } catch (const std::runtime_error&) {
            // Fixed ports get a single attempt. Otherwise tries 0 to 20 may fail, and the last
            // failure reaches the caller.
            if (ports == Ports::USUAL || tries == MOST_TRIES) throw;
        }
    }
    // Connected only once both servers stand. The handlers keep `this`, so the object must stay
    // where it is.
    udp->Joined.Add([this](UdpServer::ClientId id) { Joined.Raise({false, id}); });
    udp->Left.Add([this](UdpServer::ClientId id, UdpEnd) { Left.Raise({false, id}); });
    udp->Received.Add([this](UdpServer::ClientId id, std::span<const std::uint8_t> bytes) {
        Received.Raise({false, id}, bytes);
    });
    web->Joined.Add([this](WebSocketServer::ClientId id) { Joined.Raise({true, id}); });
    web->Left.Add([this](WebSocketServer::ClientId id, int) { Left.Raise({true, id}); });
    web->Received.Add([this](WebSocketServer::ClientId id, std::span<const std::uint8_t> bytes) {
        Received.Raise({true, id}, bytes);
    });
}

void PlayerLines::Listen(std::uint16_t udpPort, std::uint16_t webPort, Reach reach) {
    // Kept local until the web server stands too: if that throws, this one is destroyed and gives
    // its port back before the next try.
    auto datagrams = std::make_unique<UdpServer>(udpPort, MOST_PLAYERS, reach);
    // With 0 the system picks the datagram port and the web server asks for the same number, which
    // may be taken for TCP.
    web = std::make_unique<WebSocketServer>(webPort == 0 ? datagrams->Port() : webPort, reach);
    udp = std::move(datagrams);
    port = udpPort == 0 ? udp->Port() : 0;
}

void PlayerLines::Poll() {
    udp->Poll();
    web->Poll();
}

void PlayerLines::Flush() {
    udp->Flush();
}

void PlayerLines::Send(Id line, std::span<const std::uint8_t> message) {
    if (line.isWeb) {
        web->Send(line.number, message);
    } else {
        udp->Send(line.number, message);
    }
}

void PlayerLines::SendReliably(Id line, std::span<const std::uint8_t> message) {
    if (line.isWeb) {
        // WebSockets run over TCP, which already resends and keeps order.
        web->Send(line.number, message);
    } else {
        udp->SendReliably(line.number, message);
    }
}

bool PlayerLines::HasArrived(Id line) const {
    // A web line is reported as done at once, without asking its server.
    return line.isWeb || udp->HasArrived(line.number);
}

void PlayerLines::Disconnect(Id line) {
    if (line.isWeb) {
        web->Disconnect(line.number);
    } else {
        udp->Disconnect(line.number);
    }
}

std::string PlayerLines::AddressOf(Id line) const {
    return line.isWeb ? web->AddressOf(line.number) : udp->AddressOf(line.number);
}

}  // namespace zandrel
