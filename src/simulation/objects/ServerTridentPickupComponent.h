#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// A thrown trident. Only its thrower can take it, who can then throw again at once.
class ServerTridentPickupComponent : public ServerBuildableComponent {
public:
    void OnSpawnOld() override;
    void AfterSpawn() override;
    void HalfSecondUpdate() override;

private:
    void OnTridentPickupSensorTrigger(PhysicsComponent& visitor);
    bool IsOwnerRecharged() const;
    bool IsOwnerAlive() const;

    int timeElapsed = 0;  // half seconds
    float durationInSeconds = 8;
};

}  // namespace zandrel
