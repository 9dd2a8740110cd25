#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

struct InventoryItem;

/// One of the things that chests have brought.
class ChestSummaryCard final : public ClientManagerBehaviour {
public:
    /// Its place is kept until then.
    void Appear(float delay);
};

ChestSummaryCard& AddChestSummaryCard(SceneObject& cards, const InventoryItem& item);

}  // namespace zandrel
