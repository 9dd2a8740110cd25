/*
 * Describes one use of an ability: who uses it, which action is meant, from where to where, at
 * what level and on which objects. Describe passes the members in order and leaves out the last
 * one for older versions.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "protocol/events/AbilityAction.h"
#include "schema/Types.h"

namespace zandrel {

/// An object uses an ability.
struct UseAbilityEvent {
    std::uint16_t serverObjectID = 0;
    AbilityType abilityType = AbilityType::UNINITIALIZED;
    AbilityAction action = AbilityAction::USE;
    float xStartPosition = 0;
    float yStartPosition = 0;
    float xDestination = 0;
    float yDestination = 0;
    std::uint8_t metaLevel = 0;
    std::vector<std::uint16_t> objectsAffected;  // the targets of a chain, in order
    std::uint16_t variant = 0;                   // for a mark its MetaID

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("abilityType", event.abilityType);
        fields("action", event.action);
        fields("xStartPosition", event.xStartPosition);
        fields("yStartPosition", event.yStartPosition);
        fields("xDestination", event.xDestination);
        fields("yDestination", event.yDestination);
        fields("metaLevel", event.metaLevel);
        fields("objectsAffected", event.objectsAffected);
        // At version 119 the list ends with objectsAffected, and variant keeps its value, 0 in a
        // fresh event. Being last, it can be left out without moving another field.
        if (fields.version >= 120) fields("variant", event.variant);
    }
};

}  // namespace zandrel
