#pragma once

#include "simulation/objects/ServerHiddenTrapBuildableComponent.h"

namespace zandrel {

/// Slows who steps on it.
class ServerSlowTrapBuildableComponent : public ServerHiddenTrapBuildableComponent {
protected:
    void TrapActivated(ObjectNetworkHandler& victim) override;
};

}  // namespace zandrel
