#pragma once

#include <cstdint>

namespace zandrel {

/// An object is removed. From a client: the wish to remove something it built.
struct DeleteObjectEvent {
    std::uint16_t serverObjectID = 0;
    float endSimulationTime = 0;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("endSimulationTime", event.endSimulationTime);
    }
};

}  // namespace zandrel
