#pragma once

#include <cstdint>
#include <string>

#include "core/OrderedMap.h"

namespace zandrel {

class DataWrapper;

/// Something that the player was given and has not taken yet.
struct RewardInboxItem {
    std::string id;
    std::string rewardID;   // its kind, such as "reward_level"
    std::int64_t date = 0;  // in 100 ns since year 1
    std::string message;
    std::string messageLocID;
    int rank = 0;
    int medalThreshold = 0;
    int level = 0;
    int characterID = 0;  // an `ObjectType`
    int coins = 0;
    int gems = 0;
    int regularKeys = 0;
    int victoryKeys = 0;
    OrderedMap<std::string, int> rewards;  // for display, by name
    bool claiming = false;                 // it is being shown, or was
    bool isTaken = false;                  // it was not in the inbox any more when that was read last

    bool Waits() const { return !claiming && !isTaken; }
    bool IsForLevelOrRank() const;
    bool IsForRank() const;

    /// With a season every victory key is shown as ten regular ones.
    static RewardInboxItem Read(const DataWrapper& element, bool keysAreForSeason);
};

}  // namespace zandrel
