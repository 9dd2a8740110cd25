#pragma once

#include <cstdint>

#include "protocol/events/StatusType.h"

namespace zandrel {

/// A timed status of an object. Neither side sends it.
struct StatusEvent {
    std::uint16_t serverObjectID = 0;
    StatusType statusType = StatusType::UNINITIALIZED;
    float duration = 0;  // seconds
    std::uint16_t numCommands = 0;
    float value = 0;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("statusType", event.statusType);
        fields("duration", event.duration);
        fields("numCommands", event.numCommands);
        fields("value", event.value);
    }
};

}  // namespace zandrel
