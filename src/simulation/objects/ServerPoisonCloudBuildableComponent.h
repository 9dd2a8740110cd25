#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Poisons opponents inside it, once a second, until it has blown away.
class ServerPoisonCloudBuildableComponent : public ServerBuildableComponent {
public:
    void ResetState() override;
    void HalfSecondUpdate() override;

private:
    bool FireEffectIfPossible();

    bool attackedLastUpdate = false;
    float lifetime = 0;  // seconds lived
    float lifetimeMax = 0;
};

}  // namespace zandrel
