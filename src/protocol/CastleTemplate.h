#pragma once

#include <cstdint>
#include <vector>

#include "protocol/Message.h"
#include "protocol/SimpleObjectState.h"

namespace zandrel {

/// A map, or a piece of one that is placed into other maps. Map files hold one, written with version 0.
struct CastleTemplate : Message<CastleTemplate> {
    std::uint16_t width = 0;  // cells
    std::uint16_t height = 0;
    std::vector<SimpleObjectState> castleObjects;

    static void Describe(auto& fields, auto& message) {
        fields("width", message.width);
        fields("height", message.height);
        fields("castleObjects", message.castleObjects);
    }
};

}  // namespace zandrel
