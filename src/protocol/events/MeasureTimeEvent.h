#pragma once

#include <cstdint>

namespace zandrel {

/// A probe of the way to the other side and back. Whoever did not start it returns it unchanged.
struct MeasureTimeEvent {
    float time = 0;  // seconds on the clock of the side that started it
    std::uint32_t index = 0;
    std::uint16_t senderObjectID = 0;  // who started it: a player, or 0 for the server

    static void Describe(auto& fields, auto& event) {
        if (fields.version >= 125) {
            fields("time", event.time);
            fields("index", event.index);
            fields("senderObjectID", event.senderObjectID);
        }
    }
};

}  // namespace zandrel
