#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "rules/math/KessVec2.h"

namespace zandrel {

class IKessamarPhysicsComponent;
class KessBody;
class KessBodyFilter;
class KessWorld;
class SharedGameManager;

/// Owns the physics world of one side, knows every body by its object's id, and holds the filters by which queries
/// choose bodies. A filter with two bodies sees the asking one first; it may be none.
class KessamarManager {
public:
    /// Of a cell, and of whatever fills one.
    static constexpr float squareWidth = 1;

    explicit KessamarManager(SharedGameManager& shared);
    ~KessamarManager();

    // --- Bodies; none when the id already has one ------------------------------------------------------------------

    KessBody* AddStaticRectangleToWorld(std::span<const KessVec2> vertices, KessVec2 position, float radians,
                                        IKessamarPhysicsComponent* component);
    KessBody* AddStaticSquareToWorld(KessVec2 position, float radians, IKessamarPhysicsComponent& component);
    KessBody* AddDynamicSquareTriggerToWorld(KessVec2 position, float radians, IKessamarPhysicsComponent& component);
    KessBody* AddDynamicCircleToWorld(KessVec2 position, float radians, IKessamarPhysicsComponent& component,
                                      float radius, float maxSpeed, KessVec2 bodySpaceOrigin);
    KessBody* AddBulletToWorld(KessVec2 position, float radius, float maxSpeed, float radians,
                               IKessamarPhysicsComponent& component);

    KessBody* GetBodyByServerID(int serverID) const;
    /// Destroys the body; its id is free again unless another body has taken it over.
    void RemoveBody(KessBody* body);
    void CleanUp();
    void ResetWorldState();
    std::size_t Count() const;

    // --- Movement --------------------------------------------------------------------------------------------------

    /// The movement step of players, creatures and bots and of the client's prediction. Gives the new position.
    KessVec2 StepPhysicsUsingVelocity(KessBody& body, KessVec2 velocity, bool collisionsEnabled);
    KessVec2 StepPhysicsUsingForce(KessBody& body, KessVec2 force, bool collisionsEnabled);
    void StepPhysicsBody(KessBody& body);
    /// One step of all bodies, for a host whose things don't move by themselves.
    void FixedUpdate();
    /// Moves a projectile and gives what it hit on its way, or none.
    KessBody* StepBulletDual(KessBody& body, int ownerID);
    /// Stops a dashing body at the first obstacle on its way; true when there was one.
    bool DashCollisionCheck(KessBody& playerBody, KessVec2 previousPosition, KessVec2 newPosition);

    /// False when something stands between the two places that no shot passes.
    bool IsWayFree(KessVec2 from, KessVec2 to) const;

    // --- What stands near a point ----------------------------------------------------------------------------------

    IKessamarPhysicsComponent* GetPhysicsComponentofRepairableOrResourceOrChestAtPoint(KessVec2 point);
    std::vector<IKessamarPhysicsComponent*> GetPhysicsComponentsOfChestsNearPoint(KessVec2 point, float radius);
    IKessamarPhysicsComponent* GetPhysicsComponentofRepairableOrResourceNearPoint(KessVec2 point, float radius);
    IKessamarPhysicsComponent* GetPhysicsComponentOfBreakableDecorationNearPoint(KessVec2 point, float radius);
    IKessamarPhysicsComponent* GetPhysicsComponentOfWallNearPoint(KessVec2 point, float radius);
    /// The nearest of those that the filter keeps.
    IKessamarPhysicsComponent* GetPhysicsComponentOfFilteredObjectNearPoint(KessVec2 point, float radius,
                                                                            const KessBodyFilter& filter);

    // --- Filters ---------------------------------------------------------------------------------------------------

    bool ResourceChestAndDroppedItemFilter(const KessBody& body) const;
    bool ClientDroppedItemFilter(const KessBody& body) const;
    bool DefaultObjectMoveFilter(const KessBody& body) const;
    bool DiggingMoveFilter(const KessBody& body) const;
    bool ChestOnlyFilter(const KessBody& body) const;
    bool MainTowerBodyFilter(const KessBody& body) const;
    bool ResourceAndRepairableOnlyFilter(const KessBody& body) const;
    bool BulletOnlyFilter(const KessBody& body) const;
    bool DashCollisionFilter(const KessBody& body) const;
    bool ShotObstacleFilter(const KessBody& body) const;
    bool DamageableBodyFilter(const KessBody& body) const;
    bool DecorationBreakableOnlyFilter(const KessBody& body) const;
    bool WallOnlyFilter(const KessBody& body) const;
    bool PlayerBodyFilter(const KessBody& body) const;
    bool PlayerAliveDemoOrFollowFilter(const KessBody& body) const;

    bool SensorBodyFilterDual(const KessBody* asking, const KessBody& body) const;
    bool ProjectilesFilterDual(const KessBody* asking, const KessBody& body) const;
    bool PlayerMeleeAttackFilterDual(const KessBody* asking, const KessBody& body) const;
    bool DiggerObstacleFilterDual(const KessBody* asking, const KessBody& body) const;
    bool OpponentBodyFilterDual(const KessBody* asking, const KessBody& body) const;
    bool OpponentBodyOrChestFilterDual(const KessBody* asking, const KessBody& body) const;
    bool OpponentSquishyBodyNonChasedFilterDual(const KessBody* asking, const KessBody& body) const;
    bool FriendlySquishiesFilterDual(const KessBody* asking, const KessBody& body) const;
    bool NonFriendlyFilterDual(const KessBody* asking, const KessBody& body) const;
    bool AITargetFilterDual(const KessBody* asking, const KessBody& body) const;
    bool ClientOpponentBodyFilterDual(const KessBody* asking, const KessBody& body) const;
    bool ClientAliveOrRespawningOpponentBodyFilterDual(const KessBody* asking, const KessBody& body) const;
    bool OwnerAndTeamTargetSelectionFilterDual(const KessBody* asking, const KessBody& body) const;
    bool ClientOwnerAndTeamTargetSelectionFilterDual(const KessBody* asking, const KessBody& body) const;
    bool OwnerAndTeamBodyFilterDual(const KessBody* asking, const KessBody& body) const;

    std::unique_ptr<KessWorld> world;

private:
    /// Whether a target may be selected, where that does not depend on its team.
    std::optional<bool> SelectWithoutTeams(const KessBody* asking, const KessBody& body) const;
    KessBody* Register(KessBody& body, IKessamarPhysicsComponent& component);
    bool IsIDTaken(const char* operation, const IKessamarPhysicsComponent& component, bool tellsState = false) const;

    SharedGameManager& sharedGameManager;
    std::unordered_map<int, KessBody*> bodyServerIDs;
};

}  // namespace zandrel
