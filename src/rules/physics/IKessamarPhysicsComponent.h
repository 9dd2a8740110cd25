#pragma once

#include "protocol/events/PlayerState.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class KessBody;
class SharedAbilityHandler;

/// The owner of a body, on the server a `PhysicsComponent`, on the client an object of its own. Filters and targeting
/// ask it about the thing behind the body.
class IKessamarPhysicsComponent {
public:
    virtual ~IKessamarPhysicsComponent() = default;

    virtual void SetLinearVelocity(KessVec2 velocity) = 0;
    virtual int GetServerID() const = 0;
    virtual ObjectType GetObjectType() const = 0;
    virtual KessVec2 GetPosition() const = 0;
    virtual float GetRotation() const = 0;
    virtual float GetLastSimulationTime() const = 0;
    virtual bool IsPlayerType() const = 0;
    virtual bool IsBulletType() const = 0;
    virtual bool IsTerrainTileType() const = 0;
    virtual bool IsBulletObstacleType() const = 0;
    virtual bool IsBulletPassThroughType() const = 0;
    virtual bool IsRepairableType() const = 0;
    virtual bool IsAIOpponentType() const = 0;
    virtual bool IsInGameChestType() const = 0;
    virtual int GetTeamID() const = 0;
    virtual int GetOwnerTeamID() const = 0;    // -1: no owner
    virtual int GetOwnerServerID() const = 0;  // -1: no owner, or none that is in the world
    /// The owner's id, wherever that is now; 0: nobody's. Below 0 for a thing that players are never told of.
    virtual int GetOwnerID() const = 0;
    virtual PlayerState GetPlayerState() const = 0;
    virtual KessBody* GetKessBody() const = 0;
    virtual SharedAbilityHandler* GetSharedAbilityHandler() const = 0;

    // --- What only the server's objects know ---

    /// How far the thing notices others; 0: it does not.
    virtual float GetSensorRadius() const { return 0; }
    virtual bool IsChasedByAnotherThan(const KessBody* /*hunter*/) const { return false; }
};

}  // namespace zandrel
