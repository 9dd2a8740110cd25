#pragma once

#include <cstdint>

namespace zandrel {

enum class TerrainSkin : std::uint8_t { DEFAULT = 0, LAVA = 1, SNOW = 2, DESERT = 3, WAITING_AREA = 4 };

/// As a map says it; the usual land for a number that stands for none.
constexpr TerrainSkin LandOf(int number) {
    return number <= static_cast<int>(TerrainSkin::WAITING_AREA) ? static_cast<TerrainSkin>(number)
                                                                 : TerrainSkin::DEFAULT;
}

}  // namespace zandrel
