/*
 * Puts a shaped text into a room: the constructor chooses a size, breaks the lines, and gives each
 * line its edges and each glyph its position. Heights grow upwards and the room's upper edge is 0,
 * so a text runs into negative values and a line's top is greater than its bottom. Carets, areas
 * and links are found afterwards through ForEachLetter, which wins the letters back from pieces
 * and glyphs. It relies on each piece naming its glyphs by index, so the two lists must be filled
 * together.
 */
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/text/LineBreaker.h"
#include "engine/text/Shaper.h"
#include "engine/text/TextStretch.h"

namespace zandrel {
namespace {

constexpr float ROUNDING = 1e-3F;

bool Shrinks(const TextStyle& style) {
    return style.smallestSize > 0 && style.smallestSize < style.size;
}

/// How close the lines of a text that may shrink move together before it does, as a share of their usual distance.
float ClosestLines(const ShapedText& text) {
    // If ascent and descent make 1.5, lines may move together to 1.2 / 1.5 = 0.8 of their
    // distance. Fonts with lower lines stay at 1.
    constexpr float CLOSEST = 1.2F;  // a share of the size of letters
    return text.mainFont ? std::min(1.0F, CLOSEST / (text.mainFont->Ascent() + text.mainFont->Descent())) : 1;
}

/// The largest size at which everything fits, within what the style allows.
float FindLargestSize(const ShapedText& text, const TextStyle& style, Vector2 room) {
    // Each step halves the range: between 10 and 20, seven steps come within 0.08 of the limit.
    constexpr int STEPS = 7;
    // Measured with the lines at their closest, so that they move together before the letters
    // shrink.
    const float lineHeight = style.lineHeight * ClosestLines(text);
    const auto fits = [&](float size) {
        // The breaker counts in shares of the font's size, so the room is divided by the size, and
        // each size may break the lines elsewhere.
        const LineBreaker lines(text, room.x / size, style.wraps);
        return !lines.cutsWords && lines.Width() * size <= room.x + ROUNDING &&
               lines.Height() * size * lineHeight <= room.y + ROUNDING;
    };
    if (fits(style.size)) return style.size;
    float low = style.smallestSize;
    float high = style.size;
    for (int step = 0; step < STEPS; ++step) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    // Either a size that was found to fit or, if none was, the smallest one, which has not been
    // tried itself.
    return low;
}

/// Letters that are a little smaller are better than a line that is broken.
float FindSize(const ShapedText& text, const TextStyle& style, Vector2 room) {
    constexpr float LEAST_SHARE = 0.7F;
    if (!Shrinks(style)) return style.size;
    const float largest = FindLargestSize(text, style, room);
    const LineBreaker whole(text, 0, false);
    // As many lines as without wrapping means that none was broken, so there is nothing to gain.
    if (LineBreaker(text, room.x / largest, style.wraps).lines.size() == whole.lines.size()) return largest;
    // The size at which the widest line just fills the room, less a little so that rounding does
    // not break it after all.
    const float unbroken = (room.x - ROUNDING) / whole.Width();
    const float least = std::max({style.smallestSize, style.readableSize, largest * LEAST_SHARE});
    return unbroken >= least ? unbroken : largest;
}

/// As far apart as the style wishes, if that fits. All lines together are so high by themselves.
float FindLineHeight(const ShapedText& text, const TextStyle& style, float height, float room) {
    if (!Shrinks(style) || height * style.lineHeight <= room + ROUNDING) return style.lineHeight;
    return std::max(room / height, style.lineHeight * ClosestLines(text));
}

/// From the left edge of the room.
float LeftOf(float width, float room, TextAlign align, bool backwards) {
    // START depends on the direction of the line's own paragraph, so lines of one text can lie on
    // different sides.
    if (align == TextAlign::START) align = backwards ? TextAlign::RIGHT : TextAlign::LEFT;
    if (align == TextAlign::LEFT) return 0;
    return align == TextAlign::MIDDLE ? (room - width) / 2 : room - width;
}

}  // namespace

// The size is computed from the member text, so text must be declared before size in the class.
TextLayout::TextLayout(std::shared_ptr<const ShapedText> shapedText, const TextStyle& style, Vector2 room,
                       Shaper& shaper)
    : text(std::move(shapedText)), size(FindSize(*text, style, room)) {
    LineBreaker breaker(*text, room.x / size, style.wraps);
    const float lineHeight = FindLineHeight(*text, style, breaker.Height() * size, room.y);
    if (style.shortens && text->ellipsisFont) {
        const float signWidth = shaper.ShapeSign(ELLIPSIS, *text->ellipsisFont).front().advance;
        // The room's height is converted to the breaker's measure, free of size and line height.
        // Both must be settled before this.
        breaker.Shorten(room.y / size / lineHeight, signWidth);
    }
    // Measured only now, as shortening may have taken lines away.
    const float height = breaker.Height() * size * lineHeight;
    float top = 0;
    // A text 40 high in a room of 100 starts at -30 in the middle and at -60 at the bottom.
    if (style.height == TextHeight::MIDDLE) top = (height - room.y) / 2;
    if (style.height == TextHeight::BOTTOM) top = height - room.y;
    for (const LineBreaker::Line& line : breaker.lines) {
        // The additional distance goes half above and half below the letters. With an ascent of 1,
        // a descent of 0.25, a size of 20 and a factor of 1.2, half is 2.5, the baseline lies at
        // -22.5 and the bottom at -30. A factor below 1 makes it negative and moves the lines
        // together.
        const float half = (line.ascent + line.descent) * size * (lineHeight - 1) / 2;
        const float baseline = top - half - line.ascent * size;
        const float bottom = baseline - line.descent * size - half;
        // Left and width are still 0; PlaceLine fills them in, in the last line of the list, so
        // the line must be added before.
        lines.push_back({line.begin, line.end, 0, 0, top, baseline, bottom});
        PlaceLine(TextStretch::AllOf(*text, line, shaper), style.align, room.x);
        top = bottom;
    }
}

void TextLayout::PlaceLine(const std::vector<TextStretch>& stretches, TextAlign align, float room) {
    Line& line = lines.back();
    // Spaces at the end of the line are kept out of its width, so that they do not shift the
    // alignment.
    float spaces = 0;
    for (const TextStretch& stretch : stretches)
        (stretch.endsLine ? spaces : line.width) += stretch.Width() * size;
    const bool backwards = text->LevelAt(line.begin) % 2 != 0;
    line.left = LeftOf(line.width, room, align, backwards);
    // In a line from the right, the spaces at its end stand on the left, before the edge of the
    // visible letters.
    float x = backwards ? line.left - spaces : line.left;
    for (const TextStretch& stretch : stretches) {
        // The sign for what is left out gets glyphs but no piece, so no caret, area or link is
        // found on it.
        if (!stretch.isSign) {
            pieces.push_back(
                {lines.size() - 1, stretch.end, glyphs.size(), stretch.glyphs.size(), x, stretch.level % 2 != 0});
        }
        const float scale = stretch.size * size;
        for (const ShapedText::Glyph& glyph : stretch.glyphs) {
            const Vector2 position{x + glyph.x * scale, line.baseline + glyph.y * scale};
            // A sign was shaped as a text of its own, so its place would be 0; it gets the end of
            // the line instead.
            const auto place = stretch.isSign ? static_cast<std::uint32_t>(line.end) : glyph.place;
            glyphs.push_back({stretch.font, glyph.id, place, position, glyph.advance * scale, scale});
            x += glyph.advance * scale;
        }
    }
}

Rectangle TextLayout::Bounds() const {
    // There must be at least one line. Spaces at the ends of lines do not count.
    float left = lines.front().left;
    float right = left;
    for (const Line& line : lines) {
        left = std::min(left, line.left);
        right = std::max(right, line.left + line.width);
    }
    return Rectangle::Between({left, lines.back().bottom}, {right, lines.front().top});
}

// A sign may stand for several letters, which then share its width, and a letter may have several signs.
template <class Visit>
void TextLayout::ForEachLetter(Visit&& visit) const {
    for (const Piece& piece : pieces) {
        const std::size_t endGlyph = piece.firstGlyph + piece.numGlyphs;
        float left = piece.left;
        // With the places 3, 5, 8 and the end 10, letters from the left cover 3 to 5, 5 to 8 and 8
        // to 10. From the right the glyphs come as 8, 5, 3, so each sign ends where the one before
        // it began, and the first at the end of the piece.
        std::size_t end = piece.end;  // of the letters on the left, when they run backwards
        for (std::size_t first = piece.firstGlyph; first < endGlyph;) {
            const std::size_t begin = glyphs[first].place;
            float width = 0;
            std::size_t next = first;
            for (; next < endGlyph && glyphs[next].place == begin; ++next)
                width += glyphs[next].advance;
            if (!piece.backwards) end = next < endGlyph ? glyphs[next].place : piece.end;
            VisitSign({piece.line, begin, end, left, left + width, piece.backwards}, visit);
            if (piece.backwards) end = begin;
            left += width;
            first = next;
        }
    }
}

template <class Visit>
void TextLayout::VisitSign(const Letter& sign, Visit& visit) const {
    const auto isLetter = [&](std::size_t place) {
        // The first place counts even without a caret, so that the width of the sign goes to some
        // letter.
        return place == sign.begin || (text->stops[place] & ShapedText::CARET) != 0;
    };
    int count = 0;
    for (std::size_t place = sign.begin; place < sign.end; ++place)
        count += isLetter(place) ? 1 : 0;
    // A ligature of three letters that is 9 wide gives each of them 3.
    const float width = (sign.right - sign.left) / static_cast<float>(std::max(count, 1));
    Letter letter = sign;
    for (int number = 0; number < count; ++number) {
        letter.end = letter.begin + 1;
        while (letter.end < sign.end && !isLetter(letter.end))
            ++letter.end;
        // From the right, the first of three letters takes the last third.
        const int fromLeft = sign.backwards ? count - 1 - number : number;
        letter.left = sign.left + width * static_cast<float>(fromLeft);
        letter.right = letter.left + width;
        visit(letter);
        letter.begin = letter.end;
    }
}

std::size_t TextLayout::LineAt(float height) const {
    std::size_t line = 0;
    // Points above the text belong to the first line, those below it to the last.
    while (line + 1 < lines.size() && height < lines[line].bottom)
        ++line;
    return line;
}

const TextLayout::Line& TextLayout::LineOf(std::size_t place) const {
    // The end of a line is the beginning of the next one; only the end of the text falls to the
    // last line.
    const auto after = std::find_if(lines.begin(), lines.end(), [&](const Line& line) { return place < line.end; });
    return after == lines.end() ? lines.back() : *after;
}

Rectangle TextLayout::CaretAt(std::size_t place) const {
    const Line& line = LineOf(place);
    const auto number = static_cast<std::size_t>(&line - lines.data());
    // Stays so in a line without letters.
    float x = line.left;
    bool found = false;
    ForEachLetter([&](const Letter& letter) {
        if (letter.line != number) return;
        if (letter.begin == place) {
            x = letter.Edge(false);
            // The beginning of a letter wins over the end of another, in whichever order they are
            // visited. The end serves where no letter of the line begins, as at the end of the
            // text.
            found = true;
        } else if (letter.end == place && !found) {
            x = letter.Edge(true);
        }
    });
    return {x, line.bottom, 0, line.top - line.bottom};
}

std::size_t TextLayout::PlaceAt(Vector2 point) const {
    const std::size_t number = LineAt(point.y);
    const bool isLast = number + 1 == lines.size();
    std::size_t nearest = lines[number].begin;
    float smallest = std::numeric_limits<float>::infinity();
    const auto consider = [&](std::size_t place, float edge, float handicap) {
        // Behind the last letter of a broken line the next line begins.
        if (place == lines[number].end && !isLast) return;
        const float distance = std::abs(edge - point.x) + handicap;
        // Of two equal distances the first stays.
        if (distance >= smallest) return;
        smallest = distance;
        nearest = place;
    };
    ForEachLetter([&](const Letter& letter) {
        if (letter.line != number) return;
        consider(letter.begin, letter.Edge(false), 0);
        // Where directions meet, the end of one letter and the beginning of another are different places.
        consider(letter.end, letter.Edge(true), 0.01F);
    });
    return nearest;
}

std::vector<Rectangle> TextLayout::AreasOf(std::size_t begin, std::size_t end) const {
    std::vector<Rectangle> areas;
    ForEachLetter([&](const Letter& letter) {
        // A letter that lies only partly in the range is included whole.
        if (letter.begin >= end || letter.end <= begin) return;
        const Line& line = lines[letter.line];
        const Rectangle area{letter.left, line.bottom, letter.right - letter.left, line.top - line.bottom};
        // Letters of one line share the very same bottom, so heights can be compared exactly. They
        // may touch on either side, as those of a sign from the right are visited from right to
        // left. Where directions mix, a range can give several areas in a line.
        const bool continues = !areas.empty() && areas.back().y == area.y &&
                               (std::abs(areas.back().x + areas.back().width - area.x) < 0.01F ||
                                std::abs(area.x + area.width - areas.back().x) < 0.01F);
        continues ? areas.back() = areas.back().Union(area) : areas.emplace_back(area);
    });
    return areas;
}

std::string TextLayout::LinkAt(Vector2 point) const {
    std::string link;
    ForEachLetter([&](const Letter& letter) {
        const Line& line = lines[letter.line];
        const Rectangle area{letter.left, line.bottom, letter.right - letter.left, line.top - line.bottom};
        // Stays empty if the point hits no letter or one without a link.
        if (area.Contains(point)) link = text->marked.FormatAt(letter.begin).link;
    });
    return link;
}

}  // namespace zandrel
