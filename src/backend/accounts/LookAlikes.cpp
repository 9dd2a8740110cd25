#include "backend/accounts/LookAlikes.h"

#include <string_view>
#include <unicode/normalizer2.h>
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
std::string SkeletonOf(const UnicodeString& text) {
    static UErrorCode opening = U_ZERO_ERROR;
    static const USpoofChecker* const checker = uspoof_open(&opening);
    UErrorCode status = opening;
    UnicodeString skeleton;
    uspoof_getSkeletonUnicodeString(checker, 0, text, skeleton, &status);
    return ToText(U_SUCCESS(status) ? skeleton : text);
}

}  // namespace

Look::Look(const std::string& name)
    : inSmallLetters(SkeletonOf(Normalise(name).foldCase())),
      inCapitals(SkeletonOf(Normalise(name).toUpper())),
      asWritten(SkeletonOf(Normalise(name))),
      asRead(FoldCase(asWritten)) {}

// A capital I is like a small L, so what letters look like depends on their case.
bool Look::IsLike(const Look& other) const {
    return other.inSmallLetters == inSmallLetters || other.inCapitals == asWritten || other.asRead == asRead;
}

std::vector<std::string> NamesThatLookLike(const std::string& name) {
    struct Twins {
        std::string_view latin;
        std::string_view cyrillic;
        std::string_view greek;
    };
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
                if (letter.empty() || wanted.empty() || letter == wanted) continue;
                for (std::size_t at = 0; (at = written.find(letter, at)) != std::string::npos; at += wanted.size())
                    written.replace(at, letter.size(), wanted);
            }
        }
        return written;
    };
    return {normal, writeIn(&Twins::latin), writeIn(&Twins::cyrillic)};
}

}  // namespace zandrel
