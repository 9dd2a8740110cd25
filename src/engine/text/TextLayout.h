#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Rectangle.h"
#include "engine/text/ShapedText.h"
#include "engine/text/TextStyle.h"

namespace zandrel {

class Shaper;
struct TextStretch;

/// A text in lines that fill a room. Its origin is the upper left corner of the room, so that heights are negative.
class TextLayout {
public:
    struct Glyph {
        const Font* font;
        std::uint32_t id;
        std::uint32_t place;  // of its letters in the text
        Vector2 position;     // on the baseline
        float advance;
        float size;
    };
    struct Line {
        std::size_t begin;
        std::size_t end;
        float left;
        float width;  // without spaces at its end
        float top;
        float baseline;
        float bottom;
    };

    TextLayout(std::shared_ptr<const ShapedText> shapedText, const TextStyle& style, Vector2 room, Shaper& shaper);

    const ShapedText& Text() const { return *text; }
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    /// At least one.
    const std::vector<Line>& Lines() const { return lines; }
    /// Of the font, which may have shrunk to fit.
    float Size() const { return size; }
    /// What the lines cover.
    Rectangle Bounds() const;

    // For reading and writing. A place lies before the letter that it counts, the last one behind the text.

    const Line& LineOf(std::size_t place) const;
    /// An upright line without a width.
    Rectangle CaretAt(std::size_t place) const;
    /// The nearest one.
    std::size_t PlaceAt(Vector2 point) const;
    /// What some letters cover, piece by piece.
    std::vector<Rectangle> AreasOf(std::size_t begin, std::size_t end) const;
    /// The name of the link at this point; empty when there is none.
    std::string LinkAt(Vector2 point) const;

private:
    /// Neighbours in a line whose letters run in one direction.
    struct Piece {
        std::size_t line;
        std::size_t end;  // in the text
        std::size_t firstGlyph;
        std::size_t numGlyphs;
        float left;
        bool backwards;
    };
    struct Letter {
        std::size_t line;
        std::size_t begin;
        std::size_t end;
        float left;
        float right;
        bool backwards;

        float Edge(bool ofEnd) const { return ofEnd == backwards ? left : right; }
    };

    void PlaceLine(const std::vector<TextStretch>& stretches, TextAlign align, float room);
    template <class Visit>
    void ForEachLetter(Visit&& visit) const;
    template <class Visit>
    void VisitSign(const Letter& sign, Visit& visit) const;
    std::size_t LineAt(float height) const;

    std::shared_ptr<const ShapedText> text;
    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    std::vector<Piece> pieces;
    float size;
};

}  // namespace zandrel
