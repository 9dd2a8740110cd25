#pragma once

#include <algorithm>

namespace zandrel {

/// How many creeps come, and how strong, for a number of players.
struct SharedDefenseModeManager {
    static float CalcCreepAmountMultiplier(int numPlayers) { return 1 + 0.1F * FurtherPlayers(numPlayers); }
    static float CalcCreepLevelMultiplier(int numPlayers) { return 1 + 0.75F * FurtherPlayers(numPlayers); }

private:
    static float FurtherPlayers(int numPlayers) { return static_cast<float>(std::max(numPlayers - 1, 0)); }
};

}  // namespace zandrel
