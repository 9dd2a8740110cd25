/*
 * Holds one subscription, which lasts from entering the scene until its first signal or the
 * removal.
 */
#pragma once

#include "core/Signal.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Closes the match.
class ShutdownComponent : public IOComponent {
public:
    void OnAddedToScene() override;
    void OnRemovedFromScene() override;

private:
    Subscription secondPassed;
};

}  // namespace zandrel
