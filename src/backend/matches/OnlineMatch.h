#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "backend/matches/PlayerLines.h"
#include "backend/matches/Rooms.h"
#include "hosting/ContentHost.h"
#include "hosting/HostedMatch.h"
#include "hosting/MatchTimer.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/players/SharedPlayerData.h"

namespace zandrel {

class Errands;
class Office;
struct MatchIdentity;

/// The match of one room, and the people in it.
class OnlineMatch final : public ContentHost {
public:
    OnlineMatch(Room room, PlayerLines& playerLines, Office& theOffice, Errands& officeErrands,
                const ResourceFolder& content);

    /// The player's actor number; none when the match is closed.
    std::optional<int> Add(PlayerLines::Id line, const std::string& uid, const PlayerProperties& wish,
                           const MatchIdentity& identity, bool waitsForNext);
    void Remove(int actor);
    void Receive(int actor, std::span<const std::uint8_t> update) { match.ReceiveUpdate(actor, update); }

    void Advance(double seconds);
    /// Books what is still open. The lines are closed by who has opened them.
    void Close();
    bool IsOver() const;
    /// 0 while somebody is there.
    double SecondsEmpty() const { return secondsEmpty; }
    const Room& GetRoom() const { return room; }

private:
    struct Player {
        PlayerLines::Id line;
        std::string uid;
        SharedPlayerData details;
        bool hasAnswer = false;  // to its request to join; before, it understands nothing else
    };

    LoggerBase& Log() override;
    const Clock& GetClock() override { return timer.GetClock(); }
    std::uint64_t GetUnsynchronisedSeed() override;
    int CreateTimer(std::function<void()> callback, int periodMilliseconds) override;
    void StopTimer(int timer) override;
    void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) override;
    void RemoveActor(int actorNumber, const std::string& reason) override;
    void RemoveAllActors(const std::string& reason) override;
    void SetRoomProperties(const PublishedRoom& published) override;
    void SendPrivateRoomState(const std::string& roomCode, NetworkGameState state) override;
    void SendPlayerMatchResult(const PlayerMatchResult& result) override;
    void StartGetPlayerDetailsForPlayer(int actorNumber, const std::string& userID) override;
    void LogMatchData(const MatchData& data) override;
    std::string GetServerRegion() override { return "us"; }

    std::string TeamOfStranger(const std::string& uid);
    bool MayWatch(const std::string& uid) const;
    void KeepResultsUntilEnd();
    void BookResults();
    /// As a transaction of the office, for which the match does not wait.
    void AskOffice(std::function<void(Office& asked)> work);

    const Room room;
    PlayerLines& lines;
    Office& office;
    Errands& errands;
    MatchTimer timer;
    double secondsEmpty = 0;
    std::map<int, Player> players;  // by their actor numbers
    int lastActor = 0;
    std::vector<PlayerMatchResult> results;                // to be booked after the step
    std::shared_ptr<void> life = std::make_shared<int>();  // tells late answers that this is gone
    bool hasEnded = false;
    std::map<std::string, std::string> strangers;  // by user id, the teams of who came without one
    bool wasPlayed = false;
    HostedMatch match;
};

}  // namespace zandrel
