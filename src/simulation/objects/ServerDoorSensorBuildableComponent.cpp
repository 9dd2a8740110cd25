/*
 * Turns the head count of a range sensor into open and close signals, passing on changes alone.
 */
#include "simulation/objects/ServerDoorSensorBuildableComponent.h"

namespace zandrel {

void ServerDoorSensorBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    isOpen = false;
    ListenToSensor(
        StartStatistic(StatisticType::RANGE), [this](PhysicsComponent&, int count) { SetOpen(isOpen || count >= 1); },
        [this](PhysicsComponent&, int count) { SetOpen(isOpen && count > 0); });
}

void ServerDoorSensorBuildableComponent::SetOpen(bool open) {
    // A second visitor takes the count from 1 to 2 while open, and the door is not told again.
    if (isOpen == open) return;
    isOpen = open;
    if (triggerAction) triggerAction(open);
}

}  // namespace zandrel
