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

inline constexpr Color TEXT = Color::Hex(0xFFF4E0);
inline constexpr Color FAINT_TEXT = Color::Hex(0xCFC4A8);
/// On gold.
inline constexpr Color DARK_TEXT = Hsv(GOLD, 0.8, 0.25);
/// Around everything that stands out.
inline constexpr Color EDGE = Color::Hex(0x0C1A22);
inline constexpr Color BUTTON = Hsv(TEAL, 0.8, 0.8);
inline constexpr Color MAIN_BUTTON = Hsv(GOLD, 0.8, 1);
inline constexpr Color MARK = Hsv(GOLD, 0.8, 1);
/// Around the field in which the player writes.
inline constexpr Color CHOSEN = Hsv(TEAL, 0.6, 1);
/// Of lines that fill up.
inline constexpr Color FILL = Hsv(TEAL, 0.8, 1);
inline constexpr Color SELECTION = Hsv(BLUE, 0.8, 0.6, 200);
/// Over everything that a dialog keeps from being used.
inline constexpr Color SCRIM = {0, 0, 0, 0.6F};

/// What controls are multiplied with: as they are, under the mouse, pressed, chosen by a key, switched off.
inline constexpr std::array<Color, 5> TINTS{WHITE, Hsv(0, 0, 0.93), Hsv(0, 0, 0.85), WHITE, Hsv(0, 0, 0.6)};
inline constexpr float TINT_SECONDS = 0.1F;
/// With all that lies on them.
inline constexpr float DISABLED_ALPHA = 0.6F;

// A pressed button sinks onto its lip, and comes back a little too far.
inline constexpr float PRESS_DEPTH = 4;
inline constexpr float PRESS_SCALE = 0.97F;
inline constexpr float PRESS_SECONDS = 0.06F;
inline constexpr float RELEASE_SECONDS = 0.12F;

inline constexpr float TITLE_SIZE = 32;
inline constexpr float BUTTON_TEXT_SIZE = 28;
inline constexpr float FIELD_TEXT_SIZE = 21;
inline constexpr float TEXT_SIZE = 18;
inline constexpr float SMALL_SIZE = 15;

/// Around letters that stand on a picture instead of a panel.
inline constexpr float OUTLINE = 2.5F;
// Display letters, as shares of their size: how much stouter they are drawn, and what reaches around them.
inline constexpr float DISPLAY_WEIGHT = 0.028F;
inline constexpr float DISPLAY_OUTLINE = 0.16F;

inline constexpr float GAP = 12;
inline constexpr float MARGIN = 20;
inline constexpr Vector2 BUTTON_SIZE{240, 60};
inline constexpr Vector2 FIELD_SIZE{320, 52};

/// What is sunk into a panel.
inline constexpr Color WELL = Color::Hex(0x15303C);
/// Along the top of a panel that fills the screen.
inline constexpr Color BAR = Color::Hex(0x1D3F4E);
/// Behind whatever lies over a match.
inline constexpr Color GLASS = EDGE.WithAlpha(0.7F);

// Dialogs
inline constexpr float QUESTION_WIDTH = 372;
inline constexpr float FORM_WIDTH = 580;
inline constexpr float DIALOG_GAP = 18;
inline constexpr Color CLOSE = Color::Hex(0xFF4B45);
/// For buttons that leave or delete.
inline constexpr Color DANGER = Hsv(RED, 0.8, 0.75);

}  // namespace zandrel::style
