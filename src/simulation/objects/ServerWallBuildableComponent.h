#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Goes when its health is gone.
class ServerWallBuildableComponent : public ServerBuildableComponent {
public:
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }
};

}  // namespace zandrel
