#pragma once

#include <cstdint>

namespace zandrel {

enum class TerrainSkin : std::uint8_t { DEFAULT = 0, LAVA = 1, SNOW = 2, DESERT = 3, WAITING_AREA = 4 };

}  // namespace zandrel
