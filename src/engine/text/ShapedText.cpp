/*
 * Answers what holds at a single place of a shaped text; the paragraphs must be sorted by begin
 * for the search, and without one before the place the level is 0.
 */
#include "engine/text/ShapedText.h"

#include <algorithm>
#include <unicode/uchar.h>

namespace zandrel {

bool ShapedText::IsSpace(std::size_t place) const {
    return u_isUWhiteSpace(marked.text[place]) != 0;
}

std::uint8_t ShapedText::LevelAt(std::size_t place) const {
    const auto after = std::upper_bound(paragraphs.begin(), paragraphs.end(), place,
                                        [](std::size_t wanted, const Paragraph& one) { return wanted < one.begin; });
    return after == paragraphs.begin() ? 0 : std::prev(after)->level;
}

}  // namespace zandrel
