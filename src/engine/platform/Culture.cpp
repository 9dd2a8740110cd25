/*
 * Writes numbers, amounts, dates and capitals by the rules of one culture, using ICU. The
 * constructor turns the name into a full locale and builds the formatters once; copies of a
 * Culture share them, and they stay const. ICU works in UTF-16, so results pass through ToUtf8 on
 * their way out.
 */
#include "engine/platform/Culture.h"

#include <stdexcept>
#include <unicode/datefmt.h>
#include <unicode/locid.h>
#include <unicode/numberformatter.h>
#include <unicode/timezone.h>
#include <unicode/ucurr.h>

namespace zandrel {

namespace {

// A name that cannot be read, or that has no language, becomes US English. "ja" alone is filled up
// to Japanese script and Japan, which leads to the yen.
icu::Locale MakeLocale(const std::string& name) {
    UErrorCode error = U_ZERO_ERROR;
    icu::Locale locale = icu::Locale::forLanguageTag(name, error);
    if (U_FAILURE(error) || locale.isBogus() || *locale.getLanguage() == '\0') locale = icu::Locale::getUS();
    // ICU functions do nothing when they are handed an error that is already set, so a bad name
    // must not leave its code behind.
    error = U_ZERO_ERROR;
    locale.addLikelySubtags(error);  // a language alone has no currency
    // Everything else in the game writes these digits.
    locale.setUnicodeKeywordValue("nu", "latn", error);
    return locale;
}

template <class Text>
std::string ToUtf8(const Text& text) {
    std::string utf8;
    text.toUTF8String(utf8);
    return utf8;
}

// Takes ownership of the format. ICU returns null when it could not make one, and that ends here
// and not at the first date. The fixed zone shows the milliseconds as they stand, without adding
// the machine's own offset.
std::unique_ptr<icu::DateFormat> InUtc(icu::DateFormat* format) {
    if (!format) throw std::runtime_error("the library of cultures has no data");
    format->setTimeZone(*icu::TimeZone::getGMT());
    return std::unique_ptr<icu::DateFormat>(format);
}

}  // namespace

// Members are initialized in the order of their declaration: `locale` has to stay ahead of `plain`
// and `longDate`, which are made from it.
struct Culture::Formats {
    explicit Formats(const std::string& cultureName)
        : name(cultureName),
          locale(MakeLocale(cultureName)),
          plain(icu::number::NumberFormatter::withLocale(locale).roundingMode(UNUM_ROUND_HALFUP)),
          longDate(InUtc(icu::DateFormat::createDateInstance(icu::DateFormat::kFull, locale))) {
        UErrorCode error = U_ZERO_ERROR;
        // The j in the skeleton lets the locale choose between 12 and 24 hours.
        shortDateAndTime = InUtc(icu::DateFormat::createInstanceForSkeleton("yMdjm", locale, error));
        char16_t currency[4] = u"USD";
        ucurr_forLocale(locale.getName(), currency, 4, &error);
        // Made from `plain`, so it rounds halves up too: 0.125 becomes 0.13, where ICU's default
        // would give 0.12. The fixed two decimals replace the currency's own number, so yen get
        // them as well.
        amount = plain.unit(icu::CurrencyUnit(currency, error)).precision(icu::number::Precision::fixedFraction(2));
    }

    std::string name;
    icu::Locale locale;
    icu::number::LocalizedNumberFormatter plain;
    icu::number::LocalizedNumberFormatter amount;
    std::unique_ptr<icu::DateFormat> longDate;
    std::unique_ptr<icu::DateFormat> shortDateAndTime;
};

Culture::Culture(const std::string& name) : formats(std::make_shared<const Formats>(name)) {}

const std::string& Culture::Name() const {
    return formats->name;
}

std::string Culture::Language() const {
    const icu::Locale& locale = formats->locale;
    icu::UnicodeString language;
    std::string name =
        ToUtf8(icu::Locale(locale.getLanguage()).getDisplayLanguage(icu::Locale::getEnglish(), language));
    // The script is known even for a name without one, since MakeLocale fills it in: zh-TW gives
    // Hant, zh-CN gives Hans.
    if (name == "Chinese") name += std::string_view(locale.getScript()) == "Hant" ? " Traditional" : " Simplified";
    return name;
}

std::string Culture::Integer(std::int64_t number) const {
    UErrorCode error = U_ZERO_ERROR;
    return ToUtf8(formats->plain.formatInt(number, error).toTempString(error));
}

std::string Culture::Decimal(double number, int digits) const {
    UErrorCode error = U_ZERO_ERROR;
    // Makes a new formatter and leaves the shared one as it is. 1234.5 with two digits is 1234.50
    // in en-US and 1234,50 in de-DE.
    const auto format =
        formats->plain.precision(icu::number::Precision::fixedFraction(digits)).grouping(UNUM_GROUPING_OFF);
    return ToUtf8(format.formatDouble(number, error).toTempString(error));
}

std::string Culture::Currency(double amount) const {
    UErrorCode error = U_ZERO_ERROR;
    return ToUtf8(formats->amount.formatDouble(amount, error).toTempString(error));
}

std::string Culture::UpperCase(const std::string& text) const {
    // The locale matters: Turkish turns i into İ, others into I.
    return ToUtf8(icu::UnicodeString::fromUTF8(text).toUpper(formats->locale));
}

std::string Culture::LongDate(std::int64_t milliseconds) const {
    icu::UnicodeString text;
    return ToUtf8(formats->longDate->format(static_cast<UDate>(milliseconds), text));
}

std::string Culture::ShortDateAndTime(std::int64_t milliseconds) const {
    icu::UnicodeString text;
    return ToUtf8(formats->shortDateAndTime->format(static_cast<UDate>(milliseconds), text));
}

}  // namespace zandrel
