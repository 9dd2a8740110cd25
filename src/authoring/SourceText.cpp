/*
 * Cuts source text into trimmed pieces or into numbered lines without comments, for the readers of
 * content files.
 */
#include "authoring/SourceText.h"

#include "core/Text.h"

namespace zandrel {
namespace {

std::string_view WithoutComment(std::string_view line) {
    // Only slashes at the start or after a blank begin a comment, so "a//b" stays whole.
    for (std::size_t at = line.find("//"); at != std::string_view::npos; at = line.find("//", at + 1)) {
        if (at == 0 || line[at - 1] == ' ' || line[at - 1] == '\t') return line.substr(0, at);
    }
    return line;
}

}  // namespace

std::vector<std::string> SplitTrimmed(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (const std::string_view piece : Split(text, separator))
        pieces.emplace_back(Trim(piece));
    return pieces;
}

std::vector<SourceLine> ReadLines(std::string_view text) {
    std::vector<SourceLine> lines;
    int number = 0;
    for (const std::string_view whole : Split(text, '\n')) {
        // Counted before empty lines are dropped, so that reports name the line in the file.
        ++number;
        const std::string_view line = Trim(WithoutComment(whole));
        if (!line.empty()) lines.push_back({number, std::string(line)});
    }
    return lines;
}

}  // namespace zandrel
