#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "backend/matches/OnlineMatch.h"
#include "backend/matches/PlayerLines.h"

namespace zandrel {

class Errands;

/// Lets players into matches and plays all of them, on the one thread that calls `Step`.
class GameServer {
public:
    GameServer(Office& theOffice, Errands& officeErrands, const ResourceFolder& content, Reach reach,
               PlayerLines::Ports ports);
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
        bool isEntering = false;       // the office looks at its ticket
        OnlineMatch* match = nullptr;  // once the player has joined
        int actor = 0;

        bool HasAsked() const { return match || isEntering; }
    };

    void Welcome(PlayerLines::Id line);
    void LeavePlacesForFriends();
    void BeginSecond();
    void Receive(PlayerLines::Id line, std::span<const std::uint8_t> bytes);
    void Forget(PlayerLines::Id line);
    struct Entry;

    void Join(PlayerLines::Id line, Connection& connection, std::span<const std::uint8_t> bytes);
    void AskForEntry(PlayerLines::Id line, Connection& connection, const std::string& message);
    void Enter(PlayerLines::Id line, Entry& entry);
    /// Takes the step towards a match, and sends the player away with the reason when that is refused.
    void OrRefuse(PlayerLines::Id line, const std::function<void()>& step);
    void LeaveRoom(const std::string& roomId, const std::string& uid);
    void Answer(PlayerLines::Id line, int actor, const std::string& error);
    bool MayBeginMatch(const std::string& address) const;
    std::unique_ptr<OnlineMatch> MakeMatch(const Room& room);
    OnlineMatch& MatchOf(const Entry& entry);
    void EndMatch(OnlineMatch& match);
    void EndRoom(const std::string& id);
    void EndDesertedMatches();
    void SendAway(PlayerLines::Id line);
    void SendAwayTheSilent();

    Office& office;
    Errands& errands;
    const ResourceFolder& resources;
    PlayerLines lines;
    std::map<PlayerLines::Id, Connection> connections;
    std::map<std::string, std::unique_ptr<OnlineMatch>> matches;  // by their rooms
    std::map<std::string, std::string> openRooms;                 // with a match, and who began it; for errands alone
    std::map<std::string, std::size_t> bytesThisSecond;           // of updates, by address
    double lastStep = 0;
};

}  // namespace zandrel
