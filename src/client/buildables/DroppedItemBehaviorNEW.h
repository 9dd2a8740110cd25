#pragma once

#include <array>
#include <vector>

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

/// An ability that lies on the ground, in a frame that tells how rare it is, with its level.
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
    void ShowLevel(int level);
    SpriteRenderer& AddPicture(const char* name, Vector2 position, float scale);

    SpriteRenderer* subObjectSpriteRenderer = nullptr;
    std::array<SpriteRenderer*, 2> digits{};  // from the right
};

}  // namespace zandrel
