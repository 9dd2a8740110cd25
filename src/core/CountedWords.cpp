/*
 * Chooses the form of a word that goes with a number, by the plural rules of ICU. `CountedForms`
 * collects the kinds of plural that 1, 2 and 5 have in a language and turns a number into a place
 * among them; `TextToken` takes a placeholder apart and picks its form by that place.
 */
#include "core/CountedWords.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <unicode/locid.h>
#include <unicode/plurrule.h>

#include "core/Text.h"

namespace zandrel {

namespace {

icu::Locale LocaleOf(std::string_view language) {
    for (const char* const* code = icu::Locale::getISOLanguages(); *code; ++code) {
        icu::UnicodeString name;
        std::string known;
        icu::Locale(*code).getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(known);
        if (known == language) return icu::Locale(*code);
    }
    return icu::Locale::getEnglish();
}

}  // namespace

struct CountedForms::Rules {
    explicit Rules(std::string_view language) {
        UErrorCode error = U_ZERO_ERROR;
        plurals.reset(icu::PluralRules::forLocale(LocaleOf(language), error));
        if (U_FAILURE(error) || !plurals) throw std::runtime_error("the library of languages has no data");
        for (const int example : {1, 2, 5}) {
            // English gives one, other, other and so has two kinds; Russian gives one, few, many
            // and so has three.
            const icu::UnicodeString kind = plurals->select(example);
            if (std::ranges::find(kinds, kind) == kinds.end()) kinds.push_back(kind);
        }
    }

    std::unique_ptr<icu::PluralRules> plurals;
    std::vector<icu::UnicodeString> kinds;
};

CountedForms::CountedForms(std::string_view language)
    : rules(std::make_shared<const Rules>(language)), number(rules->kinds.size()) {}

std::size_t CountedForms::IndexFor(int count) const {
    const auto found = std::ranges::find(rules->kinds, rules->plurals->select(count));
    // Spanish has a kind of its own for millions, whose words are those after other large numbers.
    return std::min<std::size_t>(found - rules->kinds.begin(), number - 1);
}

// "count:match|matches" gives the name "count" and the forms "match" and "matches". All are views,
// so the text has to outlive the token.
TextToken::TextToken(std::string_view inBraces) : name(inBraces.substr(0, inBraces.find(':'))) {
    if (name.size() < inBraces.size()) forms = Split(inBraces.substr(name.size() + 1), '|');
}

std::string_view TextToken::FormFor(std::string_view shown, const CountedForms& language) const {
    // Group marks fall away, so "1,234" counts as 1234, and a text without digits counts as 0. The
    // token must have at least one form.
    std::string digits;
    std::ranges::copy_if(shown, std::back_inserter(digits), [](char letter) { return letter >= '0' && letter <= '9'; });
    return forms[std::min(language.IndexFor(ParseNumber<int>(digits).value_or(0)), forms.size() - 1)];
}

}  // namespace zandrel
