// Movement: each command of the client is one fixed step of its player.

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "protocol/events/ApplyVelocityEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/MovementStep.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Cooldowns, the command clock and the time left of a push are all counted in this same unit, so
// one command costs the same everywhere.
constexpr float FIXED_STEP = ZandrelManager::PHYSICS_FIXED_UPDATE_TIME;

}  // namespace

// A command passes its gates in a fixed order: body, index, time, count, running push, and then
// the step itself. The index is recorded before the time check, so a command refused further down
// is still used up and does not count as new when it comes again.
void PlayerComponent::ConsumePlayerCommand(const PlayerCommandEvent& command) {
    if (!physicsComponent->body) return;  // the match is over, and this player has not heard of it yet
    if (!CheckPlayerCommandIndex(command)) return;
    lastConsumedCommandIndex = command.index;
    // An infinite time would stay the maximum for ever, so such a value is left out while the
    // command itself goes on.
    if (std::isfinite(command.simulationTime)) {
        lastConsumedSimulationTime = std::max(lastConsumedSimulationTime, command.simulationTime);
    }
    // This stands before UpdateStatistics, so commands that outrun the server's time bring no
    // cooldown, mana or dash regeneration.
    if (!CheckPlayerCommandTime(command)) {
        movementLimitedFlags |= MovementLimitedFlags::MaxPlayerCommandTimeDifferenceExceeded;
        return;
    }
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    // These timers advance by one step for each command that got this far, including one that the
    // count below then keeps from moving.
    numbers.UpdateStatistics(FIXED_STEP,
                             {.cooldown = true, .manaRegen = true, .dashRegen = true, .statusTimers = true});
    objectNetworkHandler->CheckForCastingAbilityCompletion();
    // The counter is raised before it is compared: with a limit of N, commands 1 to N move the
    // player and N+1 does not. ConsumeClientUpdateForActivePlayer sets it back to zero for each
    // update.
    if (++playerCommandsConsumedThisUpdate > MAX_PLAYER_COMMANDS_PER_UPDATE) {
        movementLimitedFlags |= MovementLimitedFlags::MaxPlayerCommandsPerUpdateExceeded;
        return;
    }
    // The return comes before TakePushOf, so the unapplied pushes lose none of their time to a
    // command that moves nothing.
    if (pushTime > 0) return;
    const KessVec2 push = TakePushOf(command);

    // Read again right after the step; hits left over from an earlier command would otherwise be
    // handed on twice.
    dashAttackBodiesHitThisUpdate.clear();
    const MovementStepResult step = Shared().ConsumePlayerCommand(
        command, {*physicsComponent->body, numbers, *sharedPlayerComponent, push, numHastyCommands},
        dashAttackBodiesHitThisUpdate);
    // The excuse for a gap in the indices lasts until a command has really made its step. Commands
    // that returned earlier leave it standing.
    ignorePlayerCommandIndexDifferenceNextUpdate = false;
    if (!dashAttackBodiesHitThisUpdate.empty()) AddBodiesHitByDashAttack();
    gameObject->transform.position = physicsComponent->body->Position();
    lastDirection = {command.xDirection, command.yDirection};
    // The squared length tests both components at once. It also drops finite components whose
    // squares overflow.
    if (!std::isfinite(lastDirection.sqrMagnitude())) lastDirection = {};
    ShowDash(step);
    // The position is already the new one here, but the rotation is written last, so the direction
    // is passed along.
    if (step.dashAttackDone) OnDashAttackDone(lastDirection);
    physicsComponent->InformSensorTriggersIfNecessary();
    gameObject->transform.rotation = KessMath::Atan2(lastDirection.y, lastDirection.x);
}

// What a dash means to the characters that hide in it, and to a cast.
void PlayerComponent::ShowDash(const MovementStepResult& step) {
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    const bool isDashing = step.usingDashThisUpdate;
    // The cloak follows the dash both ways, but a step that did not consume its command leaves it
    // as it was.
    if (gameObject->objectType == ObjectType::NINJA && step.didConsumeCommandThisUpdate) {
        numbers.SetStatisticValue(StatisticType::CLOAKED, isDashing ? 1 : 0);
    } else if (gameObject->objectType == ObjectType::DIGGER) {
        // The statistic remembers the state between commands, so digging starts and stops only on
        // a change: 0 while dashing starts it, 1 while dashing does nothing, 1 without a dash
        // stops it.
        const bool isBurrowed = numbers.GetStatisticValueIfExists(StatisticType::DIGGING, 0) != 0;
        if (isDashing && !isBurrowed) StartDigging();
        if (!isDashing && isBurrowed) StopDigging();
    }
    if (isDashing) numbers.CancelCastingAbility();
}

// Only an index that is not new is refused. A gap is logged and the command still taken: after 10,
// index 11 passes silently and 13 passes with a warning.
bool PlayerComponent::CheckPlayerCommandIndex(const PlayerCommandEvent& command) {
    if (!ServerNetworkHandler::IsNew(command.index, lastConsumedCommandIndex)) return false;
    if (command.index - lastConsumedCommandIndex > 1 && !ignorePlayerCommandIndexDifferenceNextUpdate) {
        WarnOnce(
            "PlayerComponent ConsumeClientUpdate for player id: {0} out of order index: pc.index:{1} "
            "lastConsumedCommandIndex:{2} gameState: {3} playerstate: {4}",
            actorNumber, command.index, lastConsumedCommandIndex, NameOf(Shared().currentGameState),
            static_cast<int>(sharedPlayerComponent->playerState));
    }
    return true;
}

// Commands may come late and in bunches, but never more of them than time has passed. Silence saves up no more of them
// than a client has on their way when it waits for the server.
bool PlayerComponent::CheckPlayerCommandTime(const PlayerCommandEvent& command) {
    // The clock moves one step per command and is first lifted to at least the server time less
    // the lag. After a long silence about (lag + difference) / step commands therefore pass at
    // once. A refused command moves the clock too, so a client that keeps sending too fast stays
    // refused until the server time catches up.
    lastPlayerCommandServerTime =
        std::max(lastPlayerCommandServerTime, Zandrel().serverTime - MAX_PLAYER_COMMAND_LAG) + FIXED_STEP;
    if (lastPlayerCommandServerTime <= Zandrel().serverTime + MAX_PLAYER_COMMAND_TIME_DIFFERENCE) return true;
    WarnOnce(
        "max player command time difference exceeded, serverTime: {0} lastPlayerCommandServerTime: {1} "
        "lastConsumedCommandIndex: {2} pc index: {3} user id: {4} pc: {5}",
        Zandrel().serverTime, lastPlayerCommandServerTime, lastConsumedCommandIndex, command.index, userID,
        UpdateEvent(command).ToString());
    return false;
}

// Reading clears the flags in the same exchange, so each excess is reported to one caller only.
MovementLimitedFlags PlayerComponent::GetAndResetMovementLimitedFlags() {
    return std::exchange(movementLimitedFlags, MovementLimitedFlags::None);
}

// --- Under the ground -----------------------------------------------------------------------------------------------

void PlayerComponent::StartDigging() {
    // ShowDash reads this statistic at the next command. Statistic, two flags and filter form one
    // state, and StopDigging has to undo all four.
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::DIGGING, 1);
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, true);
    physicsComponent->SetFlag(PhysicsMaskBits::MELEE_DAMAGEABLE, false);
    physicsComponent->body->collisionFilter =
        KessBodyFilter::Bind<&KessamarManager::DiggingMoveFilter>(*Shared().kessamarManager);
}

void PlayerComponent::StopDigging() {
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::DIGGING, 0);
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, false);
    physicsComponent->SetFlag(PhysicsMaskBits::MELEE_DAMAGEABLE, true);
    // The default filter is bound anew, not brought back from a saved one, so a digger is expected
    // to use that filter above the ground.
    physicsComponent->body->collisionFilter =
        KessBodyFilter::Bind<&KessamarManager::DefaultObjectMoveFilter>(*Shared().kessamarManager);
}

// Shares two flags with digging, and the later call wins. Unlike digging it also clears DAMAGEABLE
// and leaves the collision filter alone.
void PlayerComponent::SetGhostForm(bool isGhost) {
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::GHOST_FORM, isGhost ? 1 : 0);
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, isGhost);
    physicsComponent->SetFlag(PhysicsMaskBits::MELEE_DAMAGEABLE, !isGhost);
    physicsComponent->SetFlag(PhysicsMaskBits::DAMAGEABLE, !isGhost);
}

// --- Pushes --------------------------------------------------------------------------------------------------------

// A person's client applies the push itself, so that it fits between the steps that it has predicted.
void PlayerComponent::HandlePushOverTime(KessVec2 velocity, float time) {
    // What killed the player may push it as well.
    if (!sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) return;
    // These pushes are handled by the base class at once. The longer ones of a person move nothing
    // here; they wait in unappliedPushes until a command carries them.
    if (isServerAIPlayer || time < SHORTEST_PUSH) return MovingObjectComponent::HandlePushOverTime(velocity, time);
    const std::uint32_t eventID = serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(
        ApplyVelocityEvent{.serverObjectID = gameObject->serverObjectID,
                           .xVelocity = velocity.x,
                           .yVelocity = velocity.y,
                           .pushTime = time,
                           .commandIndex = lastConsumedCommandIndex});
    // One command more than the push lasts, since client and server may round differently.
    unappliedPushes.push_back({.eventID = eventID, .velocity = velocity, .secondsLeft = time + FIXED_STEP});
}

// A command does not say what of its velocity is a push. It carries one if it would be slower without it.
KessVec2 PlayerComponent::TakePushOf(const PlayerCommandEvent& command) {
    constexpr int LONGEST_PUSH = 20;  // in commands
    KessVec2 taken;
    KessVec2 rest{command.xDirection, command.yDirection};
    for (UnappliedPush& push : unappliedPushes) {
        // Pushes are appended as they are sent, so behind the first one that the client has not
        // acknowledged there are only later ones.
        if (push.eventID > newestEventKnownToClient) break;
        const KessVec2 without = rest - push.velocity;
        // With a command of (5, 0) and pushes of (3, 0) and (5, 0), the first leaves (2, 0), and 4
        // < 25, so it is carried. The second would leave (-3, 0), and 9 is not below 4, so it is
        // not. A NaN compares false and carries nothing.
        const bool isCarried = without.sqrMagnitude() < rest.sqrMagnitude();
        // Once a push has been carried, every later command counts against LONGEST_PUSH, carried
        // or not, so a client cannot save up the rest of it for later.
        if (isCarried || push.numCommandsSinceFirst > 0) ++push.numCommandsSinceFirst;
        if (!isCarried) continue;
        push.secondsLeft -= FIXED_STEP;
        taken += push.velocity;
        rest = without;
    }
    // Half a step of tolerance absorbs the rounding of repeated subtraction. A push of 3 steps
    // starts with 4 and goes after the fourth command that carries it, when about 0 is left.
    std::erase_if(unappliedPushes, [](const UnappliedPush& push) {
        return push.secondsLeft < FIXED_STEP / 2 || push.numCommandsSinceFirst >= LONGEST_PUSH;
    });
    return taken;
}

}  // namespace zandrel
