/*
 * Turns one entry of the account's inbox document into a plain record and tells its kind from
 * rewardID alone. Absent texts become empty and absent numbers 0, so a caller can't tell a missing
 * field from an empty one there. Read also gathers the amounts by name for display, and that table
 * does keep the difference.
 */
#include "client/metagame/RewardInboxItem.h"

#include "accounts/DataWrapper.h"

namespace zandrel {

namespace {

constexpr int REGULAR_KEYS_FOR_A_VICTORY_KEY = 10;

// Adds to an amount that is there already, since two kinds of keys can land under one name. In a
// season 5 regular and 2 victory keys give 5 + 2 * 10 = 25 regular ones.
void AddReward(OrderedMap<std::string, int>& rewards, const std::string& name, int amount) {
    const int* present = rewards.Find(name);
    rewards.Set(name, (present ? *present : 0) + amount);
}

}  // namespace

bool RewardInboxItem::IsForRank() const {
    return rewardID == "reward_character_level" || rewardID == "reward_character_rank";
}

bool RewardInboxItem::IsForLevelOrRank() const {
    return IsForRank() || rewardID == "reward_level";
}

RewardInboxItem RewardInboxItem::Read(const DataWrapper& element, bool keysAreForSeason) {
    const auto text = [&](const char* name) { return element.GetStringOrDefault(name, "").value_or(""); };
    const auto number = [&](const char* name) { return static_cast<int>(element.GetNumberOrDefault(name, 0)); };
    RewardInboxItem item{.id = text("id"),
                         .rewardID = text("rewardID"),
                         .date = element.GetNumberOrDefault("date", 0),
                         .message = text("message"),
                         .messageLocID = text("messageLocID"),
                         .rank = number("rank"),
                         .medalThreshold = number("medalThreshold"),
                         .level = number("level"),
                         .characterID = number("characterID"),
                         .coins = number("coins"),
                         .gems = number("gems"),
                         .regularKeys = number("regularKeys"),
                         .victoryKeys = number("victoryKeys"),
                         .rewards = {}};
    // Presence decides, not the amount: a field that says 0 is still listed.
    if (element.ContainsKey("coins")) AddReward(item.rewards, "coins", item.coins);
    if (element.ContainsKey("gems")) AddReward(item.rewards, "gems", item.gems);
    if (element.ContainsKey("regularKeys")) AddReward(item.rewards, "regularKeys", item.regularKeys);
    if (element.ContainsKey("victoryKeys")) {
        // Only the table for display is converted; the victoryKeys field keeps the number from the
        // document.
        if (keysAreForSeason) {
            AddReward(item.rewards, "regularKeys", item.victoryKeys * REGULAR_KEYS_FOR_A_VICTORY_KEY);
        } else {
            AddReward(item.rewards, "victoryKeys", item.victoryKeys);
        }
    }
    return item;
}

}  // namespace zandrel
