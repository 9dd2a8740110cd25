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
class PlayerComponent;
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

    /// Calls back once for each full period, never overlapping, first after one period. Gives a handle for `StopTimer`,
    /// which may be called from inside the callback.
    virtual int CreateTimer(std::function<void()> callback, int periodMilliseconds) = 0;
    virtual void StopTimer(int timer) = 0;

    virtual std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string& name) = 0;
    virtual std::optional<std::string> LoadResourceTextFile(const std::string& assetPath) = 0;
    virtual std::optional<std::string> LoadResourceBytesFile(const std::string& assetPath) = 0;
    virtual std::optional<std::string> LoadConfigurationResource() = 0;

    /// Delivers the bytes to each of the players as one message. They are valid during the call only.
    virtual void BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) = 0;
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

    /// Books a player's result; the answer goes to `PlayerComponent::NotifyOfPlayerMatchResult`, at once or later.
    virtual void SendPlayerMatchResult(const PlayerMatchResult&) {}
    /// Fetches account data and hands it to `PlayerComponent::StorePlayerDetails`, at once or later. Only here may a
    /// player be given administrator rights.
    virtual void StartGetPlayerDetailsForPlayer(PlayerComponent&) {}

    virtual void LogMatchData(const MatchData&) {}
    virtual void LogMetricsEvent(const std::string& /*name*/, const EventParameters&, const std::string& /*userID*/) {}
    virtual void SetAIDebugInformation(int /*botID*/, const std::string& /*state*/, KessVec2 /*destination*/,
                                       int /*targetID*/, const std::vector<KessVec2>& /*path*/) {}
    virtual std::string GetServerName() { return {}; }
    virtual std::string GetServerRegion() { return {}; }
};

}  // namespace zandrel
