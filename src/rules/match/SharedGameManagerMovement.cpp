// The step of a player that the server and the client's prediction both compute.

#include <algorithm>
#include <array>
#include <cmath>

#include "core/LoggerBase.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/MovementStep.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// The difference must stay below this, so a command exactly 5 away is already refused.
constexpr float LONGEST_TIME_DIFFERENCE = 5;
// A speed of 3 allows 3.1, so small rounding differences do not turn a walk into a dash.
constexpr float SPEED_TOLERANCE = 0.1F;
/// A dash may overdraw its energy a little, since client and server count it at different moments.
constexpr float LOWEST_DASH_ENERGY = -10;
// The price is per command, not per dash. From 0, a plain dash can go on for five commands,
// through -2, -4, -6 and -8 to -10, where the next is refused.
constexpr float DASH_COST = 2;
// At this price a single command takes the energy from 0 to the floor.
constexpr float LONG_DASH_COST = 10;
/// So many commands, of 0.05 s each, may ignore what slows a player: its client hears of that late, and counts its end
/// by a clock of its own.
constexpr int MOST_HASTY_COMMANDS = 15;

// PLAIN covers ordinary dashes as well as walking. What tells them apart is usingDashThisUpdate in
// the result.
enum class StepKind { PLAIN, DASH_ATTACK, QUICK_DASH, LONG_DASH };

}  // namespace

/// One command on its way through the rules.
struct SharedGameManager::MovementStep {
    // The references lead to the caller's objects, so counters and energy changed during the step
    // outlast it. Velocity, push, pace and result belong to this one command.
    SharedGameManager& shared;
    KessBody& body;
    SharedAbilityHandler& abilities;
    SharedPlayerComponent& player;
    // This includes the push. The player's own movement is velocity minus push, and only that part
    // is judged and slowed.
    KessVec2 velocity;
    KessVec2 push;
    int& numHastyCommands;
    // Members are initialized in the order they are declared, so this must stay below abilities.
    const ObjectType type = abilities.objectType;
    MovementStepResult result{};

    /// What stuns, slows and disguises leave of the player's speed.
    float pace = 1;

    void ChoosePace() {
        // A charge or a block ends when the player lets go, of which the client knows first.
        float multiplier = abilities.GetStatusSpeedMultiplier();
        const GameData& data = *shared.gameData;
        if (abilities.GetStatisticValueIfExists(StatisticType::CHARGING, 0) > 0) {
            // Dividing takes the slowdown out of the product again: if charging alone halves the
            // speed, 0.5 / 0.5 gives 1, and the player counts as not slowed.
            multiplier /= data.chargingShotSpeedMultiplier;
        }
        if (abilities.GetStatisticValueIfExists(StatisticType::BLOCKING, 0) > 0) {
            multiplier /= data.blockingSpeedMultiplier;
        }
        if (multiplier >= 1) numHastyCommands = 0;
        const bool isDashAttack = player.numDashPlayerCommandsRemainingThisAttack > 0;
        // A command that already keeps to the slower pace uses up no allowance. With a walking
        // limit of 3.1 and a multiplier of 0.5, anything up to 1.55 passes.
        if (multiplier >= 1 || isDashAttack || !IsFasterThan(GetWalkingSpeedLimit(abilities) * multiplier)) return;
        // Fifteen commands of 0.05 s give 0.75 s of grace. The count then stays at its maximum
        // until a command arrives with no slowdown in force, so every further hasty command is
        // slowed.
        if (numHastyCommands < MOST_HASTY_COMMANDS) {
            ++numHastyCommands;
        } else {
            pace = multiplier;
        }
    }

    /// Nobody dashes by being pushed.
    bool IsFast() const { return IsFasterThan(GetWalkingSpeedLimit(abilities)); }

    /// What a command means that is faster than walking.
    StepKind JudgeFastCommand() {
        if (player.numDashPlayerCommandsRemainingThisAttack > 0) {
            // The count drops before it is compared, so the command that takes it from 1 to 0
            // reports the attack as done. A dash attack costs no dash energy.
            result.dashAttackDone = --player.numDashPlayerCommandsRemainingThisAttack == 0;
            return StepKind::DASH_ATTACK;
        }
        // A count below 0 bars even an ordinary dash, however much energy is left.
        if (player.numDashPlayerCommandsRemainingThisAttack < 0) return SlowDown("ConsumeClientUpdate cheating rogue ");
        if (abilities.GetStatisticValueIfExists(StatisticType::DASH_TIME, 0) <= LOWEST_DASH_ENERGY) {
            return SlowDown("ConsumeClientUpdate cheating dasher");
        }
        const AbilityType variant = shared.gameData->GetDashVariantAbilityTypeForPlayer(type);
        // While the prototype is switched off, every character has the ordinary dash, whatever
        // variant is set for it.
        if (variant == AbilityType::DASH || !shared.gameData->isDashPrototypeEnabled) {
            return Dash(DASH_COST, StepKind::PLAIN);
        }
        // This is a reference, so the increments below reach the player and limit the dash across
        // commands. ConsumePlayerCommand sets it back to 0 at the first command that is not fast.
        int& executed = player.numDashPlayerCommandsExecuted;
        if (variant == AbilityType::QUICK_DASH && executed < GameData::quickDashPlayerCommands) {
            ++executed;
            return Dash(DASH_COST, StepKind::QUICK_DASH);
        }
        if (variant == AbilityType::LONG_DASH && executed < GameData::longDashPlayerCommands) {
            ++executed;
            return Dash(LONG_DASH_COST, StepKind::LONG_DASH);
        }
        return StepKind::PLAIN;
    }

    void Move(StepKind kind, std::vector<KessBody*>& bodiesTouchedByDash) {
        // A dash attack never comes here with a pace below 1, because ChoosePace leaves the pace
        // alone while attack commands remain. Otherwise SpecialDashSpeed would give 0 for it and
        // stop the player.
        if (pace < 1) SlowDownTo(PayForFullSpeed(kind) * pace);
        // A character without a dash attack may still have such commands counted, but then moves
        // under the usual speed limit and touches nobody.
        const bool isDashAttack = kind == StepKind::DASH_ATTACK && HasDashAttack(type);
        // The stride copies the velocity, so any slowing must be finished by now. For a digger,
        // dashing is what takes it underground.
        shared.TakeStride(
            {.velocity = velocity,
             .push = push,
             .speedLimit = GetSpeedLimit(abilities),
             .specialDashSpeed = isDashAttack ? shared.gameData->rogueAttackSpeed : SpecialDashSpeed(kind),
             .isDigger = type == ObjectType::DIGGER,
             .wasUnderground = abilities.GetStatisticValueIfExists(StatisticType::DIGGING, 0) > 0,
             .goesUnderground = result.usingDashThisUpdate},
            body, player.lastSafePosition);
        // This follows the stride because it needs the body where the stride has left it.
        if (isDashAttack) player.UpdateBodiesTouchedByRogueDashAttack(type, body, bodiesTouchedByDash);
    }

private:
    // Comparing squares saves a root but drops the sign, so the limit must not be negative: -2
    // would act like 2.
    bool IsFasterThan(float limit) const { return (velocity - push).sqrMagnitude() > limit * limit; }

    /// A slowed dash is no faster than walking, and costs as much as any other.
    float PayForFullSpeed(StepKind kind) {
        // Quick, long and ordinary dashes were charged in Dash already, so these two exits only
        // return the speed and avoid a second charge.
        if (kind != StepKind::PLAIN) return SpecialDashSpeed(kind);
        if (result.usingDashThisUpdate) return GetSpeedLimit(abilities);
        if (abilities.GetStatisticValueIfExists(StatisticType::DASH_TIME, 0) <= 0)
            return GetWalkingSpeedLimit(abilities);
        // The command was hasty but not recorded as a dash. With energy left it is treated as a
        // dash that was slowed down, so it pays the ordinary price and is measured against the
        // higher limit.
        abilities.ChangeStatistic(StatisticType::DASH_TIME, -DASH_COST);
        return GetSpeedLimit(abilities);
    }

    void SlowDownTo(float limit) {
        // Only the player's own part is shortened: without a push, (3, 4) has length 5, and a
        // limit of 2.5 makes it (1.5, 2).
        if (IsFasterThan(limit)) velocity = (velocity - push).normalized() * limit + push;
    }

    StepKind SlowDown(const char* accusation) {
        shared.Log().Warn("SharedGameManager {0}", accusation);
        // The player keeps the direction but moves at speed 1, plus whatever push there is.
        velocity = (velocity - push).normalized() + push;
        return StepKind::PLAIN;
    }

    StepKind Dash(float cost, StepKind kind) {
        result.usingDashThisUpdate = true;
        abilities.ChangeStatistic(StatisticType::DASH_TIME, -cost);
        return kind;
    }

    static float SpecialDashSpeed(StepKind kind) {
        if (kind == StepKind::QUICK_DASH) return GameData::quickDashSpeed;
        return kind == StepKind::LONG_DASH ? GameData::longDashSpeed : 0;
    }
};

MovementStepResult SharedGameManager::ConsumePlayerCommand(const PlayerCommandEvent& command, const MovingPlayer& mover,
                                                           std::vector<KessBody*>& bodiesTouchedByDash) {
    // Written with a negation so that a time that is not a number is refused too, since every
    // comparison with it is false. A refused command changes neither the body nor any counter.
    if (!(std::abs(command.simulationTime - GetServerTime()) < LONGEST_TIME_DIFFERENCE)) return {};
    MovementStep step{*this,
                      mover.body,
                      mover.abilities,
                      mover.player,
                      {command.xDirection, command.yDirection},
                      mover.push,
                      mover.numHastyCommands};
    // This is set before the velocity is checked, so a command with a broken velocity still counts
    // as consumed.
    step.result.didConsumeCommandThisUpdate = true;
    // One test covers both components, because infinity and NaN survive squaring and adding.
    if (!std::isfinite(step.velocity.sqrMagnitude())) {
        Log().Error("SharedGameManager.ConsumeClientUpdate StepPhysicsUsingVelocity ot: {0}, velocity: {1}",
                    NameOf(step.type), step.velocity.ToString());
        // The push is cleared as well, because it was part of what the velocity should contain.
        // The player makes no movement of its own in this step.
        step.velocity = step.push = {};
    }
    // The pace must be chosen before the command is judged. On the last command of a dash attack
    // the judging lowers the count to 0, and ChoosePace would then no longer exempt it.
    step.ChoosePace();
    StepKind kind = StepKind::PLAIN;
    if (step.IsFast()) {
        kind = step.JudgeFastCommand();
    } else {
        // A single command at walking speed ends a quick or long dash and makes the full number of
        // commands available again.
        mover.player.numDashPlayerCommandsExecuted = 0;
    }
    step.Move(kind, bodiesTouchedByDash);
    return step.result;
}

// --- Strides --------------------------------------------------------------------------------------------------------

float SharedGameManager::GetWalkingSpeedLimit(const SharedAbilityHandler& abilities) {
    return abilities.GetStatisticValue(StatisticType::SPEED) + SPEED_TOLERANCE;
}

float SharedGameManager::GetSpeedLimit(const SharedAbilityHandler& abilities) {
    // The larger value wins so that a raised SPEED is not cut: with SPEED 4 and MAX_SPEED 3, the
    // limit is 4.1.
    return std::max(GetWalkingSpeedLimit(abilities),
                    abilities.GetStatisticValue(StatisticType::MAX_SPEED) + SPEED_TOLERANCE);
}

bool SharedGameManager::HasDashAttack(ObjectType type) {
    return type == ObjectType::ROGUE || type == ObjectType::RAMMER;
}

// The limit holds for this stride alone: whatever else moves the body has its own.
void SharedGameManager::TakeStride(const Stride& stride, KessBody& body, KessVec2& lastSafePosition) const {
    const float speedLimit = stride.IsSpecialDash() ? stride.specialDashSpeed : stride.speedLimit;
    KessVec2 velocity = stride.velocity;
    // A wish of zero never exceeds the limit, so no zero vector is normalized. The push is added
    // back at full length.
    if (stride.Wish().sqrMagnitude() > speedLimit * speedLimit) {
        velocity = stride.Wish().normalized() * speedLimit + stride.push;
    }
    const KessVec2 start = body.Position();
    const float usualLimit = body.MaxSpeed();
    // The body's own cap must leave room for the push, or the step would clip it: a limit of 6.1
    // and a push of length 2 give 8.1. In a special dash the dash speed caps both together.
    body.SetMaxSpeed(stride.IsSpecialDash() ? speedLimit : speedLimit + stride.push.magnitude());
    if (stride.isDigger) {
        StepAsDigger(stride, velocity, body, lastSafePosition);
    } else {
        kessamarManager->StepPhysicsUsingVelocity(body, velocity, true);
    }
    // Nothing may return between raising the cap and this line, or the stride's limit would stay
    // on the body.
    body.SetMaxSpeed(usualLimit);
    // Comparing floats for equality works because the long dash speed arrives unchanged from this
    // same constant. The check needs the path from the start saved before the step to the end.
    if (stride.IsSpecialDash() && stride.specialDashSpeed == GameData::longDashSpeed) {
        kessamarManager->DashCollisionCheck(body, start, body.Position());
    }
}

// Who comes up under a wall surfaces beside it.
void SharedGameManager::StepAsDigger(const Stride& stride, KessVec2 velocity, KessBody& body,
                                     KessVec2& lastSafePosition) const {
    // This looks at the place before the step, and the decision to surface below uses that answer
    // too.
    const bool isObstructed = IsObstacleAboveDigger(body, {});
    // The position is kept in the player across commands, so a digger that goes under a wall still
    // has the last free place to return to.
    if (!isObstructed && gridManager->IsWithinBoundary(body.Position())) lastSafePosition = body.Position();
    kessamarManager->StepPhysicsUsingVelocity(body, velocity, true);
    if (stride.goesUnderground || stride.wasUnderground || !isObstructed) return;
    // If the search finds nothing, it leaves this value untouched, so the digger ends up at the
    // last free place. That is why the returned bool can be ignored.
    KessVec2 emerge = lastSafePosition;
    FindEmergePositionForDigger(body, emerge);
    body.Set(emerge, body.angle);
}

bool SharedGameManager::IsObstacleAboveDigger(const KessBody& body, KessVec2 delta) const {
    if (!gridManager->IsWithinBoundary(body.Position())) return true;
    const auto isObstacle = [&](const KessBody& other) {
        // The body lies inside its own query circle and would always obstruct itself if it were
        // not left out.
        return &other != &body && kessamarManager->DiggerObstacleFilterDual(&body, other);
    };
    // Half the radius allows some overlap: a body of radius 0.4 is tested with a circle of 0.2.
    return !kessamarManager->world->QueryCircle(body.Position() + delta, body.GetRadius() * 0.5F, isObstacle).empty();
}

// Client and server must find the same place, so the tries are always the same ones.
bool SharedGameManager::FindEmergePositionForDigger(const KessBody& body, KessVec2& emergePosition) const {
    // Nearer rings are tried first, so the digger is moved no farther than needed among at most 3
    // x 10 = 30 tries.
    constexpr std::array<double, 3> RINGS{0.5, 1.0, 1.5};
    constexpr int TRIES_PER_RING = 10;
    constexpr double FULL_CIRCLE = 6.283185307179586;
    // A generator of its own keeps the draws of simpleRNG from depending on how many tries were
    // needed.
    SimpleRNG generator;
    generator.SetSeed(1, 1);
    for (const double radius : RINGS) {
        for (int tried = 0; tried < TRIES_PER_RING; ++tried) {
            // A draw of 0.25 is a quarter turn, which on the ring of radius 1 gives an offset of
            // about (0, 1).
            const double angle = FULL_CIRCLE * generator.GetUniform();
            const KessVec2 delta{static_cast<float>(radius * std::cos(angle)),
                                 static_cast<float>(radius * std::sin(angle))};
            if (IsObstacleAboveDigger(body, delta)) continue;
            emergePosition = body.Position() + delta;
            return true;
        }
    }
    // On failure emergePosition keeps what the caller put there, and StepAsDigger counts on that.
    return false;
}

}  // namespace zandrel
