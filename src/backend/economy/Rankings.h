#pragma once

#include "backend/Request.h"

namespace zandrel {

class Office;

/// What clients are told of the rankings: until when they last, and what the places are worth.
Json DescribeRanking(Office& office);

/// When a season is over, the best get their prizes, and all begin the next one closer together. Called now and then;
/// it does nothing until then.
void EndRankings(Office& office);

}  // namespace zandrel
