#pragma once

#include "simulation/objects/ServerHiddenTrapBuildableComponent.h"

namespace zandrel {

/// Hurts everybody around it.
class ServerSpikeTrapBuildableComponent : public ServerHiddenTrapBuildableComponent {
protected:
    void TrapActivated(ObjectNetworkHandler& victim) override;
};

}  // namespace zandrel
