#pragma once

#include <cstdint>
#include <functional>

#include "core/Ref.h"
#include "core/Signal.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;
class SharedAbilityHandler;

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
    Ref<PlayerComponent> ownerPC;
    /// 0 while the object is in the scene; friend and foe are told by the network handler's team.
    std::uint16_t teamID = 0;

protected:
    using Visit = std::function<void(PhysicsComponent& visitor, int count)>;

    SharedAbilityHandler& Numbers() const;
    ObjectType Type() const;
    KessVec2 Position() const;
    /// Of the object's kind; -1 when it has none.
    float StartStatistic(StatisticType statistic) const;
    /// Of the kind at the object's level.
    float StartHealth() const;

    float LoseHealth(float damage);
    /// What most kinds do when hit: lose health, and go at exactly 0.
    float LoseHealthAndGoAtZero(float damage);
    /// Turns the sensor on. It stops listening by itself when the object leaves.
    void ListenToSensor(float radius, Visit onTriggered, Visit onUntriggered = {});
    /// True for the owner, what the owner owns, and the team.
    bool IsFriend(const PhysicsComponent& visitor) const;
    /// Swaps the body for one that everything passes through, or for a solid one.
    void MakePassable();
    void MakeSolid();
    void LetBulletsPass(bool pass);
    /// Area damage for opponents, with the kind's own radius and damage.
    void Explode();
    /// As strongly and as long as the object's statistics say.
    void Poison(ObjectNetworkHandler& victim);
    /// Who acts can be seen for a moment, wherever it hides.
    void ShowItself();
    /// The object goes to who collected it, who is told so.
    void GiveTo(const PlayerComponent& collector);

private:
    bool IsOnMap() const;
    void EnterMap();
    void LeaveMap();
    void LeaveSomethingBehind();
    void RefundBuildCostToOwner(PlayerComponent& owner);
    void CreateBuildableLoot();

    Subscription triggered;
    Subscription untriggered;
};

}  // namespace zandrel
