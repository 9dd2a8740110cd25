/*
 * Carries a death: the ids of the dead player and of the killer, and the weapon both as an object
 * type and as an ability type. Either type stays UNINITIALIZED until it is set.
 */
#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// A player died.
struct PlayerKilledEvent {
    std::uint16_t serverObjectID = 0;
    std::uint16_t killerObjectID = 0;
    ObjectType weaponObjectType = ObjectType::UNINITIALIZED;
    AbilityType weaponAbilityType = AbilityType::UNINITIALIZED;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("killerObjectID", event.killerObjectID);
        fields("weaponObjectType", event.weaponObjectType);
        fields("weaponAbilityType", event.weaponAbilityType);
    }
};

}  // namespace zandrel
