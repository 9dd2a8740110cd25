#pragma once

#include "backend/Request.h"

namespace zandrel {

class Office;

/// What clients are told of the rankings: until when they last, and what the places are worth.
Json DescribeRanking(Office& office);

/// The best with one guardian, or with all together for 0, and where this player stands among them.
Json DescribeStandings(Office& office, std::int64_t guardian, const std::string& uid);

/// When a season is over, the best get their prizes, and all begin the next one closer together: a few in each call, so
/// that nobody waits long. False when nobody was left.
bool EndRankings(Office& office);

}  // namespace zandrel
