/*
 * Holds one ability entry, whose layout on the wire depends on the version.
 */
#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// One ability in an inventory.
struct AbilityInformation {
    AbilityType abilityType = AbilityType::UNINITIALIZED;
    std::uint8_t metaLevel = 0;
    int usesRemaining = 0;

    static void Describe(auto& fields, auto& record) {
        fields("abilityType", record.abilityType);
        fields("metaLevel", record.metaLevel);
        // Older versions carry no byte for this, and FieldReader then leaves the field unchanged.
        // When written, counts are clamped to 0 to 255.
        if (fields.version >= 110) fields.Byte("usesRemaining", record.usesRemaining);
    }
};

}  // namespace zandrel
