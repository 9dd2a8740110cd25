#pragma once

#include "core/Routine.h"
#include "core/Signal.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Makes the safe zone shrink, stage after stage, while it exists.
class PoisonCloudManagerComponent : public IOComponent {
public:
    void OnAddedToScene() override;
    void OnRemovedFromScene() override;

private:
    void AnnounceZone();
    Routine RunStages();

    Subscription boundsChanged;
};

}  // namespace zandrel
