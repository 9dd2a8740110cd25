#pragma once

#include <cstdint>

#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// What the 16 extra bits of a map's cell say of a decoration there.
struct DecorationBits {
    explicit constexpr DecorationBits(std::uint16_t extraBits)
        : index(extraBits & 0x3F), land(LandOf((extraBits >> 6) & 0xF)), flipX((extraBits >> 10) & 1) {}

    int index;
    TerrainSkin land;
    bool flipX;
};

}  // namespace zandrel
