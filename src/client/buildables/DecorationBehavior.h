#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// What makes the arena a place. Some of it breaks.
class DecorationBehavior : public BuildableBehavior {
protected:
    void OnSpawned() override;
};

}  // namespace zandrel
