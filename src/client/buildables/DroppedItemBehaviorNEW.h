#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// An ability that lies on the ground, in a frame that tells how rare it is.
class DroppedItemBehaviorNEW final : public BuildableBehavior {
public:
    void OnInteractionComplete(int byServerID, bool byLocalPlayer) override;

    void OnCreated() override;

    MetaID subItem = MetaID::UNINITIALIZED;

protected:
    void OnSpawned() override;
    void OnDespawned() override;

private:
    void SetupDroppedItem(const std::vector<MetaID>& items);

    SpriteRenderer* subObjectSpriteRenderer = nullptr;
};

}  // namespace zandrel
