#pragma once

#include <string_view>
#include <vector>

namespace zandrel {

/// A language that the game is written in.
struct LumoLanguage {
    std::string_view name;  // also of its folder in content/texts
    /// The first one stands for a player whose country is not among them. One without a country stands for all that
    /// speak the language.
    std::vector<std::string_view> cultures;

    bool Covers(std::string_view culture) const;
};

}  // namespace zandrel
