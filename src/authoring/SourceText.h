#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

struct SourceLine {
    int number = 0;
    std::string text;
};

/// The pieces between the separators, trimmed.
std::vector<std::string> SplitTrimmed(std::string_view text, char separator);

/// The lines that say something: trimmed, without comments (" // …") and without empty ones.
std::vector<SourceLine> ReadLines(std::string_view text);

}  // namespace zandrel
