/*
 * Turns a backend reply into the list of chests to open, and answers what is new in them and how
 * much of a currency they hold.
 */
#include "client/rewards/OpenChestModel.h"

#include <algorithm>
#include <functional>

#include "ConfigData.pb.h"

#include "accounts/DataWrapper.h"
#include "client/metagame/MetagameManager.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

bool IsNew(const InventoryItem& reward, const ConfigurationManager& configuration) {
    return reward.GetUnspentPoints() <= 0 && !configuration.GetConfigData(reward.metaID).has_currencydata();
}

OpenChestModel::OpenChestModel(const DataWrapper& reply) {
    for (const DataWrapper& chest : reply.GetChildDataList("chestsContents")) {
        openChestDatas.push_back({
            .chestType = static_cast<MetaID>(chest.GetNumber("chestType")),
            .rewardList = MetagameManager::GetInventoryListFromData(chest.GetChildDataList("chestContents")),
            .tags = chest.GetStringList("tags").value_or(std::vector<std::string>()),
        });
    }
    // The greatest chest type comes first; being stable, the sort keeps chests of one type in the
    // order of the reply.
    std::ranges::stable_sort(openChestDatas, std::greater(), &OpenChestData::chestType);
}

int OpenChestModel::SumOf(MetaID currency) const {
    int sum = 0;
    for (const OpenChestData& chest : openChestDatas) {
        // A chest whose contents are still unknown adds nothing to the sum.
        for (const InventoryItem& reward : chest.rewardList.value_or(std::vector<InventoryItem>()))
            sum += reward.metaID == currency ? reward.GetUnspentPoints() : 0;
    }
    return sum;
}

}  // namespace zandrel
