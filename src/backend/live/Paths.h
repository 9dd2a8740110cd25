#pragma once

#include <string>
#include <string_view>

namespace zandrel {

// Where clients find things among the values by path.

inline constexpr std::string_view MESSAGES = "messages/";
inline constexpr std::string_view PRESENCE = "connection_status/";
/// For the backend alone: UTC milliseconds, which outlive the program as presence does not.
inline constexpr std::string_view LAST_SEEN = "last_seen/";
inline constexpr std::string_view CHAT = "chat/";
inline constexpr std::string_view TEAMS = "team_lobby_data/";

inline std::string PathOf(std::string_view place, const std::string& id) {
    return std::string(place) + id;
}

}  // namespace zandrel
