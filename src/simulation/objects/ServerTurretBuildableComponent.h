#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Shoots at the nearest opponent, at most once a second.
class ServerTurretBuildableComponent : public ServerBuildableComponent {
public:
    void ResetState() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }

protected:
    bool canAttack = true;

private:
    bool attackedLastUpdate = false;
};

}  // namespace zandrel
