#pragma once

#include "engine/draw/Color.h"
#include "engine/ui/Palette.h"

namespace zandrel {

// What developers see is written in these.
inline constexpr Color GOOD_READING = Color::Hex(0xB4F08C);
inline constexpr Color POOR_READING = Color::Hex(0xFFC83D);
inline constexpr Color BAD_READING = Color::Hex(0xFF8A80);

constexpr Color ReadingColor(bool isBad, bool isPoor) {
    return isBad ? BAD_READING : isPoor ? POOR_READING : GOOD_READING;
}

}  // namespace zandrel
