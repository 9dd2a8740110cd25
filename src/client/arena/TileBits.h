#pragma once

#include <cstdint>

#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// What the 16 extra bits of a map's cell say of the ground or the wall there: to which land it belongs, and which of
/// its pictures it shows. How it joins its neighbours follows from these.
struct TileBits {
    static constexpr std::uint16_t LAND = 0x3E00;
    static constexpr std::uint16_t UNUSED = 0x8000;

    explicit constexpr TileBits(std::uint16_t extraBits)
        : land(LandOf((extraBits & LAND) >> 9)), detail(extraBits & 7), flipX(((extraBits >> 14) & 1) != 0) {}

    TerrainSkin land;
    int detail;
    bool flipX;
};

}  // namespace zandrel
