/*
 * Shortens a number with ICU's compact notation, cutting digits off and not rounding them:
 * 1,239,999 becomes 1.23M in en-US.
 */
#include "engine/platform/ShortNumber.h"

#include <unicode/locid.h>
#include <unicode/numberformatter.h>

namespace zandrel {

std::string ShortNumber(const std::string& culture, std::int64_t number) {
    // An upper limit, not a fixed count: 1,000,000 becomes 1M, without zeros behind the separator.
    constexpr int DIGITS = 3;
    UErrorCode error = U_ZERO_ERROR;
    const icu::Locale locale = icu::Locale::forLanguageTag(culture + "-u-nu-latn", error);  // digits as everywhere
    std::string text;
    return icu::number::NumberFormatter::withLocale(locale)
        .notation(icu::number::Notation::compactShort())
        .precision(icu::number::Precision::maxSignificantDigits(DIGITS))
        .roundingMode(UNUM_ROUND_DOWN)
        .formatInt(number, error)
        .toTempString(error)
        .toUTF8String(text);
}

}  // namespace zandrel
