#pragma once

#include <string_view>

namespace zandrel {

// How the names begin under which a server keeps teams that players have brought along.

inline constexpr std::string_view SOLO_TEAM = "__SOLO__";  // and the id of the only player
inline constexpr std::string_view NAMED_TEAM = "__TEAM__";

}  // namespace zandrel
