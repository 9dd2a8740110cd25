#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Explodes a moment after it has been broken.
class ServerExplodingBarrelBuildableComponent : public ServerBuildableComponent {
public:
    void ResetState() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int attackerID, float damage) override;

private:
    int halfTicksToExplode = 0;
    bool countDownStarted = false;
};

}  // namespace zandrel
