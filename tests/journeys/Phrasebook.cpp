/*
 * Finds out whether a text on the screen is the translation of given English words. Both languages
 * are read from resource files into maps by id, so an English text leads to its id and from there
 * to the translation. Words with values in them are matched against the English texts as patterns;
 * the values found are translated in turn and put into the other text. IsSaid remembers the
 * results, since trying all texts is slow work to repeat.
 */
#include "Phrasebook.h"

#include <algorithm>
#include <cctype>
#include <regex>
#include <utility>

#include "core/Format.h"
#include "core/Text.h"
#include "hosting/ResourceFolder.h"

namespace zandrel {
namespace {

// Needs at least one character between the braces, so "{}" counts as plain text.
const std::regex TOKEN(R"(\{([^{}]+)\})");

std::string Quote(const std::string& text) {
    static const std::regex SPECIAL(R"([.^$|()\[\]{}*+?\\])");
    // In the replacement, "$&" is the character found and the backslash stands for itself: "Buy
    // this?" becomes "Buy this\?".
    return std::regex_replace(text, SPECIAL, R"(\$&)");
}

// Makes "(?:day|days)" of two forms. The group does not capture, so that FindTokens can count its
// values by the captures. Needs at least one form, since the first one opens the bracket.
std::string AnyOf(const std::vector<std::string_view>& forms) {
    std::string pattern;
    for (const std::string_view form : forms)
        pattern += (pattern.empty() ? "(?:" : "|") + Quote(std::string(form));
    return pattern + ")";
}

/// What stands in place of the tokens of a text; none when the words are another text.
std::map<std::string, std::string, std::less<>> FindTokens(const std::string& text, const std::string& words) {
    // For "{count} of {total}" the pattern is "(.+) of (.+)", and "3 of 5" gives count 3 and total
    // 5. A value has at least one character and takes as much as it can: "{a} {b}" splits "x y z"
    // into "x y" and "z".
    std::vector<std::string> names;
    std::string pattern;
    std::string rest = text;
    for (std::smatch found; std::regex_search(rest, found, TOKEN); rest = std::string(found.suffix())) {
        const std::string inBraces = found[1];
        const TextToken token(inBraces);
        pattern += Quote(found.prefix()) + (token.forms.empty() ? "(.+)" : AnyOf(token.forms));
        if (token.forms.empty()) names.emplace_back(token.name);
    }
    std::smatch values;
    if (!std::regex_match(words, values, std::regex(pattern + Quote(rest)))) return {};
    std::map<std::string, std::string, std::less<>> tokens;
    // Capture 0 is the whole match, so the values start at 1. A name that occurs twice keeps its
    // last value.
    for (std::size_t i = 0; i < names.size(); ++i)
        tokens[names[i]] = values[i + 1];
    return tokens;
}

/// Otherwise it says nothing by itself, such as "{count}".
bool HasWordsAndTokens(const std::string& text) {
    // "{count} left" passes, as " left" remains; "{count}/{total}" does not, as "/" has no letter.
    static const std::regex VALUE(R"(\{\w+\})");
    const std::string words = std::regex_replace(text, VALUE, "");
    return words.size() < text.size() &&
           std::any_of(words.begin(), words.end(), [](unsigned char letter) { return std::isalpha(letter) != 0; });
}

}  // namespace

// Read gets the member, since the parameter has been moved from by then. This relies on language
// being declared before the members that are made from it.
Phrasebook::Phrasebook(std::string spokenLanguage)
    : language(std::move(spokenLanguage)), english(Read("English")), translated(Read(language)) {}

Phrasebook::Texts Phrasebook::Read(std::string_view language) {
    constexpr std::string_view SEPARATOR = " = ";
    Texts texts;
    const ResourceFolder resources(BUILD_FOLDER "/data/Resources");
    // A file that cannot be read counts as empty and gives no texts.
    const std::string file = resources.Read(Format("Texts/{0}.txt", language)).value_or("");
    for (const std::string_view line : Split(file, '\n')) {
        // Splits at the first separator, so "a = b = c" has the id "a" and the text "b = c". Lines
        // without one are skipped, and of two lines with the same id the first stays.
        const std::size_t separator = line.find(SEPARATOR);
        if (separator != std::string_view::npos)
            texts.emplace(line.substr(0, separator), line.substr(separator + SEPARATOR.size()));
    }
    return texts;
}

std::vector<std::string> Phrasebook::Translate(const std::string& words) const {
    // The words themselves come first, so the result is never empty and Fill can take its last
    // element.
    std::vector<std::string> found{words};
    for (const auto& [id, text] : english) {
        const auto translation = translated.find(id);
        if (translation == translated.end()) continue;
        if (text == words) found.push_back(translation->second);
        // A bare "{count}" would match any line of words, and Fill would then translate the very
        // same words again without end.
        if (!HasWordsAndTokens(text)) continue;
        const Texts values = FindTokens(text, words);
        if (!values.empty()) found.push_back(Fill(translation->second, values));
    }
    return found;
}

std::string Phrasebook::Fill(const std::string& text, const Texts& values) const {
    std::string filled;
    std::string rest = text;
    for (std::smatch found; std::regex_search(rest, found, TOKEN); rest = std::string(found.suffix())) {
        const std::string inBraces = found[1];
        const TextToken token(inBraces);
        // Relies on values holding the name of each token in the text, so a translation may use no
        // token that its English text lacks.
        const std::string& value = values.find(token.name)->second;
        filled += found.prefix();
        filled += token.forms.empty() ? Translate(value).back() : token.FormFor(value, countedForms);
    }
    return filled + rest;
}

bool Phrasebook::IsSaid(std::string_view shown, std::string_view words) const {
    // Equal words need no lookup, and in English nothing else can be right.
    if (shown == words || language == "English") return shown == words;
    auto translations = known.find(words);
    if (translations == known.end()) {
        std::string key(words);
        translations = known.emplace(key, Translate(key)).first;
    }
    return std::find(translations->second.begin(), translations->second.end(), shown) != translations->second.end();
}

}  // namespace zandrel
