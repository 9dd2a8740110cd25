/*
 * Turns one broken line of a shaped text into stretches that stand from left to right. The signs
 * of each run are cut down to the line in the order of writing, with the spaces at its end parted
 * off, and ICU then sorts the stretches by their levels. Signs are copied from the run where a cut
 * leaves its letters as they are; otherwise the shaper makes that part anew.
 */
#include "engine/text/TextStretch.h"

#include <algorithm>
#include <span>
#include <unicode/ubidi.h>

#include "engine/text/Shaper.h"

namespace zandrel {
namespace {

/// The signs of a part of a run, in the order in which they stand from left to right.
std::span<const ShapedText::Glyph> PartOf(const ShapedText::Run& run, std::size_t begin, std::size_t end) {
    const bool backwards = run.level % 2 != 0;
    // Both searches need the places to be sorted: they rise from left to right in a forward run
    // and fall in a backward one. With the places 5 4 3 2 of a backward run and the letters from 3
    // up to 5, the first search skips 5, the second stops before 2, and 4 3 remain.
    const auto first = std::partition_point(run.glyphs.begin(), run.glyphs.end(), [&](const ShapedText::Glyph& glyph) {
        return backwards ? glyph.place >= end : glyph.place < begin;
    });
    const auto last = std::partition_point(first, run.glyphs.end(), [&](const ShapedText::Glyph& glyph) {
        return backwards ? glyph.place >= begin : glyph.place < end;
    });
    return {first, last};
}

/// Whether a line may end here without a change of the letters around.
bool IsCleanCut(const ShapedText::Run& run, std::size_t place) {
    if (place <= run.begin || place >= run.end) return true;
    const auto signs = PartOf(run, place, place + 1);
    // No sign at exactly this place means that the cut goes through letters that share one, so
    // that is not clean either.
    return !signs.empty() && !signs.front().joined;
}

std::vector<ShapedText::Glyph> GlyphsOf(const ShapedText& text, const ShapedText::Run& run, std::size_t begin,
                                        std::size_t end, Shaper& shaper) {
    if (!run.font) return {};
    if (!IsCleanCut(run, begin) || !IsCleanCut(run, end)) return shaper.ShapePart(text, run, begin, end);
    const auto part = PartOf(run, begin, end);
    return {part.begin(), part.end()};
}

std::vector<TextStretch> InOrderOfWriting(const ShapedText& text, const LineBreaker::Line& line, Shaper& shaper) {
    std::size_t spaces = line.end;
    while (spaces > line.begin && text.IsSpace(spaces - 1))
        --spaces;
    const std::uint8_t base = text.LevelAt(line.begin);
    std::vector<TextStretch> stretches;
    const auto add = [&](const ShapedText::Run& run, std::size_t begin, std::size_t end, std::uint8_t level) {
        if (begin >= end) return;
        stretches.push_back(
            {run.font.get(), run.size, level, end, begin >= spaces, false, GlyphsOf(text, run, begin, end, shaper)});
    };
    // Runs outside the line get a begin that is not below their end, and are dropped. With a line
    // from 0 to 8 whose spaces begin at 6, a run from 4 to 10 gives 4 to 6 at its own level and 6
    // to 8 at the base level, which keeps the spaces at the end of the line in the direction of
    // reading.
    for (const ShapedText::Run& run : text.runs) {
        const std::size_t begin = std::max<std::size_t>(run.begin, line.begin);
        const std::size_t end = std::min<std::size_t>(run.end, line.end);
        add(run, begin, std::min(end, spaces), run.level);
        add(run, std::max(begin, spaces), end, base);
    }
    if (line.shortened) {
        stretches.push_back(
            {text.ellipsisFont.get(), 1, base, line.end, false, true, shaper.ShapeSign(ELLIPSIS, *text.ellipsisFont)});
    }
    return stretches;
}

}  // namespace

std::vector<TextStretch> TextStretch::AllOf(const ShapedText& text, const LineBreaker::Line& line, Shaper& shaper) {
    std::vector<TextStretch> written = InOrderOfWriting(text, line, shaper);
    if (written.size() < 2) return written;
    std::vector<std::uint8_t> levels;
    for (const TextStretch& stretch : written)
        levels.push_back(stretch.level);
    std::vector<std::int32_t> order(written.size());
    // Fills `order` with the index of the written stretch for each place from the left. Each index
    // occurs once, so the stretches can be moved out.
    ubidi_reorderVisual(levels.data(), static_cast<std::int32_t>(levels.size()), order.data());
    std::vector<TextStretch> shown;
    for (const std::int32_t place : order)
        shown.push_back(std::move(written[static_cast<std::size_t>(place)]));
    return shown;
}

float TextStretch::Width() const {
    float width = 0;
    for (const ShapedText::Glyph& glyph : glyphs)
        width += glyph.advance * size;
    return width;
}

}  // namespace zandrel
