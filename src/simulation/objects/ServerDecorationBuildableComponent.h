#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// What makes a place look lived in; it goes when its health is gone.
class ServerDecorationBuildableComponent : public ServerBuildableComponent {
public:
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }
};

}  // namespace zandrel
