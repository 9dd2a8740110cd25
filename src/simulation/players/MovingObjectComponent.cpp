/*
 * Moves walking things through the physics step and keeps their push, path, poison source and
 * owned objects from one life to the next. A spawn runs from OnSpawnOld through the virtual
 * ResetValues to ResetValuesForContinuedPlay, which can also be called alone when play goes on.
 * FollowPath hands its next point to MoveToPositionWithSpeed, and that hands a velocity to
 * MoveWithVelocity. HandlePushOverTime merely stores a long push: whoever steps the object has to
 * apply it and count it down with DecrementPushTime. Awake must have cached the component pointers
 * before anything moves.
 */
#include "simulation/players/MovingObjectComponent.h"

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/events/ApplyVelocityEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr float SECONDS_BETWEEN_PATHS = 1;
constexpr float WAYPOINT_REACHED = 0.2F;

/// Marks outlive their owner, and walls a change of character.
bool StaysBehind(ObjectType group, bool leaveWalls) {
    if (group == ObjectType::MARK) return true;
    return leaveWalls && (group == ObjectType::WALL || group == ObjectType::CASTLE_FLOOR);
}

// Scales the random draw in CreateAILoot before it is rounded, so it sets the upper end of the
// loot and not a fixed amount.
float GoldFactor(ObjectType creature) {
    switch (creature) {
        case ObjectType::WATER_ELEMENTAL:
        case ObjectType::SPIDER:
            return 2;
        case ObjectType::WRAITH:
            return 3;
        default:
            return 1;
    }
}

}  // namespace

void MovingObjectComponent::OnDespawn() {
    // Walls go too, as leaveWalls is false. Only marks are left in the map afterwards, and the
    // next line forgets them without removing them from the scene.
    RemoveAllMyObjects(false);
    ownedObjectsByType.Clear();  // what stays behind is no longer owned
    pathToFollow.reset();
    // A creature with an owner, such as a summoned one, drops nothing. Neither does a wild one
    // that is cleared away because the match changes its state.
    const bool isWildCreature =
        Data().IsAIObjectType(gameObject->objectType) && objectNetworkHandler && objectNetworkHandler->ownerID == 0;
    if (isWildCreature && !Zandrel().changingState && Shared().IsPlayingOrWaiting()) CreateAILoot();
}

void MovingObjectComponent::Awake() {
    physicsComponent = gameObject->physics;
    objectNetworkHandler = gameObject->networkHandler;
}

void MovingObjectComponent::OnSpawnOld() {
    ResetValues();
}

void MovingObjectComponent::ResetValues() {
    ResetValuesForContinuedPlay(gameObject->objectType);
}

void MovingObjectComponent::ResetValuesForContinuedPlay(ObjectType newObjectType) {
    // Clears the damager and the amount per tick but passes the present ability back in, so that
    // one stays as it was.
    SetLastPoisonedBy(0, nullptr, 0, abilityCausingLongTermDamage);
    directionX = directionY = 1;
    if (physicsComponent) physicsComponent->SetLinearVelocity({});
    // Counts as a fresh plan, so UpdatePathPlanIfPossible refuses for the first second after a
    // reset.
    timeLastPathCreated = Zandrel().serverTime;
    didServerControlPositionSinceLastUpdate = false;
    pushVelocity = {};
    pushTime = 0;
    RemoveOwnedObjectsFromScene(false);
    if (objectNetworkHandler) {
        SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
        numbers.ResetStatisticValue(StatisticType::MANA);
        numbers.ResetCooldowns();
        numbers.ClearStatusEffects();
    }
    speedStatistic = Data().GetStartStatisticForObjectType(newObjectType, StatisticType::SPEED);
    maxSpeed = Data().GetStartStatisticForObjectType(newObjectType, StatisticType::MAX_SPEED, true);
    // A negative value means that the type has no limit of its own, and its normal speed serves
    // instead. With a speed of 4 and a limit of -1, maxSpeed becomes 4.
    if (maxSpeed < 0) maxSpeed = speedStatistic;
}

void MovingObjectComponent::SetDirection(float x, float y) {
    directionX = x;
    directionY = y;
    gameObject->transform.rotation = KessMath::Atan2(y, x);
}

bool MovingObjectComponent::GetNextPathWayPoint(KessVec2& point) const {
    // The point is written in either case: without a path it becomes a default KessVec2, so
    // callers have to look at the result.
    point = HasPath() ? pathToFollow->front() : KessVec2();
    return HasPath();
}

ObjectState MovingObjectComponent::GetObjectState() const {
    ObjectState state;
    state.serverID = gameObject->serverObjectID;
    state.xPosition = gameObject->transform.position.x;
    state.yPosition = gameObject->transform.position.y;
    state.simulationTime = Zandrel().serverTime;
    return state;
}

void MovingObjectComponent::SetLastPoisonedBy(int id, PhysicsComponent* damager, float damageAmount,
                                              AbilityType ability) {
    idOfLongTermDamager = id;
    pcOfLongTermDamager = damager;
    amountOfLongTermDamagePerTick = damageAmount;
    abilityCausingLongTermDamage = ability;
}

bool MovingObjectComponent::GetAndResetDidServerControlPosition() {
    return std::exchange(didServerControlPositionSinceLastUpdate, false);
}

void MovingObjectComponent::SetHeight(float height) {
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::HEIGHT, height);
    if (physicsComponent && physicsComponent->body) physicsComponent->body->SetBodySpaceOrigin({0, height});
}

// --- Owned objects -------------------------------------------------------------------------------------------------

void MovingObjectComponent::AddOwnedObject(ZandrelObject& object) {
    // Objects are filed under their count group, not their own type. Adding, removing and looking
    // up must all use the same mapping, or an object would not be found again. The lists hold
    // plain pointers, so an object that goes has to be taken out.
    ownedObjectsByType[Shared().GetOwnedObjectCountGroupFor(object.objectType)].push_back(&object);
}

void MovingObjectComponent::RemoveOwnedObject(ZandrelObject& object) {
    // Find adds no empty group for a type that was never owned, and an object that is not in the
    // list changes nothing.
    if (auto* owned = ownedObjectsByType.Find(Shared().GetOwnedObjectCountGroupFor(object.objectType))) {
        std::erase(*owned, &object);
    }
}

int MovingObjectComponent::GetNumberOfOwnedObjectsByType(ObjectType type) const {
    const std::vector<ZandrelObject*>* owned = GetOwnedObjects(type);
    return owned ? static_cast<int>(owned->size()) : 0;
}

const std::vector<ZandrelObject*>* MovingObjectComponent::GetOwnedObjects(ObjectType type) const {
    return ownedObjectsByType.Find(Shared().GetOwnedObjectCountGroupFor(type));
}

void MovingObjectComponent::RemoveOwnedObjectsFromScene(bool force) {
    if (force || Shared().ShouldRemoveOwnedObjectsOnDeath()) RemoveAllMyObjects(false);
}

void MovingObjectComponent::RemoveAllMyObjects(bool leaveWalls) {
    for (auto& [group, owned] : ownedObjectsByType) {
        if (StaysBehind(group, leaveWalls)) continue;
        // The list is emptied before the first object goes. A removal that calls back into
        // RemoveOwnedObject then works on the empty list and cannot upset this loop.
        for (ZandrelObject* object : std::exchange(owned, {}))
            Zandrel().objectManager->RemoveObjectFromScene(*object);
    }
}

void MovingObjectComponent::ModifyTeamIDOfAllOwnedObjects(std::uint16_t teamID) {
    for (const auto& [group, owned] : ownedObjectsByType) {
        for (const ZandrelObject* object : owned) {
            ObjectNetworkHandler* handler = object->networkHandler;
            if (!handler) continue;
            // The team is held in three places, the creation event, the handler and the
            // statistics, and they have to change together.
            handler->ModifyTeamIDOfCreationEvent(teamID);
            handler->teamID = teamID;
            handler->sharedAbilityHandler->SetStatisticValue(StatisticType::TEAM_ID, teamID);
        }
    }
}

// --- Movement ------------------------------------------------------------------------------------------------------

void MovingObjectComponent::MoveWithVelocity(KessVec2 velocity, bool collisionsEnabled) {
    const float speedMultiplier = objectNetworkHandler->sharedAbilityHandler->GetStatusSpeedMultiplier();
    velocity = velocity * speedMultiplier;
    // Checked after the multiplication, so a bad factor is caught as well as a bad velocity. The
    // step is dropped and the object keeps its last position, where a NaN would otherwise go into
    // the physics.
    if (std::isnan(velocity.x) || std::isnan(velocity.y)) {
        Log().Error(
            "MovingObjectComponent.MoveWithVelocity StepPhysicsUsingVelocity ot: {0}, commandVelocity: {1}, "
            "currentSpeedAdjustmentFactor: {2}",
            NameOf(gameObject->objectType), velocity.ToString(), speedMultiplier);
        return;
    }
    gameObject->transform.position =
        Shared().kessamarManager->StepPhysicsUsingVelocity(*physicsComponent->body, velocity, collisionsEnabled);
}

void MovingObjectComponent::MoveToPositionWithSpeed(KessVec2 destination, KessVec2 commandVelocity, float speed,
                                                    float doNotMoveWithinDistance, bool collisionsEnabled) {
    // Only the direction of the wish counts, its length comes from the speed. From (0, 0) to (3,
    // 4) the way is 5 long and its direction (0.6, 0.8), so speed 10 gives (6, 8). A command
    // velocity of (0, -0.8) bends the wish to (0.6, 0) and the result to (10, 0).
    const KessVec2 way = destination - physicsComponent->GetPosition();
    const bool isFar = way.magnitude() > doNotMoveWithinDistance;
    const KessVec2 wish = isFar ? commandVelocity + way.normalized() : KessVec2::ZERO;
    // The wish is also zero when the command velocity exactly cancels the direction. The body is
    // then stopped instead of normalizing a zero vector.
    if (wish.sqrMagnitude() > 0) {
        MoveWithVelocity(wish.normalized() * speed, collisionsEnabled);
    } else {
        physicsComponent->SetLinearVelocity({});
    }
    physicsComponent->InformSensorTriggersIfNecessary();
}

bool MovingObjectComponent::UpdatePathPlanIfPossible(KessVec2 destination, bool& expansionLimitHit) {
    expansionLimitHit = false;
    const float now = Zandrel().serverTime;
    // Exactly one second is still too soon. The old path stays in use, and the limit flag has
    // already been set to false.
    if (!(now - timeLastPathCreated > SECONDS_BETWEEN_PATHS)) return false;
    pathToFollow =
        Shared().pathManager->FindPath(gameObject->transform.position, destination, MAX_EXPANSIONS, expansionLimitHit);
    timeLastPathCreated = now;
    return true;
}

void MovingObjectComponent::FollowPath() {
    if (!HasPath()) return;
    // At most one point is dropped in a call. When it was the last one, the path is at its end and
    // no move is made.
    if (KessVec2::Distance(gameObject->transform.position, pathToFollow->front()) < WAYPOINT_REACHED) {
        pathToFollow->erase(pathToFollow->begin());
    }
    if (HasPath()) MoveToPositionWithSpeed(pathToFollow->front(), {}, speedStatistic, 0);
}

void MovingObjectComponent::HandlePushOverTime(KessVec2 velocity, float time) {
    // A push of 0.03 seconds is announced to players nearby and changes nothing here, while one of
    // 0.04 is stored. A stored push replaces the one before it, they do not add up.
    if (time < SHORTEST_PUSH) {
        Zandrel().networkManager->SendUnreliableEventToPlayersWithinViewOfPosition(
            ApplyVelocityEvent{.serverObjectID = gameObject->serverObjectID,
                               .xVelocity = velocity.x,
                               .yVelocity = velocity.y,
                               .pushTime = time},
            gameObject->transform.position);
        return;
    }
    pushVelocity = velocity;
    pushTime = time;
    if (physicsComponent && physicsComponent->body) physicsComponent->body->SetMaxSpeed(velocity.magnitude());
}

void MovingObjectComponent::DecrementPushTime(float seconds) {
    if (pushTime <= 0) return;
    pushTime -= seconds;
    if (pushTime > 0) return;
    // The last step usually overshoots: with 0.01 left and a step of 0.02 the time would stand at
    // -0.01, so it is set to 0 and the velocity goes with it.
    pushTime = 0;
    pushVelocity = {};
    if (physicsComponent && physicsComponent->body) {
        physicsComponent->body->SetMaxSpeed(
            Data().GetStartStatisticForObjectType(gameObject->objectType, StatisticType::MAX_SPEED));
    }
}

void MovingObjectComponent::CreateAILoot() {
    if (!Shared().GoldIsAvailable() || Shared().IsDefenseMode()) return;
    // There is always at least one piece. For a WRAITH a draw of 0.9 makes 2.7 and so 3 gold, a
    // draw of 0.1 makes 0.3, which rounds to 0 and is lifted to 1.
    const double amount = Shared().simpleRNG.GetUniform() * GoldFactor(gameObject->objectType);
    const auto gold = static_cast<float>(std::max(RoundHalfToEven(amount), 1));
    // The body is gone already.
    Zandrel().objectManager->CreateLoot({{StatisticType::GOLD, gold}}, gameObject->transform.position);
}

}  // namespace zandrel
