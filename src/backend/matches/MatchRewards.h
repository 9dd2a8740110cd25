#pragma once

#include <cstdint>
#include <span>

#include "backend/economy/Treasury.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

/// Adds the keys that have come due since the last time. Clients count them the same way meanwhile.
void GrantTimedKeys(Account& account, const GameRules& rules, std::int64_t now);

/// With what the levels on the way are worth.
void AddExperience(const Treasury::Surroundings& player, int experience);

/// Reports of the same player from before it went away and came back.
using Stretches = std::span<const PlayerMatchResult>;

enum class Worth {
    AS_PLAYED,
    NOTHING,
};

/// Gives the player what the match was worth, and the result the numbers that the client shows. Earlier stretches of a
/// defense add up; elsewhere the last one counts alone.
PlayerMatchResult PayForMatch(const Treasury::Surroundings& player, PlayerMatchResult result, Stretches earlier = {},
                              Worth worth = Worth::AS_PLAYED);

}  // namespace zandrel
