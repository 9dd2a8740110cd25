#pragma once

namespace zandrel {

enum class TextAlign {
    LEFT,
    MIDDLE,
    RIGHT,
    START,  // the side on which the text begins to be read
};
enum class TextHeight { TOP, MIDDLE, BOTTOM };

/// How a text fills its room. Lengths are units of the canvas.
struct TextStyle {
    /// Of the font.
    float size = 24;
    /// Above 0, the text shrinks down to this size to fit, after its lines have moved together, and a little to stand
    /// in one line.
    float smallestSize = 0;
    /// Its letters become no smaller than this only to stand in one line.
    float readableSize = 0;
    TextAlign align = TextAlign::LEFT;
    TextHeight height = TextHeight::MIDDLE;
    /// Long lines go on in the next one.
    bool wraps = true;
    /// What does not fit is left out and "…" stands in its place.
    bool shortens = false;
    /// A factor.
    float lineHeight = 1;

    bool operator==(const TextStyle& other) const = default;
};

}  // namespace zandrel
