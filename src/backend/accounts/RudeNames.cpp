#include "backend/accounts/RudeNames.h"

#include "core/Text.h"
#include "hosting/RudeWords.h"

namespace zandrel {

namespace {

/// "BigWord99" as "Big Word ".
std::string WithBlanks(const std::string& name) {
    static const TextPattern seam("(?-i:(?<=\\p{Ll})(?=\\p{Lu}))|\\p{Nd}+");
    return seam.Replace(name, " ");
}

}  // namespace

const TextPattern& RudeNames::WordsOf(const std::string& language) {
    auto words = wordsByLanguage.find(language);
    if (words == wordsByLanguage.end()) {
        words = wordsByLanguage.emplace(language, ReadRudeWords(resources, language)).first;
    }
    return words->second;
}

bool RudeNames::Contains(const std::string& name, const std::string& language) {
    const TextPattern& words = WordsOf(language);
    return words.IsIn(name) || words.IsIn(WithBlanks(name));
}

std::string RudeNames::Clean(const std::string& text, const std::string& language) {
    return WordsOf(language).Replace(OneLine(text), "***");
}

std::string OneLine(const std::string& text) {
    static const TextPattern breaks("[\\p{Cc}\\p{Zl}\\p{Zp}]");
    return std::string(Trim(WithoutHiddenSigns(breaks.Replace(text, " "))));
}

}  // namespace zandrel
