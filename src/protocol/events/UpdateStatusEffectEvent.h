/*
 * Bundles one status effect with its start time, the team, owner and level that go with it, and
 * the ids of the objects it affects. Because the ids form a list, one event can cover several
 * objects with the same effect.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "protocol/events/StatusEffectInformation.h"

namespace zandrel {

/// A status effect applies to objects.
struct UpdateStatusEffectEvent {
    StatusEffectInformation statusEffect;
    float startSimulationTime = 0;
    std::uint16_t teamID = 0;
    std::uint16_t ownerID = 0;
    std::uint8_t metaLevel = 0;
    std::vector<std::uint16_t> objectsAffected;

    static void Describe(auto& fields, auto& event) {
        fields("statusEffect", event.statusEffect);
        fields("startSimulationTime", event.startSimulationTime);
        fields("teamID", event.teamID);
        fields("ownerID", event.ownerID);
        fields("metaLevel", event.metaLevel);
        fields("objectsAffected", event.objectsAffected);
    }
};

}  // namespace zandrel
