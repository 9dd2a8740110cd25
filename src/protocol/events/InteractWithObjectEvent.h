#pragma once

#include <cstdint>

namespace zandrel {

/// A client wants to gather from or repair an object.
struct InteractWithObjectEvent {
    std::uint16_t serverObjectID = 0;

    static void Describe(auto& fields, auto& event) { fields("serverObjectID", event.serverObjectID); }
};

}  // namespace zandrel
