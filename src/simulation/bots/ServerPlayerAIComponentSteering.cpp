// How a bot moves: steps, ways around obstacles, dashes and short jumps.

#include <algorithm>

#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr float MIN_MOVE_SPEED = 1;
constexpr float MIN_DISTANCE_TO_OPPONENT = 0.5F;
constexpr float MIN_DISTANCE_TO_TEAMMATE = 1;
constexpr float AT_THE_POINT = 0.01F;
constexpr float MOVED = 0.001F;  // the square of a way

// A zero way has no direction to normalize; it becomes (1, 0), so that a dash or a retreat from
// the very spot of the target still gets one.
KessVec2 Unit(KessVec2 way) {
    return way == KessVec2::ZERO ? KessVec2{1, 0} : way.normalized();
}

float SignOf(float value) {
    return static_cast<float>((value > 0) - (value < 0));
}

}  // namespace

float ServerPlayerAIComponent::MySpeedStatistic() const {
    constexpr float SLOWNESS_IN_DEFENSE = 0.6F;
    if (dashCommandsRemaining > 0) {
        if (isRogueDashAttackActive) return Data().rogueAttackSpeed;
        return Data().isDashPrototypeEnabled ? GameData::quickDashSpeed : playerComponent->maxSpeed;
    }
    return playerComponent->speedStatistic * (Shared().IsDefenseMode() ? SLOWNESS_IN_DEFENSE : 1);
}

// Makes one step. Returns true when no further one is needed or none was possible, false while the
// bot is under way. A running dash comes first and ignores the target. Otherwise the distance
// decides, then the line of sight: without it a planned path is followed, with it the bot closes
// in or backs off. The helpers rely on distanceToTarget, which is set here before they run.
bool ServerPlayerAIComponent::MoveTowardsTargetPosition(KessVec2 target, const Approach& howClose) {
    constexpr float NO_WAY_NEEDED = 0.3F;
    constexpr float TIME_OF_DETOUR = 4;
    const KessVec2 from = Position();
    distanceToTarget = KessVec2::Distance(target, from);
    bool isDone = false;
    if (dashCommandsRemaining > 0) {
        StepInDash(from);
    } else if (distanceToTarget <= std::min(howClose.ifNotVisible, howClose.ifVisible) && !howClose.backOff) {
        isDone = true;
    } else {
        // A corner that hides nothing can still be in the way of a body.
        targetIsVisible =
            TimeSince(lastPinnedTime) > TIME_OF_DETOUR && Shared().pathManager->CheckWorldLineOfSight(from, target);
        if (!targetIsVisible && distanceToTarget > NO_WAY_NEEDED) {
            isDone = FindWayTo(target, howClose.ifNotVisible);
        } else {
            playerComponent->ClearPath();
            if (distanceToTarget > howClose.ifVisible) {
                isDone = MoveIntoRange(target, howClose.ifVisible);
            } else {
                // With ifVisible at 3 and backOff set, a bot 2 away retreats, while one at exactly
                // 3 is done.
                const bool isTooClose = howClose.backOff && distanceToTarget < howClose.ifVisible;
                isDone = !isTooClose || MoveOutOfRange(target, howClose.ifVisible);
            }
        }
    }
    if (isDone) {
        physicsComponent->InformSensorTriggersIfNecessary();
        return true;
    }
    // A step that led nowhere ends the move for the caller and leaves lastMoveTime as it was. If
    // the target was in sight, the bot counts as pinned: targetIsVisible then stays false for 4
    // seconds, which sends it along a planned path.
    if (KessVec2::SqrDistance(Position(), from) < MOVED) {
        if (targetIsVisible) lastPinnedTime = Now();
        return true;
    }
    lastMoveTime = Now();
    return false;
}

// Fighters do not dance about their distance: the gap may be larger while they stand.
bool ServerPlayerAIComponent::IsCloseEnough(float gap) const {
    const bool isFighting = currentAIState == AIState::ATTACKING && !IsFightInVain();
    if (!isFighting && currentAIState != AIState::FLEEING) return false;
    // At a gap of 0.8 a standing fighter stays, but a moving one goes on until the gap is below
    // 0.5. With a single limit it would start and stop at small steps of the enemy.
    if (SquaredSpeed() > MOVING) return gap < 0.5F;
    return gap < 1 && distanceToTarget > MIN_DISTANCE_TO_OPPONENT;
}

bool ServerPlayerAIComponent::MoveIntoRange(KessVec2 target, float distance) {
    KessVec2 destination = target;
    KessVec2 sidestep;
    if (const auto offset = TryGetAvoidTeammateOffset(Position())) {
        // In an attack the sidestep counts only if the shifted target is nearer than the real one,
        // so making room does not lead away from the enemy.
        const bool isNearer = KessVec2::Distance(target + *offset, Position()) < distanceToTarget;
        if (currentAIState != AIState::ATTACKING || isNearer) {
            destination += *offset;
            sidestep = *offset;
            hasKiteTarget = false;
        }
    }
    const float gap = distanceToTarget - distance;
    if (IsCloseEnough(gap)) return true;
    playerComponent->MoveToPositionWithSpeed(destination, sidestep, gap < 1 ? MIN_MOVE_SPEED : MySpeedStatistic(),
                                             AT_THE_POINT);
    return false;
}

bool ServerPlayerAIComponent::MoveOutOfRange(KessVec2 target, float distance) {
    constexpr float SLOWNESS_BACKWARDS = 0.5F;
    const KessVec2 from = Position();
    // The point lies distance + 0.1 behind the bot itself: for a bot 2 away with a wanted distance
    // of 3 it is 5.1 from the target. It mainly gives the direction, since the retreat ends once
    // the gap is closed.
    KessVec2 retreat = from - Unit(target - from) * (distance + 0.1F);
    if (IsInPoison(retreat) || !HasStraightPathToPosition(from, retreat)) {
        if (!TryKiteAroundPosition(target, distance)) return true;
        retreat = kitePosition;
    }
    const float gap = distance - distanceToTarget;
    if (!hasKiteTarget && IsCloseEnough(gap)) return true;
    const float speed = gap < 1 ? MIN_MOVE_SPEED : MySpeedStatistic() * SLOWNESS_BACKWARDS;
    playerComponent->MoveToPositionWithSpeed(retreat, {}, speed, AT_THE_POINT);
    return false;
}

// Follows a path if there is one, even when the bot is already within the distance. Only without a
// path does it stop there or walk straight on.
bool ServerPlayerAIComponent::FindWayTo(KessVec2 target, float distance) {
    constexpr float NEAR_WITHOUT_WAY = 0.75F;
    bool expansionLimitHit = false;  // then the way ends nearer to the target, which is good enough
    if (playerComponent->UpdatePathPlanIfPossible(target, expansionLimitHit)) {
        ReportToHost(target, -1, Shared().pathManager.get());
    }
    if (playerComponent->HasPath()) {
        playerComponent->FollowPath();
        return false;
    }
    if (distanceToTarget <= distance) return true;
    playerComponent->MoveToPositionWithSpeed(target, {}, MySpeedStatistic(), NEAR_WITHOUT_WAY);
    return false;
}

// --- Around others -------------------------------------------------------------------------------------------------

// Of two bots on the move the one with the higher id gives way; all give way to who stands, and to people.
std::optional<KessVec2> ServerPlayerAIComponent::TryGetAvoidTeammateOffset(KessVec2 currentPosition) const {
    const PlayerComponent* teammate = Zandrel().serverTeamManager->GetNearestAliveTeammate(*playerComponent);
    if (!teammate || !teammate->physicsComponent->body) return std::nullopt;
    const bool isMovingBot =
        teammate->isServerAIPlayer && teammate->physicsComponent->body->LinearVelocity().sqrMagnitude() > MOVING;
    // Of two moving bots with ids 3 and 7, 3 keeps its course and 7 makes room, so they do not
    // both dodge.
    if (isMovingBot && OwnID() < teammate->actorNumber) return std::nullopt;
    KessVec2 way = teammate->physicsComponent->GetPosition() - currentPosition;
    if (way.magnitude() >= MIN_DISTANCE_TO_TEAMMATE) return std::nullopt;
    if (way == KessVec2::ZERO) {
        const int degrees = Shared().simpleRNG.GetIntFromInclusiveRange(0, 360);
        way = KessMath::Polar(static_cast<float>(degrees) * KessMath::DEG_TO_RAD);
    }
    return -way.normalized() * MIN_DISTANCE_TO_TEAMMATE;
}

// Draws one point on the circle of that radius around the target. kitePosition is written even if
// the point cannot be reached; hasKiteTarget and the return value tell whether it can be used. A
// failed draw is not repeated here.
bool ServerPlayerAIComponent::TryKiteAroundPosition(KessVec2 target, float radius) {
    const KessVec2 from = Position();
    const PlayerComponent* teammate = Zandrel().serverTeamManager->GetNearestAliveTeammate(*playerComponent);
    if (teammate && KessVec2::Distance(teammate->physicsComponent->GetPosition(), from) < MIN_DISTANCE_TO_TEAMMATE) {
        return false;
    }
    const int degrees = Shared().simpleRNG.GetIntFromInclusiveRange(30, 90);
    const bool isClockwise = Draw() < 0.5F;
    const bool isInLine = from.x == target.x || from.y == target.y;
    const KessVec2 away = isInLine ? KessVec2{1, 0} : (from - target).normalized();
    const float radians = static_cast<float>(isClockwise ? -degrees : degrees) * KessMath::DEG_TO_RAD;
    // From (3, 4) with the target at (0, 0), radius 5 and 90 degrees, this gives (-4, 3) or (4,
    // -3), both still 5 from the target.
    kitePosition = target + KessVec2::Rotate(away * radius, radians);
    hasKiteTarget = HasStraightPathToPosition(from, kitePosition);
    return hasKiteTarget;
}

bool ServerPlayerAIComponent::HasStraightPathToPosition(KessVec2 from, KessVec2 to) const {
    PathManager& paths = *Shared().pathManager;
    const Node* node = paths.TryGetNode(to);
    return node && !node->isBlocked && paths.CheckWorldLineOfSight(from, to);
}

// --- Dashes and jumps ----------------------------------------------------------------------------------------------

void ServerPlayerAIComponent::StepInDash(KessVec2 from) {
    KessBody& body = *physicsComponent->body;
    // The dash may be faster than the body is otherwise allowed to go, so the limit is raised for
    // this one step and put back right after it.
    body.SetMaxSpeed(dashSpeed);
    playerComponent->MoveWithVelocity(dashVelocity);
    body.SetMaxSpeed(playerComponent->maxSpeed);
    // A plain dash that hits something ends at once. A dash attack uses up its steps even when it
    // does not move, and only its last step reports the attack as done.
    const bool isBlocked = !isRogueDashAttackActive && KessVec2::SqrDistance(body.Position(), from) < MOVED;
    dashCommandsRemaining = isBlocked ? 0 : dashCommandsRemaining - 1;
    if (dashSpeed == GameData::longDashSpeed) {
        Shared().kessamarManager->DashCollisionCheck(body, from, body.Position());
    }
    if (!isRogueDashAttackActive) return;
    if (dashCommandsRemaining > 0) return playerComponent->AddBodiesTouchedByDashAttackForAI();
    isRogueDashAttackActive = false;
    playerComponent->OnDashAttackDone(dashVelocity);
}

// Starts a dash; the later steps are made by MoveTowardsTargetPosition, which counts
// dashCommandsRemaining down. The pause of 5 seconds begins only after the checks have passed, so
// a refused try does not delay the next one.
bool ServerPlayerAIComponent::TryDashTowardTargetPosition(KessVec2 target) {
    constexpr float SECONDS_BETWEEN_DASHES = 5;
    if (!Shared().UseDash() || isRogueDashAttackActive || TimeSince(lastDashTime) < SECONDS_BETWEEN_DASHES) {
        return false;
    }
    const AbilityType dash = Data().GetDashVariantAbilityTypeForPlayer(gameObject->objectType);
    if (Numbers().CanUseAbility(dash) != SharedAbilityHandler::UseAbilityReturnType::SUCCESS) return false;
    lastDashTime = Now();
    const KessVec2 from = gameObject->transform.position;
    const bool isLong = dash == AbilityType::LONG_DASH;
    if (dash == AbilityType::DASH || !Data().isDashPrototypeEnabled) {
        constexpr float COST_OF_A_STEP = 2;
        const float energy = Numbers().GetStatisticValueIfExists(StatisticType::DASH_TIME, 0);
        // The steps are rounded down but the whole energy is taken: 9 gives 4 steps and leaves 0.
        dashCommandsRemaining = static_cast<int>(energy / COST_OF_A_STEP);
        Numbers().ChangeStatistic(StatisticType::DASH_TIME, -energy);
        dashSpeed = playerComponent->maxSpeed;
        dashVelocity = Unit(target - from) * dashSpeed;
        return true;
    }
    dashCommandsRemaining = isLong ? GameData::longDashPlayerCommands : GameData::quickDashPlayerCommands;
    dashSpeed = isLong ? GameData::longDashSpeed : GameData::quickDashSpeed;
    dashVelocity = Unit(target - from) * dashSpeed;
    // Makes the first step right away, so that Position() below is the place after it and the
    // event can carry a start and an end. The target does not steer this step, since the dash is
    // already running.
    MoveTowardsTargetPosition(target, {0, 0});
    Use(dash, from, Position());
    return true;
}

bool ServerPlayerAIComponent::TryPhaseShiftTowardPosition(KessVec2 target) {
    if (!CanUseDynamicDifficulty() || !Numbers().DoesHaveAbility(AbilityType::PHASE, 0)) return false;
    // The draw comes before the spending, so a jump that chance refuses costs nothing.
    if (GetDashProbability() < Draw() || !Spend(AbilityType::PHASE)) return false;
    // The destination of a jump is its direction.
    Use(AbilityType::PHASE, Position(), Unit(target - Position()));
    return true;
}

// --- Through walls -------------------------------------------------------------------------------------------------

void ServerPlayerAIComponent::CheckAndRequestAttackWallForMovement() {
    // Cleared first, so a request from an earlier call does not outlive a target that is gone or a
    // way that is free.
    attackWallRequested = false;
    if (!targetPhysicsComponent || targetPhysicsComponent->gameObject->markedForDeletion) return;
    const KessVec2 own = gameObject->transform.position;
    const KessVec2 way = targetPhysicsComponent->GetPosition() - own;
    if (way == KessVec2::ZERO) return;
    const KessVec2 step{SignOf(way.x), SignOf(way.y)};
    const KessVec2 cell = Shared().gridManager->SnapPointToGrid(own);
    // The neighbours along x and y come before the diagonal one, and the first wall found wins.
    // For a way of (3, -2) these are (1, 0), (0, -1) and (1, -1). A zero step would be the bot's
    // own cell and is skipped.
    for (const KessVec2 ahead : {KessVec2{step.x, 0}, KessVec2{0, step.y}, step}) {
        if (ahead == KessVec2::ZERO || !Shared().IsObjectTypeAtPosition(cell + ahead, ObjectType::WALL)) continue;
        attackWallRequested = true;
        wallAttackPosition = own + way.normalized();
        return;
    }
}

}  // namespace zandrel
