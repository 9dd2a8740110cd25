#pragma once

#include "core/Signal.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Ends the match when at most one team lives.
class RoyaleEndCondition : public IOComponent {
public:
    void OnAddedToScene() override;
    void OnRemovedFromScene() override;

private:
    Subscription secondPassed;
    Subscription playerDied;
};

}  // namespace zandrel
