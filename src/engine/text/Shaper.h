#pragma once

#include <string>
#include <vector>

#include "engine/text/FontFamily.h"
#include "engine/text/ShapedText.h"

struct hb_buffer_t;
struct hb_language_impl_t;
struct UBiDi;
struct UBreakIterator;

namespace zandrel {

/// Stands for what was left out.
inline constexpr char16_t ELLIPSIS = u'\u2026';

/// Finds directions, fonts and scripts, the glyphs of every letter, and where lines may end.
class Shaper {
public:
    Shaper();
    ~Shaper();
    Shaper(const Shaper&) = delete;
    Shaper& operator=(const Shaper&) = delete;

    /// By a name such as "ja-JP". Its habits decide where there is a choice.
    void SetCulture(const std::string& name);

    ShapedText Shape(MarkedText text, const FontFamily& fonts);
    /// The glyphs of a part of a run that stands in a line of its own.
    std::vector<ShapedText::Glyph> ShapePart(const ShapedText& text, const ShapedText::Run& run, std::size_t begin,
                                             std::size_t end);
    /// Whether a caret can stand before each unit of a text.
    std::vector<bool> CaretsOf(const std::u16string& text);
    /// A sign that is not in the text.
    std::vector<ShapedText::Glyph> ShapeSign(char16_t sign, const Font& font);

private:
    std::vector<ShapedText::Glyph> ShapeLetters(std::u16string_view text, std::size_t begin, std::size_t end,
                                                const Font& font, std::uint32_t script, bool backwards);
    std::vector<std::uint8_t> FindLevels(ShapedText& text);
    void FindRuns(ShapedText& text, const FontFamily& fonts, const std::vector<std::uint8_t>& levels) const;
    void FindStops(ShapedText& text);

    hb_buffer_t* buffer;
    const hb_language_impl_t* language = nullptr;
    UBiDi* directions;
    UBreakIterator* letters = nullptr;
    UBreakIterator* lines = nullptr;
    bool backwards = false;  // the culture writes from right to left
};

}  // namespace zandrel
