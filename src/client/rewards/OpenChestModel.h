#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/ui/UIController.h"
#include "rules/players/InventoryItem.h"

namespace zandrel {

class ConfigurationManager;
class DataWrapper;

/// The player has not had it before. Points are for what they have, and a currency is never new.
bool IsNew(const InventoryItem& reward, const ConfigurationManager& configuration);

/// Chests to be opened one after the other, the rarest first.
struct OpenChestModel final : UIModel {
    struct OpenChestData {
        /// `UNINITIALIZED` for what comes without a chest.
        MetaID chestType = MetaID::UNINITIALIZED;
        /// Points that are already spent come with a new item. None while the backend has not said what is in it.
        std::optional<std::vector<InventoryItem>> rewardList = {};
        std::vector<std::string> tags = {};
    };

    explicit OpenChestModel(MetaID chestType) : openChestDatas{{chestType}} {}
    /// What a claim or a purchase has brought.
    explicit OpenChestModel(const DataWrapper& reply);

    /// In all chests of which it is known.
    int SumOf(MetaID currency) const;

    std::vector<OpenChestData> openChestDatas;
    /// The player has seen everything.
    std::function<void()> closeCallback;
    bool isRegistrationReward = false;
};

}  // namespace zandrel
