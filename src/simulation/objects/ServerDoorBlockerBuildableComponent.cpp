/*
 * Makes a door leaf open and close on the word of a sensor that sits on its first child. Spawning
 * hooks a callback into that sensor, and despawning takes it out. In between, the sensor calls
 * OnSensorTrigger, which changes collision and publishes the state as DOOR_IS_OPEN.
 */
#include "simulation/objects/ServerDoorBlockerBuildableComponent.h"

#include "core/LoggerBase.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/objects/ServerDoorSensorBuildableComponent.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Null when the door has no children or the first one has no sensor; later children are not
// searched.
ServerDoorSensorBuildableComponent* SensorOf(const ZandrelObject& door) {
    const std::vector<ZandrelObject*>& children = door.GetChildren();
    return children.empty() ? nullptr : children.front()->GetComponent<ServerDoorSensorBuildableComponent>();
}

}  // namespace

void ServerDoorBlockerBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    ServerDoorSensorBuildableComponent* sensor = SensorOf(*gameObject);
    if (!sensor) {
        Log().Error("ServerDoorBlockerBuildableComponent door {0} has no sensor", gameObject->serverObjectID);
        return;
    }
    sensor->SetTriggerCallback([this](bool isTriggered) { OnSensorTrigger(isTriggered); });
}

void ServerDoorBlockerBuildableComponent::OnDespawn() {
    ServerBuildableComponent::OnDespawn();
    // The callback holds a bare this, so it must not outlive the spawned door.
    if (ServerDoorSensorBuildableComponent* sensor = SensorOf(*gameObject)) sensor->SetTriggerCallback({});
}

void ServerDoorBlockerBuildableComponent::OnSensorTrigger(bool isTriggered) {
    if (isTriggered) {
        MakePassable();
    } else {
        MakeSolid();
        LetBulletsPass(false);
    }
    Numbers().SetStatisticValue(StatisticType::DOOR_IS_OPEN, isTriggered ? 1 : 0);
}

}  // namespace zandrel
