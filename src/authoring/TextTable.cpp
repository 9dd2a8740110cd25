/*
 * Reads the texts of one language, checks them and writes them out for the game. Read fills the
 * table and reports faults with their place, yet goes on to the next line; CompareWith then holds
 * a translation against the original, so both tables must have been read by then. Tokens finds
 * what stands in braces for both steps, and ToGameFile writes the entries back in the form that
 * Read accepts.
 */
#include "authoring/TextTable.h"

#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "authoring/SourceText.h"
#include "core/Format.h"
#include "core/Text.h"

namespace zandrel {
namespace {

constexpr std::string_view SEPARATOR = " = ";
constexpr std::size_t LONGEST_TEXT = 4000;

/// What stands in braces, or none when the braces do not pair.
std::optional<std::vector<TextToken>> Tokens(std::string_view text) {
    std::vector<TextToken> tokens;
    std::size_t open = std::string::npos;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '{') {
            // Braces do not nest: "{a{b}" gives none, while "{a} of {b}" gives a and b.
            if (open != std::string::npos) return std::nullopt;
            open = at + 1;
        } else if (text[at] == '}') {
            // Refuses a closing brace without an opening one, and "{}" with nothing inside.
            if (open == std::string::npos || open == at) return std::nullopt;
            tokens.emplace_back(text.substr(open, at - open));
            open = std::string::npos;
        }
    }
    if (open != std::string::npos) return std::nullopt;
    return tokens;
}

// As a set, so that a translation may reorder or repeat its tokens. It holds views, so keep the
// tokens while it is in use.
std::set<std::string_view> Names(const std::vector<TextToken>& tokens) {
    std::set<std::string_view> names;
    for (const TextToken& token : tokens)
        names.insert(token.name);
    return names;
}

std::string Listed(const std::set<std::string_view>& names) {
    std::string list;
    for (const std::string_view name : names)
        list.append(list.empty() ? "{" : ", {").append(name).append("}");
    return list.empty() ? "no tokens" : list;
}

}  // namespace

void TextTable::Read(const std::string& file, const std::string& text, Problems& problems) {
    for (const SourceLine& line : ReadLines(text)) {
        const Place place{file, line.number};
        // The first separator counts, so a text may contain " = " itself. The line is already
        // trimmed, so an id without a text ends in " =" and is reported as malformed.
        const std::size_t separator = line.text.find(SEPARATOR);
        if (separator == std::string::npos) {
            problems.Add(place, "a text is written as 'id = text'");
            continue;
        }
        const std::string id(Trim(line.text.substr(0, separator)));
        const std::string words(Trim(line.text.substr(separator + SEPARATOR.size())));
        if (words.size() > LONGEST_TEXT) problems.Add(place, Format("a text has at most {0} bytes", LONGEST_TEXT));
        const auto tokens = Tokens(words);
        if (!tokens) problems.Add(place, "the braces of " + id + " do not pair");
        // Braces that do not pair leave no tokens to check here.
        for (const TextToken& token : tokens.value_or(std::vector<TextToken>())) {
            // A token without forms is a plain value; otherwise there must be one form for each
            // that the language counts with.
            if (token.forms.empty() || token.forms.size() == countedForms.Number()) continue;
            problems.Add(place, Format("{{{0}}} of {1} needs {2} forms in {3}, not {4}", token.name, id,
                                       countedForms.Number(), language, token.forms.size()));
        }
        // A text with faults is kept too, so that CompareWith does not also call it missing. For a
        // repeated id the first text stays, and the report names its place.
        const auto [entry, isNew] = entries.emplace(id, Entry{words, place});
        if (!isNew) problems.Add(place, id + " is already written at " + entry->second.place.ToString());
    }
}

void TextTable::CompareWith(const TextTable& original, Problems& problems) const {
    for (const auto& [id, entry] : original.entries) {
        // A missing text has no place in this language, so the report points to the original.
        if (!entries.contains(id)) problems.Add(entry.place, language + " has no text " + id);
    }
    for (const auto& [id, entry] : entries) {
        const auto source = original.entries.find(id);
        if (source == original.entries.end()) {
            problems.Add(entry.place, original.language + " has no text " + id);
            continue;
        }
        const auto tokens = Tokens(entry.text);
        const auto expected = Tokens(source->second.text);
        // Read has already reported braces that do not pair, so such texts are passed over.
        if (tokens && expected && Names(*tokens) != Names(*expected)) {
            problems.Add(entry.place, id + " has " + Listed(Names(*tokens)) + ", but " + original.language + " has " +
                                          Listed(Names(*expected)));
        }
    }
}

std::string TextTable::ToGameFile() const {
    std::string file;
    // The map is sorted by id, so the order in the source files does not change the output.
    for (const auto& [id, entry] : entries)
        file.append(id).append(SEPARATOR).append(entry.text).append("\n");
    return file;
}

}  // namespace zandrel
