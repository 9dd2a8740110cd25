/*
 * Builds text patterns from word files in the resource folder. A table maps language names to file
 * codes; one function reads the list of a single language and falls back on English, the other
 * joins the lists of the whole table.
 */
#include "hosting/RudeWords.h"

#include <optional>
#include <string>

#include "hosting/ResourceFolder.h"

namespace zandrel {

namespace {

struct WordList {
    std::string_view language;
    std::string_view code;
};
constexpr WordList LISTS[] = {
    {"English", "ENUK"},
    {"German", "DE"},
    {"French", "FR"},
    {"Spanish", "ES"},
    {"Italian", "IT"},
    {"Portuguese", "PTBR"},
    {"Portuguese", "PT"},
    {"Dutch", "NL"},
    {"Polish", "PL"},
    {"Romanian", "RO"},
    {"Russian", "RU"},
    {"Ukrainian", "UK"},
    {"Turkish", "TR"},
    {"Japanese", "JP"},
    {"Korean", "KO"},
    {"Chinese Simplified", "ZHS"},
    {"Chinese Traditional", "ZHT"},
};

std::optional<std::string> Read(const ResourceFolder& resources, const WordList& list) {
    return resources.Read("Words/profanity" + std::string(list.code) + ".txt");
}

std::optional<std::string> Read(const ResourceFolder& resources, std::string_view language) {
    for (const WordList& list : LISTS) {
        if (list.language != language) continue;
        // A language may stand in the table twice, and the first file that can be read wins:
        // Portuguese takes PTBR, and PT only without it.
        if (auto lines = Read(resources, list)) return lines;
    }
    return std::nullopt;
}

}  // namespace

TextPattern ReadRudeWords(const ResourceFolder& resources, std::string_view language) {
    std::optional<std::string> lines = Read(resources, language);
    if (!lines) lines = Read(resources, "English");
    return TextPattern::FromLines(lines.value_or(""));
}

TextPattern ReadAllRudeWords(const ResourceFolder& resources) {
    std::string lines;
    // The line break keeps the last word of one list from running into the first of the next.
    for (const WordList& list : LISTS)
        lines += Read(resources, list).value_or("") + "\n";
    return TextPattern::FromLines(lines);
}

}  // namespace zandrel
