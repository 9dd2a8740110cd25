/*
 * Joins in one object what the rules ask of a thing in the physics world and of an owner of
 * abilities. Place and rotation come from the body, team and owner from public fields that a test
 * may set, and the numbers from a handler of its own. The category questions read the filter bits
 * of the body and not the object type, so without a body they all answer false.
 */
#pragma once

#include <cstdint>
#include <memory>

#include "core/Ref.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/abilities/IAbilityOwner.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/physics/IKessamarPhysicsComponent.h"
#include "rules/physics/KessBody.h"

namespace zandrel {

// Only declared here: the constructor and destructor need the whole type for the unique_ptr, so
// they are defined in the .cpp.
class SharedPlayerComponent;

/// A thing on one side of a match: a body and numbers as its definition says, and a life when it is a player. Wide
/// things fill one cell. It does nothing by itself; a test changes what it needs.
class SideObject final : public IKessamarPhysicsComponent, public IAbilityOwner {
public:
    SideObject(SharedGameManager& sharedGameManager, const CreateObjectEvent& event);
    ~SideObject() override;
    // The physics world and the ability handler are given this object's address, so it must stay
    // where it was built.
    SideObject(const SideObject&) = delete;
    SideObject& operator=(const SideObject&) = delete;

    // Needs a body, unlike the getters of position and rotation, which fall back to defaults.
    void SetLinearVelocity(KessVec2 velocity) override { body->SetLinearVelocity(velocity); }
    int GetServerID() const override { return creation.serverObjectID; }
    ObjectType GetObjectType() const override { return creation.objectType; }
    KessVec2 GetPosition() const override { return body ? body->Position() : KessVec2{}; }
    float GetRotation() const override { return body ? body->angle : 0; }
    float GetLastSimulationTime() const override { return 0; }
    bool IsPlayerType() const override { return Has(PhysicsMaskBits::PLAYER); }
    bool IsBulletType() const override { return Has(PhysicsMaskBits::BULLET); }
    bool IsTerrainTileType() const override { return Has(PhysicsMaskBits::TERRAIN); }
    bool IsBulletObstacleType() const override { return Has(PhysicsMaskBits::BULLET_OBSTACLE); }
    bool IsBulletPassThroughType() const override { return Has(PhysicsMaskBits::BULLET_PASS_THROUGH); }
    bool IsRepairableType() const override { return Has(PhysicsMaskBits::REPAIRABLE); }
    bool IsAIOpponentType() const override { return Has(PhysicsMaskBits::AI_OPPONENT); }
    bool IsInGameChestType() const override { return Has(PhysicsMaskBits::CHEST); }
    int GetTeamID() const override { return teamID; }
    int GetOwnerTeamID() const override;
    int GetOwnerServerID() const override;
    int GetOwnerID() const override { return ownerID; }
    PlayerState GetPlayerState() const override;
    KessBody* GetKessBody() const override { return body.Get(); }
    SharedAbilityHandler* GetSharedAbilityHandler() const override { return numbers.get(); }
    float GetSensorRadius() const override { return sensorRadius; }

    const SharedPlayerComponent* GetSharedPlayer() const override { return sharedPlayer.get(); }

    // Stays as it was at creation. ownerID and teamID start from it and may differ later;
    // Side::Remove relies on its ID, type and start position.
    const CreateObjectEvent creation;
    int ownerID;  // 0: nobody's
    int teamID;
    float sensorRadius = 0;
    /// None once the physics world was cleared.
    Ref<KessBody> body;
    const std::unique_ptr<SharedAbilityHandler> numbers;
    /// None for whatever is no player.
    const std::unique_ptr<SharedPlayerComponent> sharedPlayer;

private:
    void AddBody();
    const IKessamarPhysicsComponent* Owner() const;
    bool Has(std::uint16_t categories) const;

    // Must outlive this object, whose destructor still uses its physics manager.
    SharedGameManager& shared;
};

}  // namespace zandrel
