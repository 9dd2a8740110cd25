/*
 * Reduces names to forms in which those that look alike become equal, with the help of ICU. A Look
 * holds such forms for comparing two names, while NamesThatLookLike spells a name in other ways,
 * so that word lists can be searched for each. Both start from the normalised text. If ICU reports
 * a failure, the helpers go on with the text they were given.
 */
#include "backend/accounts/LookAlikes.h"

#include <cstdint>
#include <string_view>
#include <unicode/locid.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/uspoof.h>

#include "core/Text.h"

namespace zandrel {

namespace {

using icu::UnicodeString;

/// With one form for each letter, however wide or composed it is.
UnicodeString Normalise(const std::string& text) {
    UErrorCode status = U_ZERO_ERROR;
    const icu::Normalizer2* normalizer = icu::Normalizer2::getNFKCInstance(status);
    const UnicodeString whole = UnicodeString::fromUTF8(text);
    const UnicodeString normal = U_SUCCESS(status) ? normalizer->normalize(whole, status) : whole;
    return U_SUCCESS(status) ? normal : whole;
}

std::string ToText(const UnicodeString& letters) {
    std::string text;
    letters.toUTF8String(text);
    return text;
}

/// The same for all texts that look alike.
UnicodeString SkeletonOf(const UnicodeString& text) {
    // The checker is opened once and kept. If that failed, each call starts from the failed
    // status, on which ICU does nothing, and the text comes back as it was.
    static UErrorCode opening = U_ZERO_ERROR;
    static const USpoofChecker* const checker = uspoof_open(&opening);
    UErrorCode status = opening;
    UnicodeString skeleton;
    uspoof_getSkeletonUnicodeString(checker, 0, text, skeleton, &status);
    return U_SUCCESS(status) ? skeleton : text;
}

/// Letters without what stands above them, below them or through them: "Ï" and "ƒ" as "I" and "f".
UnicodeString WithoutMarks(const UnicodeString& text) {
    const auto isMark = [](char16_t sign) { return sign >= u'\u0300' && sign <= u'\u036F'; };
    UErrorCode status = U_ZERO_ERROR;
    const icu::Normalizer2* divider = icu::Normalizer2::getNFDInstance(status);
    UnicodeString plain;
    // Goes by code points, so that a surrogate pair is not cut in two.
    for (std::int32_t at = 0; at < text.length(); at = text.moveIndex32(at, 1)) {
        const UnicodeString letter(text.char32At(at));
        UnicodeString parts = U_SUCCESS(status) ? divider->normalize(letter, status) : letter;
        // A stroke through a letter is not split off by normalising, so the skeleton is tried
        // next. It counts only if a mark follows its first sign; otherwise the letter itself is
        // kept.
        if (parts == letter) parts = SkeletonOf(letter);
        plain += parts.length() > 1 && isMark(parts[1]) ? UnicodeString(parts[0]) : letter;
    }
    return plain;
}

/// With these letters in place of the digits from 0 to 9. Before other letters they are capitals, which begin a word:
/// "Big5hit" is "BigShit", but "Max455" ends with a number.
UnicodeString WithoutDigits(UnicodeString text, std::u16string_view letters) {
    // Going backwards shows whether only digits follow. With e for 3 and t for 7, "h3llo" becomes
    // "hEllo" and "Neo37" becomes "Neoet".
    bool isEnd = true;
    for (std::int32_t at = text.length() - 1; at >= 0; --at) {
        const bool isDigit = text[at] >= u'0' && text[at] <= u'9';
        isEnd = isEnd && isDigit;
        if (!isDigit) continue;
        // There must be ten letters of one UTF-16 unit each. A digit that stands for itself stays
        // as it is.
        const char16_t letter = letters[static_cast<std::size_t>(text[at] - u'0')];
        text.setCharAt(at, isEnd ? letter : static_cast<char16_t>(u_toupper(letter)));
    }
    return text;
}

}  // namespace

// Case is changed before the skeleton is taken, since a skeleton depends on it. The root locale
// keeps capitals the same on every machine. The last form is made from asWritten, which has to be
// declared before it.
Look::Look(const std::string& name)
    : inSmallLetters(ToText(SkeletonOf(Normalise(name).foldCase()))),
      inCapitals(ToText(SkeletonOf(Normalise(name).toUpper(icu::Locale::getRoot())))),
      asWritten(ToText(SkeletonOf(Normalise(name)))),
      asRead(FoldCase(asWritten)) {}

// A capital I is like a small L, so what letters look like depends on their case.
bool Look::IsLike(const Look& other) const {
    // Not symmetric: "ADMlN" with a small L is like "Admin", whose capitals have the same
    // skeleton, but only if "Admin" is the other one.
    return other.inSmallLetters == inSmallLetters || other.inCapitals == asWritten || other.asRead == asRead;
}

std::vector<std::string> NamesThatLookLike(const std::string& name) {
    struct Twins {
        std::string_view latin;
        std::string_view cyrillic;
        std::string_view greek;
    };
    // An empty text means that the script has no twin here, and the letter is left as it is.
    static constexpr Twins TWINS[] = {
        {"A", "А", "Α"}, {"B", "В", "Β"}, {"C", "С", ""},  {"E", "Е", "Ε"}, {"H", "Н", "Η"}, {"I", "І", "Ι"},
        {"J", "Ј", ""},  {"K", "К", "Κ"}, {"M", "М", "Μ"}, {"N", "", "Ν"},  {"O", "О", "Ο"}, {"P", "Р", "Ρ"},
        {"S", "Ѕ", ""},  {"T", "Т", "Τ"}, {"X", "Х", "Χ"}, {"Y", "", "Υ"},  {"Z", "", "Ζ"},  {"a", "а", "α"},
        {"c", "с", ""},  {"e", "е", "ε"}, {"i", "і", "ι"}, {"j", "ј", ""},  {"k", "", "κ"},  {"o", "о", "ο"},
        {"p", "р", "ρ"}, {"s", "ѕ", ""},  {"t", "", "τ"},  {"u", "", "υ"},  {"v", "", "ν"},  {"x", "х", "χ"},
        {"y", "у", "γ"},
    };
    const std::string normal = ToText(Normalise(name));
    const auto writeIn = [&normal](std::string_view Twins::*script) {
        std::string written = normal;
        for (const Twins& twins : TWINS) {
            for (const std::string_view letter : {twins.latin, twins.cyrillic, twins.greek}) {
                const std::string_view wanted = twins.*script;
                // An empty letter would be found everywhere and the loop below would not end; an
                // empty replacement would delete letters.
                if (letter.empty() || wanted.empty() || letter == wanted) continue;
                for (std::size_t at = 0; (at = written.find(letter, at)) != std::string::npos; at += wanted.size())
                    written.replace(at, letter.size(), wanted);
            }
        }
        return written;
    };
    // Mixed scripts are brought into one first, so that the digits can then be read as letters of
    // that script.
    const std::string latin = writeIn(&Twins::latin);
    const std::string cyrillic = writeIn(&Twins::cyrillic);
    const auto read = [](const std::string& written, std::u16string_view digits) {
        return ToText(WithoutDigits(WithoutMarks(UnicodeString::fromUTF8(written)), digits));
    };
    // Some of the six may be equal. "b1t" is read as both "bIt" and "bLt".
    return {normal,
            latin,
            cyrillic,
            read(latin, u"oi2eas6tbg"),  // 1 stands for two letters
            read(latin, u"ol2eas6tbg"),
            read(cyrillic, u"о12зч5б789")};
}

}  // namespace zandrel
