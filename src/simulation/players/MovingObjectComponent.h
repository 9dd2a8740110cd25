#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/OrderedMap.h"
#include "core/Ref.h"
#include "protocol/ObjectState.h"
#include "protocol/events/PlayerState.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class ObjectNetworkHandler;
class PhysicsComponent;
class ZandrelObject;

/// Whatever walks: players, bots, creatures. It knows its push and its path, and the objects that it owns.
class MovingObjectComponent : public IOComponent {
public:
    static constexpr int MAX_EXPANSIONS = 1200;

    void OnDespawn() override;
    void Awake() override;
    void OnSpawnOld() override;

    virtual void ResetValues();
    virtual void ResetValuesForContinuedPlay(ObjectType newObjectType);
    virtual ObjectState GetObjectState() const;
    virtual void HandlePushOverTime(KessVec2 velocity, float time);

    /// Where it looks.
    void SetDirection(float x, float y);
    void SetLastPoisonedBy(int id, PhysicsComponent* damager, float damageAmount, AbilityType ability);
    bool GetAndResetDidServerControlPosition();
    void SetHeight(float height);

    // --- Owned objects, counted by group ---------------------------------------------------------------------------

    void AddOwnedObject(ZandrelObject& object);
    void RemoveOwnedObject(ZandrelObject& object);
    int GetNumberOfOwnedObjectsByType(ObjectType type) const;
    /// Oldest first; none when nothing of the group is owned.
    const std::vector<ZandrelObject*>* GetOwnedObjects(ObjectType type) const;
    using OwnedObjects = OrderedMap<ObjectType, std::vector<ZandrelObject*>>;
    const OwnedObjects& GetAllOwnedObjects() const { return ownedObjectsByType; }
    void RemoveOwnedObjectsFromScene(bool force);
    void RemoveAllMyObjects(bool leaveWalls);
    void ModifyTeamIDOfAllOwnedObjects(std::uint16_t teamID);

    // --- Movement --------------------------------------------------------------------------------------------------

    void MoveWithVelocity(KessVec2 velocity, bool collisionsEnabled = true);
    /// The command velocity bends the way; no step is made within the given distance.
    void MoveToPositionWithSpeed(KessVec2 destination, KessVec2 commandVelocity, float speed,
                                 float doNotMoveWithinDistance, bool collisionsEnabled = true);
    /// One step towards the next place of the path, at `speedStatistic`.
    void FollowPath();
    /// False when the last plan is not older than a second.
    bool UpdatePathPlanIfPossible(KessVec2 destination, bool& expansionLimitHit);
    bool HasPath() const { return pathToFollow && !pathToFollow->empty(); }
    /// False without a path.
    bool GetNextPathWayPoint(KessVec2& point) const;
    std::vector<KessVec2> GetPath() const { return pathToFollow.value_or(std::vector<KessVec2>()); }
    void ClearPath() {
        if (pathToFollow) pathToFollow->clear();
    }
    void DecrementPushTime(float seconds);

    float directionX = 1;
    float directionY = 1;
    PhysicsComponent* physicsComponent = nullptr;
    ObjectNetworkHandler* objectNetworkHandler = nullptr;

    int idOfLongTermDamager = 0;
    Ref<PhysicsComponent> pcOfLongTermDamager;
    float amountOfLongTermDamagePerTick = 0;
    AbilityType abilityCausingLongTermDamage = AbilityType::UNINITIALIZED;

    KessVec2 pushVelocity;
    float pushTime = 0;
    bool didServerControlPositionSinceLastUpdate = false;
    float speedStatistic = 0;
    float maxSpeed = 0;

protected:
    /// In seconds; shorter pushes are only shown.
    static constexpr float SHORTEST_PUSH = 0.04F;

    void CreateAILoot();

    OwnedObjects ownedObjectsByType;
    std::optional<std::vector<KessVec2>> pathToFollow;
    float timeLastPathCreated = 0;
};

}  // namespace zandrel
