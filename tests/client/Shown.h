/*
 * Takes a snapshot of what an account owns and has reached, read from the hub's metagame manager.
 * The constructor copies the values, so a snapshot does not follow later changes and two of them
 * can be compared to see whether anything differs.
 */
#pragma once

#include <map>
#include <ostream>
#include <string>

#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "schema/Messages.h"

namespace zandrel {

/// What the screens show of an account.
struct Shown {
    explicit Shown(const GameManager& hub) {
        MetagameManager& metagame = *hub.metagameManager;
        coins = metagame.GetCurrencyBalance(MetaID::COINS);
        gems = metagame.GetCurrencyBalance(MetaID::GEMS);
        chestKeys = metagame.GetCurrencyBalance(MetaID::REGULAR_KEYS);
        medals = metagame.GetTotalMedals();
        level = metagame.GetMetaLevel();
        experience = metagame.GetMetaXP();
        // Without an active season the 0 stays, so it compares equal to a season with no progress.
        if (const auto* season = metagame.GetActiveBattlePassEvent()) {
            keysOfSeason = metagame.GetCurrentProgressionValue(*season);
        }
        for (const InventoryItem& item : metagame.GetMetagameInventory())
            points[item.metaID] = metagame.GetTotalUpgradePointsForMetaID(item.metaID);
        // Quests of all groups share one map, so a name found in two groups keeps the progress
        // read last.
        for (const auto& [group, quests] : metagame.UserQuestGroupDatas()) {
            for (const auto& [quest, state] : quests.Quests)
                this->quests[quest] = state.progressValue;
        }
    }
    // A new field is compared without further work, but has to be added to the output below by
    // hand.
    bool operator==(const Shown&) const = default;

    int coins = 0;
    int gems = 0;
    int chestKeys = 0;
    int medals = 0;
    int level = 0;
    int experience = 0;
    int keysOfSeason = 0;
    std::map<MetaID, int> points;  // of all that the player has
    std::map<std::string, int> quests;
};

// GoogleTest prints a failed comparison with this.
inline std::ostream& operator<<(std::ostream& out, const Shown& shown) {
    out << shown.coins << " coins, " << shown.gems << " gems, " << shown.chestKeys << " keys, " << shown.medals
        << " medals, level " << shown.level << " (" << shown.experience << "), " << shown.keysOfSeason
        << " keys of the season";
    for (const auto& [item, points] : shown.points)
        out << ", " << static_cast<int>(item) << ": " << points;
    for (const auto& [quest, progress] : shown.quests)
        out << ", " << quest << " " << progress;
    return out;
}

}  // namespace zandrel
