#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Throws out gold from time to time; in the endless mode it collects gold for its owner instead.
class ServerGoldMineBuildableComponent : public ServerBuildableComponent {
public:
    void ResetState() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int attackerID, float damage) override;

private:
    void DropGold();
    void EarnForOwner(int gold);

    int goldLootTickTimer = 0;  // half seconds until the next drop
};

}  // namespace zandrel
