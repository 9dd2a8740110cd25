#pragma once

#include "client/app/FrameOrder.h"
#include "client/objects/ObjectPart.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

class AnimationHandler;
class AudioHandler;
class ClientNetworkPositionHandler;
class SharedAbilityHandler;

/// What walks through the match: how it moves its limbs, and what one sees when it is hurt, healed or slowed.
class ClientMovingObjectHandler : public ObjectPart {
public:
    static constexpr int PRIORITY = frame_order::PLAYERS;

    /// Everything that a new life begins with.
    virtual void ResetStateForContinuedPlay(bool shouldResetAbilities);
    virtual void HandleStatisticsChanged();

    void PlayAttackAnimation(Vector2 bulletDirection, AbilityType ability);
    void PlayCollectAnimation(ObjectType collected);
    /// Once a frame: how the figure goes and where it looks. The lengths don't count.
    void SetAnimationForPlayer(Vector2 playerVelocity, Vector2 facingDirection, bool isDashing);
    bool IsFasterThanWalking(float speed) const { return speed > (regularSpeed + runSpeed) / 2; }

    /// Its health, mana or effects have changed: for the panel over its head.
    Signal<> StatisticsShown;

    /// Where the local player wants to go: a direction of length 1, or zero.
    Vector2 commandVelocity;
    float nextAttackTime = 0;           // scene time
    float nextCollectOrRepairTime = 0;  // scene time
    float regularSpeed = 0;
    float runSpeed = 0;
    AbilityType dashVariantAbilityType = AbilityType::UNINITIALIZED;

    void OnCreated() override;

protected:
    virtual void OnSpawned();
    virtual void OnAddedToScene() {}
    virtual void OnDespawned() {}
    virtual void AfterSpawn();
    /// Health has reached 0.
    virtual void OnDeath() {}

    float Statistic(StatisticType type) const;
    /// None before the object has its statistics.
    SharedAbilityHandler* FindAbilities() const;
    ObjectType Type() const;
    Vector2 Position() const;
    float StartHealth() const;
    bool ShowsBlow(AbilityType ability) const;

    AnimationHandler* animationHandler = nullptr;
    AudioHandler* audioHandler = nullptr;
    ClientNetworkPositionHandler* clientNetworkPositionHandler = nullptr;
    float lastHealth = 0;

private:
    void TakeSpeeds();
    void ShowDamage(float loss);
    void PlayCollectSound(ObjectType collected) const;
    void ShowStatusEffects();
    void SetWalkIdleAnimationForCharacter(Vector2 playerVelocity);
    bool IsHoldingAttack() const;
    /// Blocks, or wears magic armour.
    bool IsShielded() const;

    float dashAnimSpeed = 1;
};

}  // namespace zandrel
