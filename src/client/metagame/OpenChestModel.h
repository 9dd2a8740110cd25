#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/ui/UIController.h"
#include "rules/players/InventoryItem.h"

namespace zandrel {

/// Chests to be opened one after the other.
struct OpenChestModel final : UIModel {
    struct OpenChestData {
        MetaID chestType;
        /// None while the backend has not said what is in it.
        std::optional<std::vector<InventoryItem>> rewardList = {};
        std::vector<std::string> tags = {};
    };

    explicit OpenChestModel(MetaID chestType) : openChestDatas{{chestType}} {}

    std::vector<OpenChestData> openChestDatas;
};

}  // namespace zandrel
