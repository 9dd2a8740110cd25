/*
 * Converts texts between UTF-8 and UTF-16, writes capitals and examines single characters by means
 * of ICU.
 */
#include "engine/text/Utf16.h"

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf16.h>

namespace zandrel {

std::u16string ToUtf16(std::string_view text) {
    const auto converted =
        icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())));
    return {converted.getBuffer(), static_cast<std::size_t>(converted.length())};
}

std::string ToUtf8(std::u16string_view text) {
    std::string converted;
    // With `false`, ICU reads the letters where they are, without a copy and without expecting a
    // zero behind them.
    icu::UnicodeString(false, text.data(), static_cast<std::int32_t>(text.size())).toUTF8String(converted);
    return converted;
}

std::u16string ToCapitals(std::u16string_view text, const std::string& culture) {
    icu::UnicodeString letters(text.data(), static_cast<std::int32_t>(text.size()));
    letters.toUpper(icu::Locale(culture.c_str()));
    return {letters.getBuffer(), static_cast<std::size_t>(letters.length())};
}

char32_t TakeCharacter(std::u16string_view text, std::size_t& place) {
    char32_t character = 0;
    // Moves on by two units for a surrogate pair, otherwise by one; a lone surrogate is returned
    // as it is. The place must lie before the end, since the first unit is read unchecked.
    U16_NEXT(text.data(), place, text.size(), character);
    return character;
}

bool IsControl(char32_t character) {
    // ICU counts both joiners as formats, and so as controls, though they change how the letters
    // beside them look.
    const bool joins = character == 0x200C || character == 0x200D;
    const bool belongsToFlag = character >= 0xE0020 && character <= 0xE007F;
    // The library counts formats and separators of lines among them.
    return !joins && !belongsToFlag && u_iscntrl(static_cast<UChar32>(character)) != 0;
}

}  // namespace zandrel
