/*
 * Adds kills, uses, drops, damage and healing to the running tallies of one match result. The
 * functions reach an ability's entry through one shared helper; creep kills, heals and ability
 * damage also raise a total for the whole match.
 */
#include "simulation/players/PlayerMatchResultExtensions.h"

namespace zandrel::PlayerMatchResultExtensions {

namespace {

AbilityUseDropData& GetAbilityData(PlayerMatchResult& result, AbilityType ability) {
    AbilityUseDropData& data = result.abilitiesUsed[ability];
    // Written on each access, so an entry that is touched for the first time names its ability
    // too.
    data.abilityType = ability;
    return data;
}

}  // namespace

void AddAbilityKill(PlayerMatchResult& result, AbilityType ability) {
    if (ability != AbilityType::UNINITIALIZED) ++GetAbilityData(result, ability).numKills;
}

void AddAbilityUse(PlayerMatchResult& result, AbilityType ability, float damage) {
    AbilityUseDropData& data = GetAbilityData(result, ability);
    ++data.numUses;
    // Raises the ability's own sum alone; the match total grows in AddAbilityDamage.
    data.damageDone += damage;
}

void AddAbilityDrop(PlayerMatchResult& result, AbilityType ability) {
    ++GetAbilityData(result, ability).numDrops;
}

void AddAbilityDamage(PlayerMatchResult& result, AbilityType ability, float damage) {
    GetAbilityData(result, ability).damageDone += damage;
    result.damageDone += damage;
}

void AddCreepKill(PlayerMatchResult& result, AbilityType ability) {
    ++result.numCreepKills;
    if (ability != AbilityType::UNINITIALIZED) ++GetAbilityData(result, ability).numCreepKills;
}

void AddHealAmount(PlayerMatchResult& result, float amount, AbilityType ability) {
    result.healAmount += amount;
    if (ability != AbilityType::UNINITIALIZED) GetAbilityData(result, ability).healAmount += amount;
}

}  // namespace zandrel::PlayerMatchResultExtensions
