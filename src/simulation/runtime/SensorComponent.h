#pragma once

#include "core/Signal.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class PhysicsComponent;

/// Notices objects near its own one: each check while they are inside, or, when the definition allows untriggering,
/// once as they come and once as they go. Its listeners are emptied when the object enters the scene, so the component
/// that listens stands behind it in the object's definition.
class SensorComponent : public IOComponent {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnDespawn() override;
    void Awake() override;
    void OnSpawnOld() override;

    void SetSensorParameters(bool isEnabled, float radius);
    void SensorTriggered(PhysicsComponent& visitor);
    void SensorUntriggered(PhysicsComponent& visitor);
    void ClearListeners();

    /// The visitor, and how many are inside (always 1 without untriggering).
    Signal<PhysicsComponent&, int> triggeredEvent;
    Signal<PhysicsComponent&, int> untriggeredEvent;

    PhysicsComponent* physicsComponent = nullptr;
    float sensorRadius = 0;
    bool allowUntrigger = false;
    int triggerCount = 0;
};

}  // namespace zandrel
