/*
 * Fills a player's account record and looks up its inventory. A chosen name can be stored first,
 * and the full details replace it later and mark the record as complete.
 */
#include "rules/players/SharedPlayerData.h"

#include <algorithm>

namespace zandrel {

void SharedPlayerData::StoreAnonymousOrUnconfirmedPlayerDetails(const std::string& chosenName,
                                                                ObjectType characterType) {
    userName = chosenUserName = chosenName;
    selectedCharacterType = characterType;
}

// The user id, the chosen name, the administrator flag and the match result keep their values. The
// state becomes COMPLETE whatever the state of the other record.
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
    // Both copies of the id are set together so that the match result names the same player.
    userID = playerMatchResult.userID = id;
}

int SharedPlayerData::GetUpgradePointsForMetaID(MetaID id) const {
    const auto item = std::find_if(metagameInventory.begin(), metagameInventory.end(),
                                   [&](const InventoryItem& owned) { return owned.metaID == id; });
    return item == metagameInventory.end() ? -1 : item->GetSpentPoints();
}

}  // namespace zandrel
