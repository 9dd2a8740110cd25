#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Arms itself, waits for an opponent to come near, and explodes a moment later.
class ServerHiddenMineBuildableComponent : public ServerBuildableComponent {
public:
    static constexpr int SECONDS_TO_EXPLODE = 1;
    static constexpr int SECONDS_TO_ARM = 3;
    static constexpr float SENSOR_RADIUS = 1.5F;

    void ResetState() override;
    void OnSpawnOld() override;
    void HalfSecondUpdate() override;

private:
    void OnHiddenMineTrigger(const PhysicsComponent& visitor);
    void CheckForEnemiesAround();

    int halfTicksToExplode = 0;
    int halfTicksToArm = 0;
    bool countDownStarted = false;
};

}  // namespace zandrel
