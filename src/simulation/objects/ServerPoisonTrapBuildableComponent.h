#pragma once

#include "simulation/objects/ServerHiddenTrapBuildableComponent.h"

namespace zandrel {

/// Poisons who steps on it.
class ServerPoisonTrapBuildableComponent : public ServerHiddenTrapBuildableComponent {
protected:
    void TrapActivated(ObjectNetworkHandler& victim) override;
};

}  // namespace zandrel
