#pragma once

#include "simulation/objects/ServerHiddenTrapBuildableComponent.h"

namespace zandrel {

/// Throws who steps on it in the direction in which it was placed.
class ServerPushTrapBuildableComponent : public ServerHiddenTrapBuildableComponent {
protected:
    void TrapActivated(ObjectNetworkHandler& victim) override;
};

}  // namespace zandrel
