#pragma once

#include <cstdint>

namespace zandrel {

/// One team's row of the team leaderboard.
struct TeamScore {
    std::uint16_t teamID = 0;
    int score = 0;
    std::uint32_t scoreIndex = 0;

    static void Describe(auto& fields, auto& record) {
        fields("teamID", record.teamID);
        fields.Ushort("score", record.score);
        fields.Local("scoreIndex", record.scoreIndex);
    }
};

}  // namespace zandrel
