/*
 * Splits shaped text into lines by adding up widths and heeding the break marks at each place. The
 * constructor takes all lines and then measures their heights. Shorten may follow; it drops lines
 * and ends others early to make room for a sign. The text is held by reference and must outlive
 * the breaker.
 */
#include "engine/text/LineBreaker.h"

#include <algorithm>

namespace zandrel {
namespace {

/// A line that was given exactly the room it needs must not break for a rounding error.
constexpr float ROUNDING = 1e-3F;

bool EndsWithBreak(const std::u16string& text) {
    constexpr std::u16string_view BREAKS = u"\n\v\f\r\u0085\u2028\u2029";
    return !text.empty() && BREAKS.find(text.back()) != std::u16string_view::npos;
}

}  // namespace

LineBreaker::LineBreaker(const ShapedText& brokenText, float widestLine, bool wrapsLines)
    : text(brokenText), widest(widestLine), wraps(wrapsLines) {
    // Each line ends beyond its beginning, so the loop comes to an end.
    for (std::size_t begin = 0; begin < text.Length(); begin = lines.back().end)
        lines.push_back(TakeLine(begin));
    // Empty text, or text that ends with a break, gets an empty last line, which has a height too.
    if (lines.empty() || EndsWithBreak(text.marked.text)) lines.push_back({text.Length(), text.Length(), 0, 0, 0});
    for (Line& line : lines)
        Measure(line);
}

LineBreaker::Line LineBreaker::TakeLine(std::size_t begin) {
    const auto& stops = text.stops;
    Line atBreak{begin, begin, 0, 0, 0};
    float width = 0;
    float shown = 0;
    for (std::size_t place = begin; place < text.Length(); ++place) {
        if (place > begin && (stops[place] & ShapedText::MUST_BREAK) != 0) return {begin, place, shown, 0, 0};
        if (place > begin && (stops[place] & ShapedText::MAY_BREAK) != 0) atBreak = {begin, place, shown, 0, 0};
        width += text.widths[place];
        // A space enters the shown width only once a letter follows, so spaces at the end do not
        // wrap a line.
        if (text.IsSpace(place)) continue;
        if (wraps && width > widest + ROUNDING) {
            // The last allowed break wins; without one the word is cut at the nearest caret stop.
            // If even the first letter is too wide, the line keeps it, as an empty line would
            // stall the constructor.
            if (atBreak.end > begin) return atBreak;
            std::size_t end = place;
            while (end > begin && (stops[end] & ShapedText::CARET) == 0)
                --end;
            if (end > begin) {
                cutsWords = true;
                return {begin, end, shown, 0, 0};
            }
        }
        shown = width;
    }
    return {begin, text.Length(), shown, 0, 0};
}

// All fonts share the lines of the main one, so that every language takes the same room. Those of some leave space for
// marks that games do not write.
void LineBreaker::Measure(Line& line) const {
    float size = 0;
    for (const ShapedText::Run& run : text.runs) {
        if (run.font && run.begin < line.end && run.end > line.begin) size = std::max(size, run.size);
    }
    if (!text.mainFont) return;
    // A line that no run touches, such as an empty one, counts as size 1.
    line.ascent = text.mainFont->Ascent() * (size > 0 ? size : 1);
    line.descent = text.mainFont->Descent() * (size > 0 ? size : 1);
}

void LineBreaker::Shorten(float highest, float signWidth) {
    float height = 0;
    for (std::size_t place = 0; place < lines.size(); ++place) {
        height += lines[place].ascent + lines[place].descent;
        const bool isLast = place + 1 == lines.size() ||
                            height + lines[place + 1].ascent + lines[place + 1].descent > highest + ROUNDING;
        if (lines[place].width > widest + ROUNDING || (isLast && place + 1 < lines.size())) {
            Shorten(lines[place], signWidth);
        }
        if (isLast) lines.resize(place + 1);
    }
}

// Keeps the longest beginning that leaves room for the sign. With letters 1 wide, a room of 5 and
// a sign of 1, "abc defg" is cut at 4 and then loses its space, which makes it 4 wide with the
// sign. When not even the sign fits, it stands alone.
void LineBreaker::Shorten(Line& line, float signWidth) const {
    line.shortened = true;
    float width = 0;
    std::size_t end = line.begin;
    line.width = 0;
    for (std::size_t place = line.begin; place < line.end; ++place) {
        if ((text.stops[place] & ShapedText::CARET) != 0 && width + signWidth <= widest + ROUNDING) {
            end = place;
            line.width = width;
        }
        width += text.widths[place];
    }
    if (width + signWidth <= widest + ROUNDING) {
        end = line.end;
        line.width = width;
    }
    while (end > line.begin && text.IsSpace(end - 1))
        line.width -= text.widths[--end];
    line.end = end;
    line.width += signWidth;
}

float LineBreaker::Width() const {
    float width = 0;
    for (const Line& line : lines)
        width = std::max(width, line.width);
    return width;
}

float LineBreaker::Height() const {
    float height = 0;
    for (const Line& line : lines)
        height += line.ascent + line.descent;
    return height;
}

}  // namespace zandrel
