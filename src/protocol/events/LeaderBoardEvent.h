#pragma once

#include <cstdint>
#include <vector>

#include "protocol/events/LeaderBoardScore.h"

namespace zandrel {

/// The leaderboard, whole or in part.
struct LeaderBoardEvent {
    std::uint16_t numPlayers = 0;  // where the order of deaths ranks the players, the teams still alive
    std::vector<LeaderBoardScore> scores;

    static void Describe(auto& fields, auto& event) {
        fields("numPlayers", event.numPlayers);
        fields("scores", event.scores);
    }
};

}  // namespace zandrel
