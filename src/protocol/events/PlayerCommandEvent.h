#pragma once

#include <cstdint>

namespace zandrel {

/// One fixed step of the sender's movement.
struct PlayerCommandEvent {
    std::uint8_t durationMS = 0;
    float xDirection = 0;  // the commanded velocity, pushes included
    float yDirection = 0;
    std::uint32_t index = 0;   // 1, 2, 3 … without gaps
    float simulationTime = 0;  // the server time at which the step applies, as the client predicts it

    static void Describe(auto& fields, auto& event) {
        fields("durationMS", event.durationMS);
        fields("xDirection", event.xDirection);
        fields("yDirection", event.yDirection);
        fields("index", event.index);
        fields("simulationTime", event.simulationTime);
    }
};

}  // namespace zandrel
