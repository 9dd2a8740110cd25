// Where a creature goes in each fixed step.

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "core/LoggerBase.h"
#include "protocol/events/DeleteAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/creatures/IAIGenerator.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Close to its goal a creature slows down to this many times the distance.
constexpr float OVERSHOOT_FACTOR = 4;

KessVec2 DirectionOr(KessVec2 way, KessVec2 fallback) {
    return way == KessVec2::ZERO ? fallback : way.normalized();
}

}  // namespace

KessVec2 AIComponent::OwnPosition() const {
    return physicsComponent->GetPosition();
}

// Each step takes one way: drift while pushed, else steer for a target or locked point, else go
// down the distance grid as a creep or after the owner as a companion. A creature with none of
// these is not moved here.
void AIComponent::FixedUpdate() {
    if (!IsSummonComplete() || !physicsComponent->body) return;
    if (pushTime > 0) return Drift();
    // Goes before the IsHunting checks below, because FindTarget may end the hunt through
    // ReturnToOwner; the same step then already follows the owner.
    const KessBody* target = FindTarget();
    const KessVec2 separation = GetSeparation();
    if (!target && WeAreACreep() && !flyOverWalls) {
        constexpr float MIDDLE_OF_CELL = 0.1F;
        return MoveToPositionWithSpeed(NextPositionInDistanceGrid(), separation, speedStatistic, MIDDLE_OF_CELL);
    }
    if (!target && !IsHunting()) {
        if (objectNetworkHandler->ownerID != 0) FollowOwner(separation);
        return;
    }
    const KessVec2 destination = target ? target->Position() : lockedTargetPosition;
    if (KessVec2::Distance(destination, OwnPosition()) <= doNotMoveWithinDistance) {
        return physicsComponent->SetLinearVelocity({});  // nobody shall aim ahead of who stands
    }
    if (flyOverWalls) {
        FlyTo(destination, separation);
    } else {
        WalkTo(destination, separation);
    }
}

void AIComponent::Drift() {
    // Stepping with a NaN velocity would make the position NaN as well. The whole remaining time
    // is taken off instead, which ends the push.
    if (std::isnan(pushVelocity.x) || std::isnan(pushVelocity.y)) {
        Log().Error("AIComponent.FixedUpdate StepPhysicsUsingVelocity ot: {0}, pushVelocity: {1}, pushTime: {2}",
                    NameOf(gameObject->objectType), pushVelocity.ToString(), pushTime);
        return DecrementPushTime(pushTime);
    }
    gameObject->transform.position =
        Shared().kessamarManager->StepPhysicsUsingVelocity(*physicsComponent->body, pushVelocity, !flyOverWalls);
    physicsComponent->InformSensorTriggersIfNecessary();
    DecrementPushTime(ZandrelManager::PHYSICS_FIXED_UPDATE_TIME);
}

// --- Targets -------------------------------------------------------------------------------------------------------

KessBody* AIComponent::FindTarget() {
    // GENERIC looks for prey in each step, HUNTING and ATTACKING hold on to the locked target,
    // RETURNING has none.
    if (aiState == AIState::GENERIC) return FindNewPrey();
    if (!IsHunting()) return nullptr;
    const SharedAbilityHandler* prey = lockedTargetOpponent ? lockedTargetOpponent->GetSharedAbilityHandler() : nullptr;
    const bool isPreyDead = prey && prey->GetStatisticValueIfExists(StatisticType::HEALTH, 0) <= 0;
    if (GetCurrentHP() <= 0 || isPreyDead) {
        ReturnToOwner();
        return nullptr;
    }
    return lockedTargetOpponent ? lockedTargetOpponent->body : nullptr;
}

KessBody* AIComponent::FindNewPrey() {
    const float range = Data().GetStartStatisticForObjectType(gameObject->objectType, StatisticType::SENSING_RANGE);
    SharedGameManager& shared = Shared();
    if (!WeAreACreep()) {
        return shared.FindNearestOpponentToPositionInRange(
            *physicsComponent, range, &KessamarManager::OpponentBodyFilterDual, std::nullopt, DecoyPriority::FAVOR);
    }
    KessBody* prey = shared.FindNearestOpponentToPositionInRange(
        *physicsComponent, range, &KessamarManager::OpponentSquishyBodyNonChasedFilterDual, std::nullopt,
        DecoyPriority::FAVOR);
    // The marks change only when the prey does. ForgetChase must run before the new prey is
    // stored, since it finds the old one through chasingOpponent; with no prey found it simply
    // clears the mark.
    if (!(chasingOpponent == prey)) {
        ForgetChase();
        chasingOpponent = prey;
        PhysicsComponent* physics = PhysicsComponent::Of(prey);
        if (physics) physics->beingChasedBy = physicsComponent->body;
    }
    if (prey) return prey;
    // The limit is squared: a walker turns to a crystal within about 2.2 units and otherwise keeps
    // to the distance grid, while a flyer, which does not use the grid, heads for a crystal at any
    // distance.
    return FindNearestMapTarget(flyOverWalls ? std::numeric_limits<float>::max() : REACH_OF_CREEPS);
}

KessBody* AIComponent::FindNearestOpponentToPositionInOurRange(KessVec2 position) {
    const float range = Data().GetStartStatisticForObjectType(gameObject->objectType, StatisticType::SENSING_RANGE);
    KessBody* nearest = Shared().FindNearestOpponentToPositionInRange(
        *physicsComponent, range, &KessamarManager::OwnerAndTeamTargetSelectionFilterDual, position,
        DecoyPriority::FAVOR);
    if (!nearest && !ownerObject) nearest = FindNearestMapTarget(REACH_OF_CREEPS);
    return nearest == physicsComponent->body ? nullptr : nearest;
}

KessBody* AIComponent::FindNearestMapTarget(float limit) const {
    return Shared().IsDefenseMode() ? Zandrel().FindNearestMapCrystal(OwnPosition(), limit, 0) : nullptr;
}

// Downhill towards the crystals, cell by cell.
KessVec2 AIComponent::NextPositionInDistanceGrid() const {
    const GameGrid& cells = Shared().gridManager->currentGrid;
    const DistanceGrid& distances = Zandrel().defenseModeManager->distanceGrid;
    const Vector2i own = cells.GetArrayPositionFromWorldPosition(OwnPosition());
    // Stays the own cell if all four neighbours are UNREACHABLE; the creep then makes for the
    // middle of where it is.
    Vector2i best = own;
    int lowestCost = DistanceGrid::UNREACHABLE;
    for (const Vector2i step : {Vector2i::DOWN, Vector2i::LEFT, Vector2i::RIGHT, Vector2i::UP}) {
        const int cost = distances.GetCostFrom(own.x + step.x, own.y + step.y);
        // On a tie the earlier direction wins. Costs of 7 down, 5 left, 5 right and 6 up lead to
        // the left. The own cell's cost is not compared.
        if (cost >= lowestCost) continue;
        lowestCost = cost;
        best = {own.x + step.x, own.y + step.y};
    }
    return cells.GetWorldPositionFromArrayPosition(best);
}

// --- Ways ----------------------------------------------------------------------------------------------------------

KessVec2 AIComponent::KeepApart(KessVec2 wayToOther, bool atAnyDistance) const {
    constexpr float STRENGTH = 1.1F;
    constexpr float STRENGTH_AT_ANY_DISTANCE = 0.5F;
    // Stands in for the way to one on exactly the same spot, which has no direction. A companion
    // with a spacing of 1 takes (0.1, 0): 0.9 is missing, so it is pushed by 0.99 towards negative
    // x.
    const KessVec2 aside{ownerObject ? 0.1F : doNotMoveWithinDistance * 0.5F, 0};
    const KessVec2 way = wayToOther == KessVec2::ZERO ? aside : wayToOther;
    if (atAnyDistance) return -way.normalized() * STRENGTH_AT_ANY_DISTANCE;
    // The push grows as the other comes closer: 0.4 away with a spacing of 1 leaves 0.6 missing
    // and gives 0.66; from 1 on there is none.
    const float missing = doNotMoveWithinDistance - way.magnitude();
    return missing > 0 ? -way.normalized() * missing * STRENGTH : KessVec2::ZERO;
}

void AIComponent::CheckCommandVelocity(KessVec2 commandVelocity, KessVec2 vectorToTarget) const {
    constexpr float LONGEST = 5;
    // Only reports; the velocity is not limited. GetSeparation passes the sum so far, so
    // neighbours add up: eleven at 0.5 each on one side give 5.5.
    if (commandVelocity.magnitude() <= LONGEST) return;
    Log().Warn("AIComponent CheckCommandVelocity bad: commandVelocity: {0} vectorToTarget: {1}",
               commandVelocity.ToString(), vectorToTarget.ToString());
}

KessVec2 AIComponent::GetSeparation() const {
    KessVec2 separation;
    const KessVec2 own = OwnPosition();
    const auto keepFrom = [&](const ZandrelObject& other, bool atAnyDistance) {
        const KessVec2 way = other.transform.position - own;
        separation += KeepApart(way, atAnyDistance);
        CheckCommandVelocity(separation, way);
    };
    // Companions keep apart from the other creatures of the same owner, ownerless ones from those
    // of the same generator. An owner that is no player gives no separation.
    if (ownerObject && ownerObject->player) {
        for (const auto& [type, companions] : ownerObject->player->GetAllOwnedObjects()) {
            if (!Data().IsAIObjectType(type)) continue;
            for (const ZandrelObject* other : companions) {
                if (other != gameObject) keepFrom(*other, type == ObjectType::AIR_ELEMENTAL);
            }
        }
    } else if (!ownerObject && generator) {
        for (const int id : generator->GetSpawnedAIServerIDs()) {
            const ZandrelObject* other = Zandrel().GetServerObject(static_cast<std::uint16_t>(id));
            if (other && other != gameObject) keepFrom(*other, false);
        }
    }
    return separation;
}

bool AIComponent::IsInTheWorld() {
    constexpr float FARTHEST = 100'000;
    const KessVec2 own = OwnPosition();
    // A NaN coordinate fails the comparison and so counts as outside too.
    if (std::abs(own.x) <= FARTHEST && std::abs(own.y) <= FARTHEST) return true;
    // The exchange sets the flag and answers its old value, so the error is written once per life;
    // OnSpawnOld clears it.
    if (!std::exchange(loggedErrorForThisObject, true)) {
        Log().Error(
            "AIComponent aiObject of type: {0} is not market for deletion, but is outside of boundary at position: {1} "
            "time of Creation: {2} currentTime: {3}",
            NameOf(gameObject->objectType), own.ToString(), servertimeOfSpawn, Zandrel().serverTime);
    }
    return false;
}

void AIComponent::FollowOwner(KessVec2 separation) {
    const bool canFollow = ownerObject && ownerObject->enabled && !ownerObject->markedForDeletion;
    if (canFollow && !gameObject->markedForDeletion) {
        const KessVec2 ownerPosition = ownerObject->transform.position;
        if (!flyOverWalls && !Shared().gridManager->IsWithinBoundary(ownerPosition)) {
            Log().Warn("AIComponent ownerObject is not market for deletion, but is outside of boundary. Why?");
        }
        if (!IsInTheWorld()) return;
        // Flyers skip the line-of-sight test, so the path-finding branch below is for walkers
        // alone.
        const bool seesOwner =
            flyOverWalls || Shared().pathManager->CheckWorldLineOfSight(OwnPosition(), ownerPosition);
        if (!seesOwner) {
            WalkTo(ownerPosition, separation);
        } else if (aiState == AIState::RETURNING) {
            CircleOwner(ownerPosition, separation);
        } else {
            ClearPath();
            MoveToPositionWithSpeed(ownerPosition, separation, speedStatistic, doNotMoveWithinDistance, !flyOverWalls);
        }
    }
    if (aiState == AIState::RETURNING && ownerObject) ArriveAtOwner();
}

void AIComponent::CircleOwner(KessVec2 ownerPosition, KessVec2 separation) {
    constexpr int HOST_CALLS_PER_ROUND = 200;  // two seconds
    // Each companion has its own place on the way.
    const auto place =
        static_cast<float>((Zandrel().frameCount + gameObject->serverObjectID) % (2 * HOST_CALLS_PER_ROUND));
    // The place runs through 400 values, so the phase covers two full turns: x swings once while y
    // swings twice, a lying figure eight of 1.6 by 0.4 around the owner. Place 0 gives (0.8, 0),
    // place 100 the owner's own position, place 200 (-0.8, 0). Taken modulo 200, the goal would
    // jump from one end to the other.
    const float phase = place * KessMath::TWO_PI / HOST_CALLS_PER_ROUND;
    const KessVec2 goal = Shared().gridManager->ClampPointToBoundaries(
        ownerPosition + KessVec2{KessMath::Cos(phase * 0.5F) * 0.8F, KessMath::Sin(phase) * 0.2F});
    // Slows down near the goal: 0.25 away the speed is at most 1, which keeps a fast companion
    // from shooting past.
    const float speed = std::min(speedStatistic, KessVec2::Distance(goal, OwnPosition()) * OVERSHOOT_FACTOR);
    ClearPath();
    MoveToPositionWithSpeed(goal, separation, speed, doNotMoveWithinDistance, !flyOverWalls);
}

// Beside its owner a companion is safe, heals, and gives the owner back the charge that it cost.
void AIComponent::ArriveAtOwner() {
    constexpr float NEAR = 1.5F;
    constexpr float HEALING_PER_STEP = 100;
    constexpr float WHOLE = 0.01F;
    constexpr float SECONDS_UNTIL_FALCON_LEAVES = 5;
    if (KessVec2::Distance(ownerObject->transform.position, OwnPosition()) > NEAR) return;
    // Stays set until HomeOnEnemyClosestTo sends the companion out again.
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, true);
    const float missing = GetMaxHP() - GetCurrentHP();
    // 250 missing come back as 100, 100 and 50 over three steps; the minimum keeps the health from
    // passing its maximum.
    if (missing > 0) {
        objectNetworkHandler->sharedAbilityHandler->ChangeStatistic(StatisticType::HEALTH,
                                                                    std::min(missing, HEALING_PER_STEP));
    }
    ObjectNetworkHandler* owner = ownerObject->networkHandler;
    if (!owner) return;
    SharedAbilityHandler& charge = *owner->sharedAbilityHandler;
    if (charge.GetStatisticValueIfExists(StatisticType::ATTACK_CHARGE, ownerMaxAttackCharge) < ownerMaxAttackCharge) {
        charge.SetStatisticValue(StatisticType::ATTACK_CHARGE, ownerMaxAttackCharge);
        owner->OverrideSendManaNextUpdate();
    } else if (gameObject->objectType == ObjectType::BIRD_FALCON && missing < WHOLE &&
               Zandrel().serverTime - serverTimeOfLastStateChange > SECONDS_UNTIL_FALCON_LEAVES) {
        // Reached only in a step where the owner's charge was already full. The missing health was
        // taken before this step's healing, so a hurt falcon needs at least one more step, besides
        // five seconds in RETURNING.
        VanishAsFalcon();
    }
}

void AIComponent::VanishAsFalcon() {
    const KessVec2 position = OwnPosition();
    // Position and id are read from the live object, so the event goes out before the removal.
    // Afterwards ArriveAtOwner, FollowOwner and FixedUpdate return without touching the object.
    objectNetworkHandler->SendDeletionEvent(
        DeleteAbilityEvent{gameObject->serverObjectID, position.x, position.y, Zandrel().serverTime});
    Zandrel().objectManager->RemoveObjectFromScene(*gameObject);
}

void AIComponent::FlyTo(KessVec2 destination, KessVec2 separation) {
    constexpr float HUNTING_HEIGHT = 0.8F;
    constexpr float ATTACKING_HEIGHT = 0.5F;
    constexpr float DISTANCE_OF_DESCENT = 3;
    const KessVec2 way = destination - OwnPosition();
    const float distance = way.magnitude();
    // Separation bends the course but does not change the speed, since the sum is normalized. If
    // it cancels the way exactly, the creature goes along x.
    const KessVec2 direction = DirectionOr(separation + way.normalized(), {1, 0});
    if (aiState == AIState::HUNTING) {
        // Comes down while closing in: 0.8 high at 3 units, 0.65 at 1.5, towards 0.5 at the
        // target.
        SetHeight(KessMath::Lerp(ATTACKING_HEIGHT, HUNTING_HEIGHT, distance / DISTANCE_OF_DESCENT));
    } else if (aiState == AIState::ATTACKING) {
        SetHeight(ATTACKING_HEIGHT);
    }
    MoveWithVelocity(direction * std::min(speedStatistic, distance * OVERSHOOT_FACTOR), false);
    physicsComponent->InformSensorTriggersIfNecessary();
}

void AIComponent::WalkTo(KessVec2 destination, KessVec2 separation) {
    if (Shared().pathManager->CheckWorldLineOfSight(OwnPosition(), destination)) {
        ClearPath();
    } else {
        bool expansionLimitHit = false;
        UpdatePathPlanIfPossible(destination, expansionLimitHit);
        // A path is followed without separation. If there is none, the creature heads straight for
        // the destination below, as it does in plain sight.
        if (HasPath()) return FollowPath();
    }
    MoveToPositionWithSpeed(destination, separation, speedStatistic, doNotMoveWithinDistance);
}

}  // namespace zandrel
