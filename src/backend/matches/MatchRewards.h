#pragma once

#include <cstdint>

#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

class Changes;
class GameRules;
struct Account;

/// Adds the keys that have come due since the last time. Clients count them the same way meanwhile.
void GrantTimedKeys(Account& account, const GameRules& rules, std::int64_t now);

/// Gives the player what the match was worth, and the result the numbers that the client shows.
PlayerMatchResult PayForMatch(Account& account, PlayerMatchResult result, const GameRules& rules, std::int64_t now,
                              Changes& changes);

}  // namespace zandrel
