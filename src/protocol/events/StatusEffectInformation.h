#pragma once

#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// One status effect on an object.
struct StatusEffectInformation {
    StatusEffectType effectType = StatusEffectType::UNINITIALIZED;
    float amountPerTick = 0;
    std::uint16_t ticksLeft = 0;
    std::uint16_t sourceId = 0;  // the object that caused it
    AbilityType sourceType = AbilityType::UNINITIALIZED;
    std::uint32_t index = 0;  // tells the server which effects a player has been told about

    static void Describe(auto& fields, auto& record) {
        fields("effectType", record.effectType);
        fields("amountPerTick", record.amountPerTick);
        fields("ticksLeft", record.ticksLeft);
        fields("sourceId", record.sourceId);
        fields("sourceType", record.sourceType);
        fields.Local("index", record.index);
    }
};

}  // namespace zandrel
