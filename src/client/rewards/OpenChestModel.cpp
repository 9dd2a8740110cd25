#include "client/rewards/OpenChestModel.h"

#include <algorithm>
#include <functional>

#include "accounts/DataWrapper.h"
#include "client/metagame/MetagameManager.h"

namespace zandrel {

OpenChestModel::OpenChestModel(const DataWrapper& reply) {
    for (const DataWrapper& chest : reply.GetChildDataList("chestsContents")) {
        openChestDatas.push_back({
            .chestType = static_cast<MetaID>(chest.GetNumber("chestType")),
            .rewardList = MetagameManager::GetInventoryListFromData(chest.GetChildDataList("chestContents")),
            .tags = chest.GetStringList("tags").value_or(std::vector<std::string>()),
        });
    }
    std::ranges::stable_sort(openChestDatas, std::greater(), &OpenChestData::chestType);
}

}  // namespace zandrel
