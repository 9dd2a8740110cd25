#pragma once

#include <vector>

#include "engine/text/LineBreaker.h"
#include "engine/text/ShapedText.h"

namespace zandrel {

class Shaper;

/// Letters side by side in one line that have the same font, size and direction.
struct TextStretch {
    /// All of a line, in the order in which they stand from left to right.
    static std::vector<TextStretch> AllOf(const ShapedText& text, const LineBreaker::Line& line, Shaper& shaper);

    float Width() const;

    const Font* font = nullptr;  // none: nothing is shown
    float size = 1;              // a factor
    std::uint8_t level = 0;      // odd ones run from right to left
    std::size_t end = 0;         // in the text
    bool endsLine = false;       // spaces that take no room
    bool isSign = false;         // stands for what was left out
    std::vector<ShapedText::Glyph> glyphs;
};

}  // namespace zandrel
