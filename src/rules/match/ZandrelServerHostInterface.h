#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "protocol/RoomProperties.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class Clock;
class EventParameters;
class LoggerBase;
class PathManager;
struct CastleTemplate;
struct MatchData;
struct PlayerMatchResult;

/// Everything that a match needs of whoever hosts it: a dedicated server, the client's own process, or a test. All
/// calls come from the thread that runs the match. What a host has no use for may stay empty.
class ZandrelServerHostInterface {
public:
    virtual ~ZandrelServerHostInterface() = default;

    virtual LoggerBase& Log() = 0;
    /// The match clock and the clock for seeds; must outlive the match.
    virtual const Clock& GetClock() = 0;
    /// Seed of the draws that no client has to repeat.
    virtual std::uint64_t GetUnsynchronisedSeed() = 0;

    /// Calls back once for each 10 ms of the match clock, whatever period is asked for, never overlapping, first after
    /// 10 ms. Gives a handle for `StopTimer`, which may be called from inside the callback.
    virtual int CreateTimer(std::function<void()> callback, int periodMilliseconds) = 0;
    virtual void StopTimer(int timer) = 0;

    virtual std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) = 0;
    virtual std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) = 0;
    virtual std::optional<std::string> LoadResourceBytesFile(const std::string& assetPath) = 0;
    virtual std::optional<std::string> LoadConfigurationResource() = 0;

    /// Delivers the bytes to each of the players as one message. They are valid during the call only.
    virtual void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) = 0;
    virtual void SetCustomPropertyForPlayer(int /*actorNumber*/, const std::string& /*key*/,
                                            const std::string& /*value*/) {}
    virtual void RemoveActor(int /*actorNumber*/, const std::string& /*reason*/) {}
    virtual void RemoveAllActors(const std::string& /*reason*/) {}

    struct PublishedRoom {
        NetworkRoomMode mode = NetworkRoomMode::UNINITIALIZED;
        int teamSize = 1;
        bool visible = true;
        bool open = true;
        int maxPlayers = 0;
        std::string stageID;
        bool isPrivate = false;
    };
    virtual void SetRoomProperties(const PublishedRoom&) {}
    virtual void SendPrivateRoomState(const std::string& /*roomCode*/, NetworkGameState) {}

    /// Books a player's result and hands the match the answer, at once or later.
    virtual void SendPlayerMatchResult(const PlayerMatchResult&) {}
    /// Fetches account data and hands it to the match, at once or later. The user id is empty for a player without an
    /// account, whom only an offline match asks about.
    virtual void StartGetPlayerDetailsForPlayer(int /*actorNumber*/, const std::string& /*userID*/) {}

    virtual void LogMatchData(const MatchData&) {}
    virtual void LogMetricsEvent(const std::string& /*name*/, const EventParameters&, const std::string& /*userID*/) {}

    /// What a watched bot has in mind.
    struct AIDebugInformation {
        int aiPlayerID = 0;
        std::string currentState;
        KessVec2 destination;
        int targetID = -1;  // -1: none
        std::vector<KessVec2> pathPlan;
        /// The cells that the search for a new path has looked at; none when there was no search.
        const PathManager* nodes = nullptr;
    };
    virtual void SetAIDebugInformation(const AIDebugInformation&) {}

    virtual std::string GetServerName() { return {}; }
    virtual std::string GetServerRegion() { return {}; }
};

}  // namespace zandrel
