#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/Vector2.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/math/KessVec2.h"
#include "rules/players/MovementStep.h"

namespace zandrel {

class GameManager;
class KessBody;
class PlayerHandler;

/// Walks the player's own figure without waiting for the server. Each step of the prediction clock is a command, which
/// the server carries out with the same physics; what it has not confirmed yet is walked again from wherever it says
/// that the player was.
class MovementPrediction {
public:
    static constexpr std::size_t MAX_UNACKED_PLAYER_COMMANDS = 80;

    MovementPrediction(GameManager& hub, PlayerHandler& walker);

    /// A new player object, whose commands count from 1.
    void Begin();
    /// From the place that the server told last, with what it has not confirmed yet on top. Nothing glides there.
    void Restart(KessVec2 serverPosition, float smoothPredictionTime);
    /// For who cannot walk: the clock goes on without commands.
    void Idle();

    /// Makes the commands that the clock owes, and takes their steps. Gives how many were sent.
    int BuildPlayerCommandsAndPredictPositionIfNecessary();
    void RemovePlayerCommandsUpToIndex(std::uint32_t index);
    void RecalculateClientSidePredictionPositions(std::uint32_t lastProcessedCommandIndex, KessVec2 serverPosition,
                                                  KessVec2 serverVelocity);

    /// Where the figure is to be seen now: a correction by the server is caught up with over some frames.
    Vector2 InterpolateBetweenClientSidePredictions(float frameSeconds);

    /// How far the server's last word lay from what had been predicted; 0 when both agree to the bit.
    float LastCorrection() const { return lastCorrection; }

    /// While the server carries the player about, commands hold no wish.
    bool isServerInControl = false;

private:
    struct PredictedCommand {
        PlayerCommandEvent command;
        Stride stride;
        KessVec2 reached;           // where it led
        KessVec2 lastSafePosition;  // of a digger, then
    };

    KessBody* Body() const;
    bool WaitsForServer();
    void SetStalled(bool waits);
    /// How fast the next command goes. A special dash also lifts the limit of speed.
    struct Pace {
        float speed = 0;
        float specialDashSpeed = 0;
    };
    Pace ChoosePace();
    Pace ChooseDashPace();
    PredictedCommand BuildPlayerCommand(Pace pace);
    PredictedCommand MakeCommand(KessVec2 velocity, KessVec2 push, float specialDashSpeed);
    void Send(const PredictedCommand& step);
    void SendPushesAlone(KessBody& body);
    Stride BuildStride(KessVec2 velocity, KessVec2 push, float specialDashSpeed);
    KessVec2 PopPushVelocityAmount();
    void Step(KessBody& body, PredictedCommand& step);
    void LetPass(KessBody& body, bool isUnderground) const;
    void Replay(KessBody& body);
    Vector2 FirstAnswer() const;
    Vector2 PredictedPosition() const;

    GameManager& gameManager;
    PlayerHandler& player;

    std::vector<PredictedCommand> playerCommands;  // not confirmed yet, oldest first
    std::uint32_t nextPlayerCommandIndex = 1;
    bool isStalled = false;
    float lastPredictedTime = 0;  // of the prediction clock; up to here there are commands
    // Between these two the figure is on its way.
    KessVec2 beforeLastPosition;
    KessVec2 lastPosition;
    /// What the player wanted when the last command was made.
    Vector2 lastWish;
    /// How far the figure is seen from where it is, since the server has corrected it.
    Vector2 visibleError;
    // By the last command that the server has carried out.
    KessVec2 confirmedPosition;
    KessVec2 confirmedSafePosition;
    bool isUnderground = false;  // after the last command
    float lastCorrection = 0;
};

}  // namespace zandrel
