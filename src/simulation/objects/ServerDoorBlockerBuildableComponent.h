#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// The leaf of a door. Its first child is the sensor that opens it.
class ServerDoorBlockerBuildableComponent : public ServerBuildableComponent {
public:
    void OnSpawnOld() override;
    void OnDespawn() override;
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealth(damage); }

    void OnSensorTrigger(bool isTriggered);
};

}  // namespace zandrel
