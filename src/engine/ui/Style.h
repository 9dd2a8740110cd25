#pragma once

#include <array>

#include "engine/scene/Vector2.h"
#include "engine/ui/Palette.h"

/// The one place for the colours and sizes of interfaces. Lengths are units of a screen canvas.
namespace zandrel::style {

// Hues of the palette, in degrees.
inline constexpr double TEAL = 185;
inline constexpr double GOLD = 45;
inline constexpr double BLUE = 195;
inline constexpr double ORANGE = 30;
inline constexpr double PINK = 300;
inline constexpr double GREEN = 100;
inline constexpr double RED = 0;
inline constexpr double PEACH = 352;
inline constexpr double VIOLET = 260;

inline constexpr Color TEXT = Hsv(GOLD, 0.12, 0.95);
inline constexpr Color FAINT_TEXT = Hsv(GOLD, 0.12, 0.75);
/// Around everything that stands out.
inline constexpr Color EDGE = Color::Hex(0x0C1A22);
inline constexpr Color BUTTON = Hsv(TEAL, 0.8, 0.8);
inline constexpr Color MAIN_BUTTON = Hsv(GOLD, 0.8, 1);
inline constexpr Color MARK = Hsv(GOLD, 0.8, 1);
inline constexpr Color FILL = Hsv(GREEN, 0.6, 0.8);
inline constexpr Color SELECTION = Hsv(BLUE, 0.8, 0.6, 200);
/// Over everything that a dialog keeps from being used.
inline constexpr Color SCRIM = {0, 0, 0, 0.6F};

/// What controls are multiplied with: as they are, under the mouse, pressed, chosen by a key, switched off.
inline constexpr std::array<Color, 5> TINTS{Hsv(0, 0, 0.88), WHITE, Hsv(0, 0, 0.7), WHITE, Hsv(0, 0, 0.6, 128)};
inline constexpr float TINT_SECONDS = 0.1F;

inline constexpr float TITLE_SIZE = 36;
inline constexpr float TEXT_SIZE = 24;
inline constexpr float SMALL_SIZE = 18;

inline constexpr float OUTLINE = 1.5F;  // of letters

inline constexpr float GAP = 12;
inline constexpr float MARGIN = 20;
inline constexpr Vector2 BUTTON_SIZE{240, 60};
inline constexpr Vector2 FIELD_SIZE{320, 52};

}  // namespace zandrel::style
