/*
 * Turns a marked text into glyphs by means of ICU and HarfBuzz. Shape finds the direction levels
 * first, cuts the text into runs of one font, script, level and size, notes where carets and line
 * breaks may stand, and then shapes each run that has a font. The buffer, the bidi object and the
 * two break iterators are shared by the calls and filled anew in each, so one Shaper must not be
 * used by two threads at once. Places are indices of UTF-16 units throughout, which lets levels,
 * stops, widths and glyphs refer to each other.
 */
#include "engine/text/Shaper.h"

#include <algorithm>
#include <hb.h>
#include <stdexcept>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/uloc.h>
#include <utility>

#include "engine/text/Utf16.h"

namespace zandrel {
namespace {

/// Below it, every unit is a letter of its own and nothing runs from right to left.
constexpr char16_t FIRST_MANIFOLD = 0x300;

// Halves of surrogate pairs lie above the limit too, so a text with such pairs is not simple. An
// empty text is.
bool IsSimple(std::u16string_view text) {
    return std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit < FIRST_MANIFOLD; });
}

/// Most of what a game shows anew in every frame: numbers and single words.
bool IsOneWord(std::u16string_view text) {
    return std::all_of(text.begin(), text.end(), [](char16_t unit) {
        return (unit >= u'0' && unit <= u'9') || (unit >= u'A' && unit <= u'Z') || (unit >= u'a' && unit <= u'z') ||
               unit == u':' || unit == u'.' || unit == u',';
    });
}

bool IsKorean(char16_t unit) {
    return unit >= 0xAC00 && unit <= 0xD7A3;
}

/// Shown as a small coloured picture, by itself or because the sign behind it says so.
bool IsEmoji(char32_t letter, std::u16string_view rest) {
    constexpr char16_t AS_PICTURE = 0xFE0F;
    // U+FE0F behind a letter asks for the picture even where the letter is usually shown as plain
    // text. Below 0x2000 only that sign counts.
    return (!rest.empty() && rest.front() == AS_PICTURE) ||
           (letter >= 0x2000 && u_hasBinaryProperty(static_cast<UChar32>(letter), UCHAR_EMOJI_PRESENTATION));
}

/// All but the end of the text.
template <class Visit>
void ForEachBoundary(UBreakIterator& boundaries, const std::u16string& text, Visit&& visit) {
    // The iterator refers to the text without copying it, so the text must live through the loop,
    // and each use sets its own. On an error nothing is visited.
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(&boundaries, text.data(), static_cast<std::int32_t>(text.size()), &error);
    if (U_FAILURE(error)) return;
    for (std::int32_t found = ubrk_first(&boundaries); found != UBRK_DONE; found = ubrk_next(&boundaries)) {
        const auto place = static_cast<std::size_t>(found);
        // The last boundary equals the size of the text, which would be one past the end of the
        // lists that visitors write to.
        if (place < text.size()) visit(place);
    }
}

/// Decides what each letter is written with. Signs that many scripts share, and marks that belong to the letter before
/// them, look right only in the font of their neighbours.
class FontChooser {
public:
    explicit FontChooser(const FontFamily& family) : fonts(family) {}

    const Font* Choose(char32_t letter, hb_script_t script, bool asEmoji) {
        // The emoji font becomes the last one, so that joiners and selectors behind the picture
        // stay with it.
        if (asEmoji) return last = fonts.FontFor(letter, true);
        if (!last || !Stays(letter, script)) last = fonts.FontFor(letter);
        return last;
    }

private:
    // Combining marks stay if the last font has them, shared signs only if it is not a coloured
    // one as well. Invisible signs such as joiners stay in any case, since a change of font would
    // tear their sequence into two runs. Digits and ASCII punctuation do not count as shared and
    // are looked up afresh; the space is the exception.
    bool Stays(char32_t letter, hb_script_t script) const {
        const bool isMark = script == HB_SCRIPT_INHERITED;
        const bool isShared = script == HB_SCRIPT_COMMON && (letter >= 0x80 || letter == U' ');
        if (!isMark && !isShared) return false;
        // Emoji are followed by the spaces and signs of the text around them.
        return (last->Has(letter) && (isMark || !last->IsColored())) ||
               u_hasBinaryProperty(static_cast<UChar32>(letter), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    }

    const FontFamily& fonts;
    // None before the first letter; Choose checks this before Stays looks into it.
    const Font* last = nullptr;
};

}  // namespace

Shaper::Shaper() : buffer(hb_buffer_create()), directions(ubidi_open()) {
    SetCulture("en-US");
}

void Shaper::SetCulture(const std::string& name) {
    language = hb_language_from_string(name.c_str(), -1);
    backwards = uloc_isRightToLeft(name.c_str()) != 0;
    UErrorCode error = U_ZERO_ERROR;
    // The new iterator is opened before the old one is closed. ICU functions do nothing once the
    // error is set, so one check after both is enough.
    ubrk_close(std::exchange(letters, ubrk_open(UBRK_CHARACTER, name.c_str(), nullptr, 0, &error)));
    ubrk_close(std::exchange(lines, ubrk_open(UBRK_LINE, name.c_str(), nullptr, 0, &error)));
    if (U_FAILURE(error)) throw std::runtime_error("The library of scripts has no data");
}

Shaper::~Shaper() {
    ubrk_close(lines);
    ubrk_close(letters);
    ubidi_close(directions);
    hb_buffer_destroy(buffer);
}

ShapedText Shaper::Shape(MarkedText marked, const FontFamily& fonts) {
    ShapedText text;
    text.marked = std::move(marked);
    if (!fonts.Fonts().empty()) {
        text.mainFont = fonts.Fonts().front();
        text.ellipsisFont = fonts.FontFor(ELLIPSIS)->shared_from_this();
    }
    // FindLevels runs before the body of FindRuns, which needs a level for each unit. It also
    // fills the paragraphs.
    FindRuns(text, fonts, FindLevels(text));
    FindStops(text);
    text.widths.resize(text.Length());
    for (ShapedText::Run& run : text.runs) {
        // Line ends and other control signs have no font: they get no glyphs and keep the width 0.
        if (!run.font) continue;
        run.glyphs = ShapePart(text, run, run.begin, run.end);
        // Several glyphs may belong to one place, so their widths are added up: advances of 0.5
        // and 0.1 at a factor of 0.5 give 0.3. Where one glyph stands for several letters, its
        // first place has the whole width and the others keep 0.
        for (const ShapedText::Glyph& glyph : run.glyphs)
            text.widths[glyph.place] += glyph.advance * run.size;
    }
    return text;
}

std::vector<std::uint8_t> Shaper::FindLevels(ShapedText& text) {
    const std::u16string& units = text.marked.text;
    // The first letter with a direction decides for its paragraph; the culture only where there is
    // none.
    const UBiDiLevel usual = backwards ? UBIDI_DEFAULT_RTL : UBIDI_DEFAULT_LTR;
    // In a culture that writes from right to left, even "12" belongs to a paragraph of level 1, so
    // the shortcut is not for it.
    if (!backwards && IsSimple(units)) {
        text.paragraphs.push_back({0, 0});
        return std::vector<std::uint8_t>(units.size());
    }
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(directions, units.data(), static_cast<std::int32_t>(units.size()), usual, nullptr, &error);
    for (std::int32_t index = 0; index < ubidi_countParagraphs(directions); ++index) {
        std::int32_t begin = 0;
        UBiDiLevel level = 0;
        ubidi_getParagraphByIndex(directions, index, &begin, nullptr, &level, &error);
        text.paragraphs.push_back({static_cast<std::size_t>(begin), level});
    }
    const UBiDiLevel* levels = units.empty() ? nullptr : ubidi_getLevels(directions, &error);
    // If ICU fails, the text is still shown, all of it from left to right.
    if (U_FAILURE(error) || !levels) return std::vector<std::uint8_t>(units.size());
    // Copied, because the levels belong to the bidi object and the next text overwrites them.
    return {levels, levels + units.size()};
}

void Shaper::FindRuns(ShapedText& text, const FontFamily& fonts, const std::vector<std::uint8_t>& levels) const {
    const std::u16string& units = text.marked.text;
    hb_unicode_funcs_t* characters = hb_unicode_funcs_get_default();
    FontChooser chooser(fonts);
    auto part = text.marked.parts.begin();
    float size = 1;
    for (std::size_t place = 0; place < units.size();) {
        // Parts and places both ascend, so one pass is enough. Of several parts at one place the
        // last counts, as in FormatAt. Only the size matters here: a change of color or link does
        // not split a run, and so does not disturb the shaping.
        for (; part != text.marked.parts.end() && part->begin <= place; ++part)
            size = part->format.size;
        const std::size_t begin = place;
        // Moves place behind the character, which may have two units. From here on begin is where
        // it starts, and the rest of the text begins with the sign after it.
        const char32_t letter = TakeCharacter(units, place);
        hb_script_t script = hb_unicode_script(characters, letter);
        const bool isEmoji = IsEmoji(letter, std::u16string_view(units).substr(place));
        const Font* font = IsControl(letter) ? nullptr : chooser.Choose(letter, script, isEmoji);
        const bool belongsToAll = script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
        ShapedText::Run* last = text.runs.empty() ? nullptr : &text.runs.back();
        if (last && last->font.get() == font && last->level == levels[begin] && last->size == size) {
            // A shared sign takes the script of the run, and a run of nothing but shared signs
            // takes the first real script that follows. In "1) Да" the run starts as common and
            // becomes Cyrillic; a Latin letter after that starts another run.
            if (belongsToAll) script = static_cast<hb_script_t>(last->script);
            if (last->script == HB_SCRIPT_COMMON) last->script = script;
            if (last->script == script) {
                last->end = static_cast<std::uint32_t>(place);
                continue;
            }
        }
        // An inherited script is stored as common, so that a mark at the beginning of a run also
        // leaves the script open for the letters behind it.
        text.runs.push_back({static_cast<std::uint32_t>(begin),
                             static_cast<std::uint32_t>(place),
                             font ? font->shared_from_this() : nullptr,
                             belongsToAll ? HB_SCRIPT_COMMON : script,
                             levels[begin],
                             size,
                             {}});
    }
}

std::vector<bool> Shaper::CaretsOf(const std::u16string& text) {
    // In a simple text all units begin as carets and the exceptions are taken out; otherwise none
    // do and the iterator adds them.
    std::vector<bool> carets(text.size(), IsSimple(text));
    if (IsSimple(text)) {
        for (std::size_t place = 1; place < text.size(); ++place) {
            // The two signs of a Windows line end are one step for the caret.
            if (text[place - 1] == u'\r' && text[place] == u'\n') carets[place] = false;
        }
    } else {
        ForEachBoundary(*letters, text, [&](std::size_t place) { carets[place] = true; });
    }
    return carets;
}

void Shaper::FindStops(ShapedText& text) {
    const std::u16string& units = text.marked.text;
    std::vector<std::uint8_t>& stops = text.stops;
    stops.assign(units.size(), 0);
    const std::vector<bool> carets = CaretsOf(units);
    for (std::size_t place = 0; place < units.size(); ++place) {
        if (carets[place]) stops[place] = ShapedText::CARET;
    }
    // Such a text has no place to break, not even in "12:30", so the line iterator is not asked.
    // Its carets are set already.
    if (IsOneWord(units)) return;
    ForEachBoundary(*lines, units, [&](std::size_t place) {
        // The iterator reports the beginning of the text as well, where no line has to be ended.
        if (place == 0) return;
        // The status belongs to the boundary found last, so it can only be asked for during the
        // visit. Forced breaks are handled first and so hold within unbroken parts too.
        if (ubrk_getRuleStatus(lines) >= UBRK_LINE_HARD) {
            stops[place] |= ShapedText::MUST_BREAK;
        } else if (IsKorean(units[place - 1]) && IsKorean(units[place])) {
            // ICU may offer a break between any two syllables; without this, Korean words would be
            // cut in the middle.
            return;  // its words stay whole, unlike those of its neighbours
        } else if (!text.marked.FormatAt(place - 1).unbroken || !text.marked.FormatAt(place).unbroken) {
            // A break is forbidden only if the letters on both sides are unbroken, so a line may
            // still end right before or behind such a part.
            stops[place] |= ShapedText::MAY_BREAK;
        }
    });
}

std::vector<ShapedText::Glyph> Shaper::ShapePart(const ShapedText& text, const ShapedText::Run& run, std::size_t begin,
                                                 std::size_t end) {
    // The run must have a font. Only begin to end is shaped, but with the whole text around it.
    return ShapeLetters(text.marked.text, begin, end, *run.font, run.script, run.level % 2 != 0);
}

std::vector<ShapedText::Glyph> Shaper::ShapeSign(char16_t sign, const Font& font) {
    return ShapeLetters(std::u16string_view(&sign, 1), 0, 1, font, HB_SCRIPT_COMMON, false);
}

std::vector<ShapedText::Glyph> Shaper::ShapeLetters(std::u16string_view text, std::size_t begin, std::size_t end,
                                                    const Font& font, std::uint32_t script, bool fromRight) {
    // Takes away the letters and settings of the call before, as all calls share the buffer.
    hb_buffer_reset(buffer);
    // HarfBuzz gets the whole text and the range in it. So it sees the neighbours, which matters
    // for letters that join, and its clusters are places in the whole text that need no shifting.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(text.data()), static_cast<int>(text.size()),
                        static_cast<unsigned>(begin), static_cast<int>(end - begin));
    hb_buffer_set_direction(buffer, fromRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, script == HB_SCRIPT_COMMON ? HB_SCRIPT_LATIN : static_cast<hb_script_t>(script));
    hb_buffer_set_language(buffer, language);
    hb_shape(font.Shapes(), buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    // Turns units of the font into shares of its size: an advance of 1024 at 2048 units per em
    // becomes 0.5.
    const float unit = 1 / static_cast<float>(hb_face_get_upem(hb_font_get_face(font.Shapes())));
    std::vector<ShapedText::Glyph> glyphs;
    glyphs.reserve(count);
    // HarfBuzz returns glyphs from left to right in both directions, so in a run from the right
    // their places descend.
    for (unsigned index = 0; index < count; ++index) {
        const hb_glyph_position_t& position = positions[index];
        // If a line is to begin here, the cut changes the shapes, and the part has to be shaped
        // anew instead of reusing these glyphs.
        const bool joined = (hb_glyph_info_get_glyph_flags(&infos[index]) & HB_GLYPH_FLAG_UNSAFE_TO_BREAK) != 0;
        glyphs.push_back({infos[index].codepoint, infos[index].cluster, static_cast<float>(position.x_advance) * unit,
                          static_cast<float>(position.x_offset) * unit, static_cast<float>(position.y_offset) * unit,
                          joined});
    }
    return glyphs;
}

}  // namespace zandrel
