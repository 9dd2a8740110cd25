#pragma once

#include <vector>

#include "engine/text/ShapedText.h"

namespace zandrel {

struct TextStyle;

/// Cuts a shaped text into lines. Lengths are shares of the font's size.
class LineBreaker {
public:
    struct Line {
        std::size_t begin;
        std::size_t end;
        float width;  // without spaces at its end
        float ascent;
        float descent;
        bool shortened = false;  // "…" follows
    };

    LineBreaker(const ShapedText& brokenText, float widestLine, bool wrapsLines);

    /// Leaves out what does not fit.
    void Shorten(float highest, float signWidth);

    float Width() const;
    float Height() const;

    std::vector<Line> lines;
    /// A single word was too long for a line.
    bool cutsWords = false;

private:
    Line TakeLine(std::size_t begin);
    void Measure(Line& line) const;
    void Shorten(Line& line, float signWidth) const;

    const ShapedText& text;
    float widest;
    bool wraps;
};

}  // namespace zandrel
