#pragma once

#include "core/Ref.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;

/// Circles its owner and hurts what it touches.
class OrbComponent : public IOComponent {
public:
    void OnSpawn() override;
    void OnAddedToScene() override;
    void OnDespawn() override;
    void FixedUpdate() override;

    /// Where around the owner it begins, in radians.
    void SetAngle(float newAngle);

private:
    void HurtWhatIsNear();

    ObjectNetworkHandler* objectNetworkHandler = nullptr;
    PhysicsComponent* physicsComponent = nullptr;
    Ref<PlayerComponent> ownerPlayer;
    float angle = 0;
    float creationTime = 0;
    float range = 0;
    float speed = 0;  // radians a second
    float radius = 0;
    float damage = 0;
    float lifetime = 0;  // seconds left
    int framesTilDamage = 0;
};

}  // namespace zandrel
