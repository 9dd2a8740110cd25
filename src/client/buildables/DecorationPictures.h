#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

namespace zandrel {

/// By the numbers with which maps call them; empty where a decoration looks as its kind does.
inline constexpr std::array<std::string_view, 28> DECORATION_NAMES{
    "",       "fence",   "gravestone", "straw", "campfire",  "column",   "shelf", "bed",          "well",     "statue",
    "oven",   "old-oak", "",           "cart",  "tent",      "windmill", "boat",  "market-stall", "fountain", "table",
    "barrel", "",        "crate",      "",      "mushrooms", "",         "bones", "rug"};

/// Empty for a number without a name.
inline std::string DecorationPicture(int look) {
    const auto place = static_cast<std::size_t>(look);
    if (place >= DECORATION_NAMES.size() || DECORATION_NAMES[place].empty()) return {};
    return "decorations/" + std::string(DECORATION_NAMES[place]);
}

}  // namespace zandrel
