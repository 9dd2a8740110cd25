#pragma once

#include "protocol/events/PlayerState.h"
#include "schema/Types.h"
#include "simulation/physics/KessVec2.h"

namespace zandrel {

class KessBody;
class PhysicsComponent;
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
    virtual int GetOwnerServerID() const = 0;  // -1: no owner
    virtual PlayerState GetPlayerState() const = 0;
    virtual KessBody* GetKessBody() const = 0;
    virtual SharedAbilityHandler* GetSharedAbilityHandler() const = 0;

    /// The server's component without a cast; none on the client.
    virtual PhysicsComponent* AsPhysicsComponent() { return nullptr; }
};

}  // namespace zandrel
