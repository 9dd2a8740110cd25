#pragma once

#include <string>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

class GameManager;

/// What an item does, as a line for the player: "Health", "1,160", "+40".
struct ItemStat {
    const char* icon;
    std::string name;
    std::string amount;
    std::string gain;  // by the next level; empty for none
};

/// Of a guardian or an ability at a level, the creature that it summons included.
std::vector<ItemStat> StatsOfItem(GameManager& hub, MetaID item, int level);

}  // namespace zandrel
