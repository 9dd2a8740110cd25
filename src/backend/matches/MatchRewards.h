#pragma once

#include <cstdint>

#include "backend/economy/Treasury.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

/// Adds the keys that have come due since the last time. Clients count them the same way meanwhile.
void GrantTimedKeys(Account& account, const GameRules& rules, std::int64_t now);

/// With what the levels on the way are worth.
void AddExperience(const Treasury::Surroundings& player, int experience);

/// Gives the player what the match was worth, and the result the numbers that the client shows.
PlayerMatchResult PayForMatch(const Treasury::Surroundings& player, PlayerMatchResult result);

}  // namespace zandrel
