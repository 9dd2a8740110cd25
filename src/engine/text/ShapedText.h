#pragma once

#include <cstdint>
#include <vector>

#include "engine/text/Font.h"
#include "engine/text/MarkedText.h"

namespace zandrel {

/// A text turned into glyphs, before it has a size and lines. Lengths are shares of the font's size; places count
/// UTF-16 units.
struct ShapedText {
    struct Glyph {
        std::uint32_t id;
        std::uint32_t place;  // where its letters begin
        float advance;
        float x;  // from where it would stand
        float y;
        bool joined;  // it looks different when a line begins with it
    };
    /// Letters of one font, script, direction and size.
    struct Run {
        std::uint32_t begin;
        std::uint32_t end;
        FontPtr font;  // none for signs that are not shown, such as the ends of lines
        std::uint32_t script;
        std::uint8_t level;         // odd ones run from right to left
        float size;                 // a factor
        std::vector<Glyph> glyphs;  // from left to right
    };
    /// What may happen before a letter.
    enum Stop : std::uint8_t {
        CARET = 1,      // it is not a part of the letter before it
        MAY_BREAK = 2,  // a line may begin here
        MUST_BREAK = 4,
    };

    std::size_t Length() const { return marked.text.size(); }
    /// Spaces at the end of a line take no room.
    bool IsSpace(std::size_t place) const;
    /// The level of the paragraph at that place.
    std::uint8_t LevelAt(std::size_t place) const;

    struct Paragraph {
        std::size_t begin;
        std::uint8_t level;
    };

    MarkedText marked;
    std::vector<Run> runs;  // in the order of writing
    std::vector<std::uint8_t> stops;
    std::vector<float> widths;  // by place, with the factor of the run
    std::vector<Paragraph> paragraphs;
    // None: there is nothing to write with.
    FontPtr mainFont;      // all lines are as high as its own
    FontPtr ellipsisFont;  // has the sign for what is left out
};

}  // namespace zandrel
