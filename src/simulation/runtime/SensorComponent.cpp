/*
 * Passes the reports of visiting PhysicsComponents on to listeners, along with a count of those
 * inside. Reports are dropped while the sensor is disabled or its object is marked for deletion,
 * and the count then stays as it is.
 */
#include "simulation/runtime/SensorComponent.h"

#include "ComponentData.pb.h"

#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void SensorComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    allowUntrigger = data.sensorcomponent().allowuntrigger();
}

void SensorComponent::Awake() {
    physicsComponent = gameObject->physics;
}

void SensorComponent::OnSpawnOld() {
    triggerCount = 0;
    ClearListeners();
}

// Whoever stands in the sensor holds a checked reference to it and so forgets it.
void SensorComponent::OnDespawn() {
    ClearListeners();
    SetSensorParameters(false, 0);
}

void SensorComponent::SetSensorParameters(bool isEnabled, float radius) {
    enabled = isEnabled;
    sensorRadius = radius;
}

void SensorComponent::SensorTriggered(PhysicsComponent& visitor) {
    if (gameObject->markedForDeletion || !enabled) return;
    // Only sensors that allow untriggering count: two arrivals raise 1 and then 2, and the first
    // departure raises 1. The count starts anew in OnSpawnOld.
    triggeredEvent.Raise(visitor, allowUntrigger ? ++triggerCount : 1);
}

void SensorComponent::SensorUntriggered(PhysicsComponent& visitor) {
    if (gameObject->markedForDeletion || !enabled) return;
    untriggeredEvent.Raise(visitor, --triggerCount);
}

void SensorComponent::ClearListeners() {
    triggeredEvent.Clear();
    untriggeredEvent.Clear();
}

}  // namespace zandrel
