/*
 * Holds the totals of one ability, of which packets carry only a part; logs and JSON output show
 * them all.
 */
#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// What one ability did in a player's match.
struct AbilityUseDropData {
    AbilityType abilityType = AbilityType::UNINITIALIZED;
    std::int32_t numUses = 0;
    std::int32_t numDrops = 0;
    float damageDone = 0;
    float healAmount = 0;
    int numKills = 0;
    int numCreepKills = 0;

    static void Describe(auto& fields, auto& record) {
        fields("abilityType", record.abilityType);
        fields("numUses", record.numUses);
        fields("numDrops", record.numDrops);
        fields("damageDone", record.damageDone);
        fields("healAmount", record.healAmount);
        // Packets have no room for the kill counts, so they stay unchanged when read from one.
        // JsonFieldReader takes them only with Members::ALL.
        fields.Local("numKills", record.numKills);
        fields.Local("numCreepKills", record.numCreepKills);
    }
};

}  // namespace zandrel
