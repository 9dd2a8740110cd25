#pragma once

#include <cstdint>

namespace zandrel {

/// What a cell of the terrain grid holds in its low byte.
enum class TerrainType : std::uint8_t {
    UNINITIALIZED = 0,
    TILE_1 = 1,
    TILE_2 = 2,
    TILE_3 = 3,
    TILE_4 = 4,
    TILE_5 = 5,
    CASTLE_FLOOR = 6,
    TALL_GRASS = 7,
    REGULAR_GRASS = 8,
    WATER = 9,
    ROAD = 10,
    NO_BUILD_BLUE = 11,
    NO_BUILD_RED = 12,
};

}  // namespace zandrel
