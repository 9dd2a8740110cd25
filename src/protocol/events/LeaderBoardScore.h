#pragma once

#include <cstdint>

namespace zandrel {

/// One player's row of the leaderboard.
struct LeaderBoardScore {
    std::uint16_t playerID = 0;
    int score = 0;  // where the order of deaths ranks the players, the place: 1 for the winner
    int kills = 0;
    int itemsBuilt = 0;
    std::uint32_t scoreIndex = 0;  // orders equal scores, the earlier change first

    static void Describe(auto& fields, auto& record) {
        fields("playerID", record.playerID);
        fields.Ushort("score", record.score);
        fields.Ushort("kills", record.kills);
        fields.Ushort("itemsBuilt", record.itemsBuilt);
        fields.Local("scoreIndex", record.scoreIndex);
    }
};

}  // namespace zandrel
