#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// A tree or a rock, to be harvested.
class ResourceBehavior final : public BuildableBehavior {
public:
    void OnInteractionComplete(int byServerID, bool byLocalPlayer) override;
};

}  // namespace zandrel
