#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

namespace zandrel {

/// The picture of a decoration that a map calls by a number; empty where it looks as its kind does.
inline std::string DecorationPicture(int look) {
    constexpr std::array<std::string_view, 28> NAMES{
        "",     "fence",    "gravestone", "straw",        "campfire", "column", "shelf",
        "bed",  "well",     "statue",     "oven",         "old-oak",  "",       "cart",
        "tent", "windmill", "boat",       "market-stall", "fountain", "table",  "barrel",
        "",     "crate",    "",           "mushrooms",    "",         "bones",  "rug"};
    const auto place = static_cast<std::size_t>(look);
    if (place >= NAMES.size() || NAMES[place].empty()) return {};
    return "decorations/" + std::string(NAMES[place]);
}

}  // namespace zandrel
