#pragma once

#include "protocol/events/PlayerMatchResult.h"
#include "schema/Types.h"

namespace zandrel {

/// Counts what a player does into its match result. An ability of `UNINITIALIZED` counts for the match alone.
namespace PlayerMatchResultExtensions {

void AddAbilityKill(PlayerMatchResult& result, AbilityType ability);
void AddAbilityUse(PlayerMatchResult& result, AbilityType ability, float damage);
void AddAbilityDrop(PlayerMatchResult& result, AbilityType ability);
void AddAbilityDamage(PlayerMatchResult& result, AbilityType ability, float damage);
void AddCreepKill(PlayerMatchResult& result, AbilityType ability);
void AddHealAmount(PlayerMatchResult& result, float amount, AbilityType ability);

}  // namespace PlayerMatchResultExtensions

}  // namespace zandrel
