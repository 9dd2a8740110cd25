#pragma once

#include <cstdint>
#include <string>

#include "protocol/TextLimits.h"

namespace zandrel {

/// A human player left the match.
struct PlayerLeaveEvent {
    std::uint16_t serverObjectID = 0;
    std::string name;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields.Text("name", event.name, MAX_NAME_BYTES);
    }
};

}  // namespace zandrel
