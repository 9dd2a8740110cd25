#pragma once

#include <cstdint>

namespace zandrel {

/// An object was gathered from, picked up, repaired, drained or passed through.
struct InteractionCompleteEvent {
    std::uint16_t serverObjectID = 0;      // who did it
    std::uint16_t interactedObjectID = 0;  // to what

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("interactedObjectID", event.interactedObjectID);
    }
};

}  // namespace zandrel
