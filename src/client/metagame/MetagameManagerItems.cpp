/*
 * Holds the items a player owns with their upgrade points, looks up ranking prizes and keeps the
 * skins of characters. The inventory is optional: it stays unset until SetMetagameInventory runs,
 * and UpdateInventoryItem refuses to work before that. Levels are not stored but computed from the
 * spent points through GameData. Skins are kept apart from the inventory in two maps, one for the
 * unlocked and one for the selected.
 */
#include <algorithm>

#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/startup/ClientConfigManager.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr std::size_t FEWEST_ITEMS = 3;  // nobody has less

}  // namespace

// An unset inventory reads as an empty list, so callers cannot tell the two apart here. The empty
// list is static because a reference to it is returned.
const std::vector<InventoryItem>& MetagameManager::GetMetagameInventory() const {
    static const std::vector<InventoryItem> NOTHING;
    return metagameInventory ? *metagameInventory : NOTHING;
}

void MetagameManager::SortInventoryByName() {
    if (!metagameInventory) return;
    // Moves the items within the list, so a pointer from GetInventoryItem may lead to another item
    // afterwards.
    std::ranges::sort(*metagameInventory, {}, [](const InventoryItem& item) { return NameOf(item.metaID); });
}

// The pointer leads into the list and must not be kept across SetMetagameInventory,
// UpdateInventoryItem or a sort. Null means not owned or not loaded yet.
const InventoryItem* MetagameManager::GetInventoryItem(MetaID item) const {
    const auto& items = GetMetagameInventory();
    const auto found = std::ranges::find(items, item, &InventoryItem::metaID);
    return found == items.end() ? nullptr : &*found;
}

std::vector<InventoryItem> MetagameManager::GetInventoryListFromData(const std::vector<DataWrapper>& elements) {
    std::vector<InventoryItem> items;
    for (const DataWrapper& element : elements) {
        items.push_back({.metaID = static_cast<MetaID>(element.GetNumber("metaID")),
                         .unspent = element.GetFloat("unspent"),
                         .spent = element.GetFloat("spent")});
    }
    return items;
}

void MetagameManager::ParseMetaGameInventory(const DataWrapper& reply) {
    // Replies without upgrade points leave the inventory as it is.
    if (!reply.ContainsKey("upgradePoints")) return;
    auto items = GetInventoryListFromData(reply.GetChildDataList("upgradePoints"));
    if (items.size() < FEWEST_ITEMS) {
        Log().Error("ParseMetaGameInventory got an empty list of upgradePoints! (got {0}, expected 3+)", items.size());
        // A list that is too short is not used in part. The empty list is still set below, so the
        // inventory then counts as present and listeners are told.
        items.clear();
    }
    SetMetagameInventory(std::move(items));
}

void MetagameManager::SetMetagameInventory(std::vector<InventoryItem> items) {
    // Stored before the event, so that listeners find the new items.
    metagameInventory = std::move(items);
    InventoryChangedEvent.Raise();
    if (!metagameInventory->empty() && gameManager.desiredAbilityType == AbilityType::UNINITIALIZED) {
        Log().Warn("MetagameManager SetMetagameInventory found desiredAbilityType {0}!",
                   NameOf(gameManager.desiredAbilityType));
    }
}

void MetagameManager::UpdateInventoryItem(const InventoryItem& item) {
    if (!metagameInventory) {
        Log().Error("MetagameManager UpdateInventoryItem called before metagameInventory set, metaID {0}",
                    NameOf(item.metaID));
        return;
    }
    // Erasing moves later items forward, so a reference into the list could show another item by
    // the time it is added again.
    const InventoryItem updated = item;  // it may be one of the list
    // Nothing erased means the player did not have the item before.
    const bool isNew =
        std::erase_if(*metagameInventory, [&](const auto& other) { return other.metaID == updated.metaID; }) == 0;
    // The item goes to the end even if it stood elsewhere, so an order made by SortInventoryByName
    // does not last.
    metagameInventory->push_back(updated);
    // A new item raises both events, the unlock first.
    if (isNew) MetaItemUnlocked.Raise(updated.metaID);
    InventoryItemUpdated.Raise(updated);
}

MetagameManager::UpgradePoints MetagameManager::GetMetaUpgradePointInformationForMetaID(MetaID item) const {
    const GameData& numbers = *Shared().gameData;
    UpgradePoints points;
    if (const InventoryItem* owned = GetInventoryItem(item)) {
        // The level follows from spent points alone; unspent ones do not count until they are
        // used.
        points.currentLevel = numbers.GetLevelFromSpentUpgradePoints(owned->GetSpentPoints());
        points.unspentPoints = owned->GetUnspentPoints();
    }
    // At the highest level there is no next one to ask for, and pointsForNextLevel keeps its
    // initial value.
    if (points.currentLevel < numbers.maxUpgradeLevel) {
        points.pointsForNextLevel = numbers.GetNumberRequiredUpgradePointsForLevel(points.currentLevel + 1);
    }
    return points;
}

int MetagameManager::GetMetaLevelForAbilityType(AbilityType ability) const {
    return GetMetaLevelForMetaID(Shared().configurationManager->GetMetaID(ability));
}

int MetagameManager::GetMetaLevelForObjectType(ObjectType type) const {
    return GetMetaLevelForMetaID(Shared().configurationManager->GetMetaID(type));
}

int MetagameManager::GetTotalUpgradePointsForMetaID(MetaID item) const {
    const InventoryItem* owned = GetInventoryItem(item);
    return owned ? owned->GetSpentPoints() + owned->GetUnspentPoints() : 0;
}

// Counts unspent points as well, and compares with the sum needed for the levels up to the
// highest, not with the price of a single step as above.
bool MetagameManager::IsMetaIDAtOrUpgradeableToMaxLevel(MetaID item) const {
    const GameData& numbers = *Shared().gameData;
    return GetTotalUpgradePointsForMetaID(item) >=
           numbers.GetTotalNumberRequiredUpgradePointsForLevel(numbers.maxUpgradeLevel);
}

// Prizes exist just for the ranking without a character, and there only in the current period.
bool MetagameManager::HasPrizes(ObjectType character, const std::string& period) const {
    return character == ObjectType::UNINITIALIZED &&
           period == gameManager.configManager->gameConfig.currentRankingPeriod;
}

const DrovanGameConfig::Reward* MetagameManager::CalcRewardForRank(ObjectType character, const std::string& period,
                                                                   int rank) const {
    const auto& prizes = gameManager.configManager->gameConfig.prizeTable;
    // The keys serve as the last rank of each tier, and the first key not below the rank is taken.
    // With keys 1, 3 and 10, rank 2 gets the prize of 3 and rank 11 gets none.
    const auto prize = prizes.lower_bound(rank);
    return HasPrizes(character, period) && prize != prizes.end() ? &prize->second : nullptr;
}

bool MetagameManager::IsRankTopInRewardTier(ObjectType character, const std::string& period, int rank) const {
    const auto& prizes = gameManager.configManager->gameConfig.prizeTable;
    // A tier starts right after the key of the one before: with keys 1, 3 and 10, ranks 1, 2 and 4
    // are at the top of theirs, while rank 3 is not.
    return HasPrizes(character, period) && !prizes.empty() && (rank == 1 || prizes.contains(rank - 1));
}

bool MetagameManager::IsSkinUnlockedForCharacter(MetaID character, int skinID) const {
    // Skin 0 needs no unlocking; it is also what GetSkinSelectedForCharacter gives when nothing
    // was selected.
    if (skinID == 0) return true;
    const auto skins = characterMetaIDToSkinsUnlocked.find(character);
    return skins != characterMetaIDToSkinsUnlocked.end() && skins->second.contains(skinID);
}

// A character without skins so far gets an entry here, and unlocking the same skin again changes
// nothing.
void MetagameManager::UnlockSkin(MetaID character, int skinID) {
    characterMetaIDToSkinsUnlocked[character].insert(skinID);
}

int MetagameManager::GetSkinSelectedForCharacter(ObjectType character) const {
    const auto skin = characterMetaIDToSkinSelected.find(Shared().configurationManager->GetMetaID(character));
    return skin == characterMetaIDToSkinSelected.end() ? 0 : skin->second;
}

void MetagameManager::SetSkinSelectedForCharacter(MetaID character, int skinID, bool saveRemotely) {
    // The local choice comes first and stays even when the remote save below is refused.
    characterMetaIDToSkinSelected[character] = skinID;
    // So that the player's guardian is dressed before the account has come.
    const bool isChosen = Shared().configurationManager->GetObjectType(character) == gameManager.desiredPlayerType;
    // There is one preference for the skin, not one per character, so a choice for another
    // character must not overwrite it.
    if (isChosen) gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SELECTED_SKIN, skinID);
    if (!saveRemotely) return;
    if (gameManager.backendService->IsAuthenticatedForMeta()) {
        gameManager.backendService->RequestSetProfileSettings(static_cast<int>(character), skinID);
    } else {
        Log().Warn("MetagameManager.SetSkinSelectedForCharacter attempted to saveRemotely when not authenticated yet");
    }
}

}  // namespace zandrel
