#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/events/PlayerMatchResult.h"
#include "rules/players/InventoryItem.h"
#include "schema/Types.h"

namespace zandrel {

enum class SharedPlayerDataState : std::uint8_t {
    UNINITIALIZED,
    REQUEST_SENT_WAITING_RESPONSE,
    ERROR_RETRYING,
    ERROR_FAILED,
    COMPLETE,
};

/// A player's account as the match knows it. Administrator rights come from the host alone.
struct SharedPlayerData {
    void StoreAnonymousOrUnconfirmedPlayerDetails(const std::string& chosenName, ObjectType characterType);
    void StorePlayerDetails(const SharedPlayerData& other);
    void SetUserID(const std::string& id);
    /// -1 for an item that the player does not have.
    int GetUpgradePointsForMetaID(MetaID id) const;

    SharedPlayerDataState sharedPlayerDataState = SharedPlayerDataState::UNINITIALIZED;
    std::string userID;
    std::string userName;
    std::string chosenUserName;
    ObjectType selectedCharacterType = ObjectType::UNINITIALIZED;
    int selectedCharacterSkin = 0;
    int medalsForSelectedCharacter = 0;
    bool isAdmin = false;
    bool chatBan = false;
    MetaID selectedTombstone = MetaID::UNINITIALIZED;
    PlayerMatchResult playerMatchResult;
    std::vector<InventoryItem> metagameInventory;
};

}  // namespace zandrel
