#pragma once

#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/GameState.h"
#include "core/EventParameters.h"
#include "core/Signal.h"
#include "protocol/MovementLimitedFlags.h"
#include "protocol/events/PlayerState.h"

namespace zandrel {

enum class UIState;

/// Tells the backend how matches go: who plays what, and how it ends.
class MatchMetrics final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

    /// With all that describes the match; the sub-category may be empty.
    void LogGameEvent(const std::string& eventName, const std::string& subCategory,
                      EventParameters parameters = {}) const;
    /// Somebody leaves while the match could go on for them. To be called while it is still there.
    void OnMatchLeft() const;
    /// The server is gone.
    void OnConnectionLost() const { LogPlainEvent("games_played/round_quit_disconnected"); }

private:
    void OnGameStateChanged(GameState state);
    void LogEndOfGameEvent() const;
    void LogPlainEvent(const char* name) const;
    void LogMovementLimited(MovementLimitedFlags flags) const;
    void AddPlayers(EventParameters& parameters) const;
    void AddChoice(EventParameters& parameters) const;
    void AddTeam(EventParameters& parameters) const;
    Routine LogFrameRate(UIState state);
    Routine LogPing();

    PlayerState lastPlayerState{};
    int numHumansAtStart = 0;
    int numBotsAtStart = 0;
    bool hasWonDefense = false;
    RoutineHandle frameRate;
    RoutineHandle ping;
    std::vector<Subscription> subscriptions;
};

}  // namespace zandrel
