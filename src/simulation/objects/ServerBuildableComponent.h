#pragma once

#include <cstdint>

#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;

/// Base of every placed or static thing in the arena.
class ServerBuildableComponent : public IOComponent {
public:
    void OnSpawn() override;
    void OnAddedToScene() override;
    void OnDespawn() override;
    void Awake() override;
    void OnSpawnOld() override;

    /// Where kinds begin to listen to their sensor.
    virtual void AfterSpawn() {}
    virtual void ResetState();
    /// Applies a change of health by the kind's own rule and gives the health afterwards.
    virtual float HitForDamage(int /*attackerID*/, float /*damage*/) { return 0; }
    virtual void SetOwnerID(std::uint16_t newID, PlayerComponent* ownerPlayerComponent);

    void RepairObject(float healthIncrease, float maxHealth);
    void RemoveBuildableObjectFromScene();

    ObjectNetworkHandler* objectNetworkHandler = nullptr;
    PhysicsComponent* physicsComponent = nullptr;
    std::uint16_t ownerID = 0;
    PlayerComponent* ownerPC = nullptr;
    /// 0 while the object is in the scene; friend and foe are told by the network handler's team.
    std::uint16_t teamID = 0;

protected:
    /// What most kinds do when hit: lose health, and go at exactly 0.
    float LoseHealthAndGoAtZero(float damage);

private:
    void RefundBuildCostToOwner(PlayerComponent& owner);
    void CreateBuildableLoot();
};

}  // namespace zandrel
