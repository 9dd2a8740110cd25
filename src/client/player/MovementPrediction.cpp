/*
 * Moves a player ahead of the server's answers in steps of STEP seconds.
 * BuildPlayerCommandsAndPredictPositionIfNecessary turns wish, dash and pushes into commands,
 * walks each at once, sends it and keeps it in playerCommands. When the server answers,
 * RecalculateClientSidePredictionPositions drops the commands it has processed, puts the body
 * where the server has it and replays the rest. InterpolateBetweenClientSidePredictions places the
 * figure between the last two positions and adds visibleError, which hides the correction and
 * fades. The queue has to stay in ascending order of index.
 */
#include "client/player/MovementPrediction.h"

#include <algorithm>
#include <cmath>

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr float STEP = KessWorld::DELTA_TIME;
constexpr float DASH_COST = 2;
/// Farther than this nobody glides.
constexpr float LONGEST_GLIDE = 3;

}  // namespace

MovementPrediction::MovementPrediction(GameManager& hub, PlayerHandler& walker) : gameManager(hub), player(walker) {}

KessBody* MovementPrediction::Body() const {
    // Null while the player has no physics component; the callers check for it.
    return player.PhysicsComponent() ? player.PhysicsComponent()->body : nullptr;
}

// --- Beginnings -----------------------------------------------------------------------------------------------------

void MovementPrediction::Begin() {
    playerCommands.clear();
    // Counting from 1 lets an acknowledged index of 0 remove nothing.
    nextPlayerCommandIndex = 1;
    isServerInControl = isUnderground = false;
    Idle();
}

void MovementPrediction::Idle() {
    playerCommands.clear();
    SetStalled(false);
    // Time goes on while idle. If this stayed behind, the next build would walk the whole pause in
    // steps.
    lastPredictedTime = gameManager.smoothPredictionTime;
    if (const KessBody* body = Body()) beforeLastPosition = lastPosition = body->Position();
    visibleError = {};
}

void MovementPrediction::Restart(KessVec2 serverPosition, float smoothPredictionTime) {
    lastPredictedTime = smoothPredictionTime;
    beforeLastPosition = lastPosition = serverPosition;
    confirmedPosition = serverPosition;
    if (KessBody* body = Body()) {
        body->Set(serverPosition, 0);
        // Unlike Idle, a restart keeps the commands that are not yet acknowledged and walks them
        // again from the server's position.
        Replay(*body);
    }
    // No glide here: the figure appears at the new place at once.
    visibleError = {};
}

// --- Commands -------------------------------------------------------------------------------------------------------

int MovementPrediction::BuildPlayerCommandsAndPredictPositionIfNecessary() {
    KessBody* body = Body();
    if (!body) return 0;
    if (gameManager.clientDebugManager->debugSendMultiplePCs) SendPushesAlone(*body);
    // After a longer break, or when a host tells a time that no steps lead to, the player goes on from now.
    constexpr int MOST_STEPS = 200;
    int numSent = 0;
    // With a STEP of 0.05, a last prediction at 1.00 and a present of 1.12, three steps lead to
    // 1.15, so the prediction ends up to one step ahead. While the queue is full,
    // lastPredictedTime stands still, and the steps are made up for later.
    for (int numSteps = 0; lastPredictedTime < gameManager.smoothPredictionTime && !WaitsForServer(); ++numSteps) {
        if (numSteps == MOST_STEPS) {
            lastPredictedTime = gameManager.smoothPredictionTime;
            break;
        }
        PredictedCommand step = BuildPlayerCommand(ChoosePace());
        Step(*body, step);
        lastPredictedTime += STEP;
        // Such a step has moved the body and used up its time, but it is neither sent nor kept,
        // and its index goes to the next command.
        if (!player.sharedPlayerComponent->DoesStateAllowMovement()) continue;
        Send(step);
        ++numSent;
    }
    return numSent;
}

void MovementPrediction::Send(const PredictedCommand& step) {
    // An offline dummy keeps no queue, so it has nothing to wait for and nothing to replay.
    if (!player.isOfflineDummyPlayer) playerCommands.push_back(step);
    player.serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(step.command);
    // Counted up only when a command is sent, so the indices sent have no gaps.
    ++nextPlayerCommandIndex;
}

/// For developers, who want to see what a push alone does.
void MovementPrediction::SendPushesAlone(KessBody& body) {
    // Each pop takes STEP off the pending pushes, so the loop ends when they have run out, or
    // earlier if their sum is zero.
    for (KessVec2 push; (push = PopPushVelocityAmount()).sqrMagnitude() > 0;) {
        PredictedCommand step = MakeCommand(push, push, 0);
        Step(body, step);
        Send(step);
    }
}

bool MovementPrediction::WaitsForServer() {
    if (player.isOfflineDummyPlayer) return false;
    // Asking also updates the stalled state, so the news goes out from here when the queue fills
    // up and when it has room again.
    SetStalled(playerCommands.size() >= MAX_UNACKED_PLAYER_COMMANDS);
    return isStalled;
}

void MovementPrediction::SetStalled(bool waits) {
    // Raised only on a change, however often the same state is set.
    if (std::exchange(isStalled, waits) != waits) gameManager.playerNews->ConnectionStalled.Raise(waits);
}

MovementPrediction::Pace MovementPrediction::ChoosePace() {
    // Choosing a pace spends dash time and counts dash commands, so it must happen exactly once
    // per new command. A replay uses the stored stride instead.
    const Pace pace = player.usingDashAbility ? ChooseDashPace() : Pace{player.regularSpeed};
    int& attackCommands = player.sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack;
    if (attackCommands >= 1) {
        --attackCommands;
        const float speed = gameManager.sharedGameManager->gameData->rogueAttackSpeed;
        // The speed of an attack is not scaled by status effects, as the ordinary pace below is.
        return {speed, SharedGameManager::HasDashAttack(player.Type()) ? speed : 0};
    }
    return {pace.speed * player.Abilities().GetStatusSpeedMultiplier(), pace.specialDashSpeed};
}

MovementPrediction::Pace MovementPrediction::ChooseDashPace() {
    SharedAbilityHandler& abilities = player.Abilities();
    const AbilityType variant = player.dashVariantAbilityType;
    // More than the cost has to be left: from 5, two steps dash and leave 3 and then 1, and the
    // third goes at regular speed. A statistic that does not exist counts as 0.
    if (abilities.GetStatisticValueIfExists(StatisticType::DASH_TIME, 0) <= DASH_COST) {
        abilities.UseAbilityIfPossible(variant, true, false);
        return {player.regularSpeed};
    }
    int& executed = player.sharedPlayerComponent->numDashPlayerCommandsExecuted;
    Pace pace{player.runSpeed};
    if (variant == AbilityType::QUICK_DASH || variant == AbilityType::LONG_DASH) {
        const bool isLong = variant == AbilityType::LONG_DASH;
        // Once the commands of a quick or long dash are used up, the player walks, and no more
        // DASH_TIME is taken.
        if (executed >= (isLong ? GameData::longDashPlayerCommands : GameData::quickDashPlayerCommands)) {
            return {player.regularSpeed};
        }
        ++executed;
        pace.speed = pace.specialDashSpeed = isLong ? GameData::longDashSpeed : GameData::quickDashSpeed;
    }
    abilities.ChangeStatistic(StatisticType::DASH_TIME, -DASH_COST);
    return pace;
}

MovementPrediction::PredictedCommand MovementPrediction::BuildPlayerCommand(Pace pace) {
    // Remembered for FirstAnswer, which acts only while the wish differs from the one in the
    // latest command.
    lastWish = player.commandVelocity;
    const KessVec2 push = PopPushVelocityAmount();
    return MakeCommand(ToKess(player.commandVelocity * pace.speed) + push, push, pace.specialDashSpeed);
}

MovementPrediction::PredictedCommand MovementPrediction::MakeCommand(KessVec2 velocity, KessVec2 push,
                                                                     float specialDashSpeed) {
    PredictedCommand step;
    // The command is still made and sent, only without movement, so index and time run on. A push
    // that was popped for it is spent.
    if (isServerInControl) velocity = push = {};
    // The duration has to fit into 8 bits, so a step may not last longer than 255 ms. A STEP of
    // 0.05 gives 50.
    step.command.durationMS = static_cast<std::uint8_t>(std::lround(STEP * 1000));
    step.command.xDirection = velocity.x;
    step.command.yDirection = velocity.y;
    step.command.index = nextPlayerCommandIndex;
    step.command.simulationTime = gameManager.smoothPredictionTime;
    step.stride = BuildStride(velocity, push, specialDashSpeed);
    return step;
}

Stride MovementPrediction::BuildStride(KessVec2 velocity, KessVec2 push, float specialDashSpeed) {
    const SharedAbilityHandler& abilities = player.Abilities();
    const float walkingSpeed = SharedGameManager::GetWalkingSpeedLimit(abilities);
    // The push is taken out first, so that only the player's own pace counts. Walking at (4, 0)
    // with a push of (0, 6) gives (4, 6), but the own speed is 4 and not fast under a limit of 5.
    const bool isFast = (velocity - push).sqrMagnitude() > walkingSpeed * walkingSpeed;
    const bool isDigger = player.Type() == ObjectType::DIGGER;
    const bool goesUnderground = isDigger && isFast;
    // The exchange moves isUnderground on, so strides must be built once each and in order. Each
    // stride keeps its own before and after, so a replay repeats the same dives without touching
    // the member.
    return {.velocity = velocity,
            .push = push,
            .speedLimit = SharedGameManager::GetSpeedLimit(abilities),
            .specialDashSpeed = isFast ? specialDashSpeed : 0,
            .isDigger = isDigger,
            .wasUnderground = std::exchange(isUnderground, goesUnderground),
            .goesUnderground = goesUnderground};
}

KessVec2 MovementPrediction::PopPushVelocityAmount() {
    KessVec2 sum;
    if (!player.isLocalPlayer) return sum;
    // A push works in full in each step until its time is up: 0.12 seconds at a STEP of 0.05 last
    // for three steps. For anyone but the local player the pushes stay untouched.
    for (ApplyVelocityEvent& push : gameManager.unappliedVelocityEvents) {
        sum += KessVec2{push.xVelocity, push.yVelocity};
        push.pushTime -= STEP;
    }
    std::erase_if(gameManager.unappliedVelocityEvents,
                  [](const ApplyVelocityEvent& push) { return push.pushTime <= 0; });
    return sum;
}

// --- Steps ----------------------------------------------------------------------------------------------------------

void MovementPrediction::Step(KessBody& body, PredictedCommand& step) {
    KessVec2& safePosition = player.sharedPlayerComponent->lastSafePosition;
    beforeLastPosition = body.Position();
    // In a replay the body still has the filter of the newest command, so the one with which this
    // stride began is set first.
    if (step.stride.isDigger) LetPass(body, step.stride.wasUnderground);
    gameManager.sharedGameManager->TakeStride(step.stride, body, safePosition);
    if (step.stride.isDigger) LetPass(body, step.stride.goesUnderground);
    // A replay overwrites what the command had reached before, so the next acknowledgement is
    // compared with the corrected path.
    lastPosition = step.reached = body.Position();
    step.lastSafePosition = safePosition;
}

/// What stands above a digger does not stop it.
void MovementPrediction::LetPass(KessBody& body, bool isUnderground) const {
    KessamarManager& physics = *gameManager.sharedGameManager->kessamarManager;
    body.collisionFilter = isUnderground ? KessBodyFilter::Bind<&KessamarManager::DiggingMoveFilter>(physics)
                                         : KessBodyFilter::Bind<&KessamarManager::DefaultObjectMoveFilter>(physics);
}

void MovementPrediction::Replay(KessBody& body) {
    // The safe position must go back as well, or the replay would start with one from the end of
    // the old path.
    player.sharedPlayerComponent->lastSafePosition = confirmedSafePosition;
    for (PredictedCommand& step : playerCommands)
        Step(body, step);
}

void MovementPrediction::RemovePlayerCommandsUpToIndex(std::uint32_t index) {
    // With 7 to 10 queued, index 8 drops 7 and 8 and confirms what 8 had reached; 10 empties the
    // queue. Index 6 finds nothing to drop, and the confirmed values stay.
    const auto firstLeft = std::find_if(playerCommands.begin(), playerCommands.end(),
                                        [index](const PredictedCommand& step) { return step.command.index > index; });
    if (firstLeft == playerCommands.begin()) return;
    confirmedPosition = std::prev(firstLeft)->reached;
    confirmedSafePosition = std::prev(firstLeft)->lastSafePosition;
    playerCommands.erase(playerCommands.begin(), firstLeft);
}

void MovementPrediction::RecalculateClientSidePredictionPositions(std::uint32_t lastProcessedCommandIndex,
                                                                  KessVec2 serverPosition, KessVec2 serverVelocity) {
    RemovePlayerCommandsUpToIndex(lastProcessedCommandIndex);
    // After the removal, confirmedPosition is where the player was predicted to be at that
    // command, so the difference is the error of the prediction itself, without the steps still
    // under way.
    lastCorrection = (serverPosition - std::exchange(confirmedPosition, serverPosition)).magnitude();
    KessBody* body = Body();
    if (!body) return;
    // Must be read before the body is moved. Seen at 10 and replayed to 9.6, the figure gets an
    // error of 0.4 and starts its glide from where it was; beyond LONGEST_GLIDE it jumps.
    const Vector2 seenBefore = PredictedPosition() + visibleError;
    // Without a step to walk again, the figure finishes the one that it is on.
    const KessVec2 lastStep = lastPosition - beforeLastPosition;
    body->Set(serverPosition, 0);
    body->SetLinearVelocity(serverVelocity);
    beforeLastPosition = serverPosition - lastStep;
    lastPosition = serverPosition;
    Replay(*body);
    visibleError = seenBefore - PredictedPosition();
    if (visibleError.Length() > LONGEST_GLIDE) visibleError = {};
}

// --- What is seen ---------------------------------------------------------------------------------------------------

Vector2 MovementPrediction::PredictedPosition() const {
    // The share of the last step that is still to be shown: predicted up to 1.15, at 1.12 and with
    // a STEP of 0.05, it is 0.6, so the figure has done 40 percent. The clamp makes it stand at
    // lastPosition when time runs past the prediction, as in a stall.
    const float left = (lastPredictedTime - gameManager.smoothPredictionTime) / STEP;
    return ToEngine(lastPosition - (lastPosition - beforeLastPosition) * std::clamp(left, 0.F, 1.F));
}

Vector2 MovementPrediction::InterpolateBetweenClientSidePredictions(float frameSeconds) {
    constexpr float HALVINGS_PER_SECOND = 10;
    // Halves the error every 0.1 seconds at any frame rate: 0.4 becomes 0.2, then 0.1. As each
    // call changes visibleError, it belongs once in a frame.
    visibleError *= std::exp2(-HALVINGS_PER_SECOND * frameSeconds);
    visibleError += FirstAnswer() * frameSeconds;
    return PredictedPosition() + visibleError;
}

/// A new wish has to wait for the next command, up to a whole step. The figure sets off all the same, as fast as it
/// will go then: this is by how much faster than the present command takes it.
Vector2 MovementPrediction::FirstAnswer() const {
    KessBody* body = Body();
    if (!body || player.commandVelocity == lastWish || player.commandVelocity == Vector2{} || isServerInControl) {
        return {};
    }
    // The trial step below moves the real body, so its velocity is kept here and put back with
    // lastPosition afterwards. Otherwise the next command would start from the trial.
    const KessVec2 velocity = body->LinearVelocity();
    gameManager.sharedGameManager->kessamarManager->StepPhysicsUsingVelocity(
        *body, ToKess(player.commandVelocity * player.regularSpeed), true);
    const KessVec2 next = body->Position() - lastPosition;
    body->Set(lastPosition, 0);
    body->SetLinearVelocity(velocity);
    // From a stand, a trial step of 0.2 at a STEP of 0.05 gives a speed of 4, which moves the
    // figure by 0.04 in a frame of 0.01 seconds.
    return ToEngine(next - (lastPosition - beforeLastPosition)) * (1 / STEP);
}

}  // namespace zandrel
