#pragma once

#include "core/Signal.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Lets players into the arena while it exists.
class SpawnPlayersComponent : public IOComponent {
public:
    void OnAddedToScene() override;
    void OnRemovedFromScene() override;

private:
    Subscription secondPassed;
};

}  // namespace zandrel
