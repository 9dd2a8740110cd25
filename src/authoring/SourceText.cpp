#include "authoring/SourceText.h"

#include <algorithm>

namespace zandrel {
namespace {

constexpr std::string_view BLANKS = " \t\r";

std::string_view WithoutComment(std::string_view line) {
    for (std::size_t at = line.find("//"); at != std::string_view::npos; at = line.find("//", at + 1)) {
        if (at == 0 || BLANKS.find(line[at - 1]) != std::string_view::npos) return line.substr(0, at);
    }
    return line;
}

}  // namespace

std::string_view Trim(std::string_view text) {
    const std::size_t first = text.find_first_not_of(BLANKS);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(BLANKS) - first + 1);
}

std::vector<std::string> SplitTrimmed(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(separator, start), text.size());
        pieces.emplace_back(Trim(text.substr(start, end - start)));
        start = end + 1;
    }
    return pieces;
}

std::vector<SourceLine> ReadLines(std::string_view text) {
    std::vector<SourceLine> lines;
    int number = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view line = Trim(WithoutComment(text.substr(start, end - start)));
        ++number;
        if (!line.empty()) lines.push_back({number, std::string(line)});
        start = end + 1;
    }
    return lines;
}

}  // namespace zandrel
