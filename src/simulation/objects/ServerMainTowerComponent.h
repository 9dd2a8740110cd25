#pragma once

#include "simulation/objects/ServerTurretBuildableComponent.h"

namespace zandrel {

/// The tower that a team must not lose.
class ServerMainTowerComponent : public ServerTurretBuildableComponent {
public:
    void ResetState() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int attackerID, float damage) override;

private:
    int halfTicksToExplode = 0;
    bool countDownStarted = false;
};

}  // namespace zandrel
