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

const std::regex TOKEN(R"(\{(\w+)\})");

std::string Quote(const std::string& text) {
    static const std::regex SPECIAL(R"([.^$|()\[\]{}*+?\\])");
    return std::regex_replace(text, SPECIAL, R"(\$&)");
}

/// What stands in place of the tokens of a text; none when the words are another text.
std::vector<std::pair<std::string, std::string>> FindTokens(const std::string& text, const std::string& words) {
    std::vector<std::pair<std::string, std::string>> tokens;
    std::string pattern;
    std::string rest = text;
    for (std::smatch token; std::regex_search(rest, token, TOKEN); rest = std::string(token.suffix())) {
        pattern += Quote(token.prefix()) + "(.+)";
        tokens.emplace_back(token[0], "");
    }
    std::smatch values;
    if (!std::regex_match(words, values, std::regex(pattern + Quote(rest)))) return {};
    for (std::size_t i = 0; i < tokens.size(); ++i)
        tokens[i].second = values[i + 1];
    return tokens;
}

/// Otherwise it says nothing by itself, such as "{count}".
bool HasWordsAndTokens(const std::string& text) {
    const std::string words = std::regex_replace(text, TOKEN, "");
    return words.size() < text.size() &&
           std::any_of(words.begin(), words.end(), [](unsigned char letter) { return std::isalpha(letter) != 0; });
}

}  // namespace

Phrasebook::Phrasebook(std::string spokenLanguage)
    : language(std::move(spokenLanguage)), english(Read("English")), translated(Read(language)) {}

Phrasebook::Texts Phrasebook::Read(std::string_view language) {
    constexpr std::string_view SEPARATOR = " = ";
    Texts texts;
    const ResourceFolder resources(BUILD_FOLDER "/data/Resources");
    const std::string file = resources.Read(Format("Texts/{0}.txt", language)).value_or("");
    for (const std::string_view line : Split(file, '\n')) {
        const std::size_t separator = line.find(SEPARATOR);
        if (separator != std::string_view::npos)
            texts.emplace(line.substr(0, separator), line.substr(separator + SEPARATOR.size()));
    }
    return texts;
}

std::vector<std::string> Phrasebook::Translate(const std::string& words) const {
    std::vector<std::string> found{words};
    for (const auto& [id, text] : english) {
        const auto translation = translated.find(id);
        if (translation == translated.end()) continue;
        if (text == words) found.push_back(translation->second);
        if (!HasWordsAndTokens(text)) continue;
        const auto tokens = FindTokens(text, words);
        if (tokens.empty()) continue;
        std::string whole = translation->second;
        for (const auto& [token, value] : tokens) {
            const std::size_t at = whole.find(token);
            if (at != std::string::npos) whole.replace(at, token.size(), Translate(value).back());
        }
        found.push_back(whole);
    }
    return found;
}

bool Phrasebook::IsSaid(std::string_view shown, std::string_view words) const {
    if (shown == words || language == "English") return shown == words;
    auto translations = known.find(words);
    if (translations == known.end()) {
        std::string key(words);
        translations = known.emplace(key, Translate(key)).first;
    }
    return std::find(translations->second.begin(), translations->second.end(), shown) != translations->second.end();
}

}  // namespace zandrel
