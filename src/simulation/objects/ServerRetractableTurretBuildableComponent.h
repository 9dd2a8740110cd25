#pragma once

#include "simulation/objects/ServerTurretBuildableComponent.h"

namespace zandrel {

/// A turret that cannot be hit, and does not shoot, while no opponent is near.
class ServerRetractableTurretBuildableComponent : public ServerTurretBuildableComponent {
public:
    void ResetState() override;
    void HalfSecondUpdate() override;

private:
    void SetExposed(bool expose);
    bool IsEnemyInRange() const;
    void UpdateTargetability();

    bool exposed = false;
    int ticksUntilStateChange = 0;  // half seconds
};

}  // namespace zandrel
