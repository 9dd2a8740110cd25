/*
 * Carries the end of an ability's object: its id, the point where it ends and the simulation time
 * of that end. Describe passes each member under its own name.
 */
#pragma once

#include <cstdint>

namespace zandrel {

/// A bullet or the like ends.
struct DeleteAbilityEvent {
    std::uint16_t serverObjectID = 0;
    float xEndPosition = 0;
    float yEndPosition = 0;
    float endSimulationTime = 0;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("xEndPosition", event.xEndPosition);
        fields("yEndPosition", event.yEndPosition);
        fields("endSimulationTime", event.endSimulationTime);
    }
};

}  // namespace zandrel
