#pragma once

#include <cstdint>

namespace zandrel {

/// Where an object was at a moment of the server's clock.
struct ObjectState {
    static constexpr int SIZE = 14;  // bytes on the wire

    float xPosition = 0;
    float yPosition = 0;
    std::uint16_t serverID = 0;
    float simulationTime = 0;  // seconds

    static void Describe(auto& fields, auto& record) {
        fields("xPosition", record.xPosition);
        fields("yPosition", record.yPosition);
        fields("serverID", record.serverID);
        fields("simulationTime", record.simulationTime);
    }
};

}  // namespace zandrel
