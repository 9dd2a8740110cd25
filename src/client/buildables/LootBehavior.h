#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// Gold, wood, stone or power orbs that lie on the ground.
class LootBehavior final : public BuildableBehavior {
public:
    void OnInteractionComplete(int byServerID, bool byLocalPlayer) override;

protected:
    void OnSpawned() override;
};

}  // namespace zandrel
