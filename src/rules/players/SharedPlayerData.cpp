#include "rules/players/SharedPlayerData.h"

#include <algorithm>
#include <fmt/format.h>

#include "protocol/UpdateEvent.h"
#include "schema/Names.h"

namespace zandrel {

void SharedPlayerData::StoreAnonymousOrUnconfirmedPlayerDetails(const std::string& chosenName,
                                                                ObjectType characterType) {
    userName = chosenUserName = chosenName;
    selectedCharacterType = characterType;
}

void SharedPlayerData::StorePlayerDetails(const SharedPlayerData& other) {
    sharedPlayerDataState = SharedPlayerDataState::COMPLETE;
    userName = other.userName;
    selectedCharacterType = other.selectedCharacterType;
    selectedCharacterSkin = other.selectedCharacterSkin;
    medalsForSelectedCharacter = other.medalsForSelectedCharacter;
    metagameInventory = other.metagameInventory;
    selectedTombstone = other.selectedTombstone;
    chatBan = other.chatBan;
}

void SharedPlayerData::SetUserID(const std::string& id) {
    userID = playerMatchResult.userID = id;
}

int SharedPlayerData::GetUpgradePointsForMetaID(MetaID id) const {
    const auto item = std::find_if(metagameInventory.begin(), metagameInventory.end(),
                                   [&](const InventoryItem& owned) { return owned.metaID == id; });
    return item == metagameInventory.end() ? -1 : item->GetSpentPoints();
}

std::string SharedPlayerData::ToString() const {
    std::string text = fmt::format(
        "SharedPlayerDataToString: gamesparksID: {0} userName: {1} chosenUserName: {2} selectedCharacterType: {3} "
        "selectedCharacterSkin: {4} medalsForSelectedCharacter: {5} playerMatchResult: {6} metagameInventory: ",
        userID, userName, chosenUserName, NameOf(selectedCharacterType), selectedCharacterSkin,
        medalsForSelectedCharacter, UpdateEvent(playerMatchResult).ToString());
    for (const InventoryItem& item : metagameInventory) {
        text += fmt::format(
            " metaID: {0} spentPoints: {1} unspentPoints: {2} int(spentPoints): {3}"
            " int(unspentPoints): {4}",
            NameOf(item.metaID), item.spent, item.unspent, item.GetSpentPoints(), item.GetUnspentPoints());
    }
    return text;
}

}  // namespace zandrel
