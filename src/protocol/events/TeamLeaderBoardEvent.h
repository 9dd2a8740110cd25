#pragma once

#include <vector>

#include "protocol/events/TeamScore.h"

namespace zandrel {

/// The scores of all teams.
struct TeamLeaderBoardEvent {
    std::vector<TeamScore> teamScores;

    static void Describe(auto& fields, auto& event) { fields("teamScores", event.teamScores); }
};

}  // namespace zandrel
