#pragma once

#include <map>
#include <memory>
#include <string>

#include "backend/matches/OnlineMatch.h"
#include "backend/matches/PlayerLines.h"

namespace zandrel {

class Clock;

/// Lets players into matches and plays all of them, on the one thread that calls `Step`.
class GameServer {
public:
    GameServer(Office& theOffice, const ResourceFolder& content, Reach reach, PlayerLines::Ports ports);
    ~GameServer();

    void Step();
    /// 0 for the usual ports.
    std::uint16_t Port() const { return lines.Port(); }

private:
    struct Connection {
        std::string address;
        double since = 0;
        double lastHeard = 0;
        int pings = 0;
        int updatesThisSecond = 0;
        int second = 0;
        OnlineMatch* match = nullptr;  // once the player has joined
        int actor = 0;
    };

    void Welcome(PlayerLines::Id line);
    void Receive(PlayerLines::Id line, std::span<const std::uint8_t> bytes);
    void Forget(PlayerLines::Id line);
    void Join(PlayerLines::Id line, Connection& connection, std::span<const std::uint8_t> bytes);
    void Enter(PlayerLines::Id line, Connection& connection, const std::string& request);
    void Answer(PlayerLines::Id line, int actor, const std::string& error);
    OnlineMatch& MatchOf(const Room& room);
    void EndMatch(OnlineMatch& match);
    void SendAway(PlayerLines::Id line);
    void SendAwayTheSilent();

    Office& office;
    const ResourceFolder& resources;
    PlayerLines lines;
    std::map<PlayerLines::Id, Connection> connections;
    std::map<std::string, std::unique_ptr<OnlineMatch>> matches;  // by their rooms
    double lastStep = 0;
};

}  // namespace zandrel
