/*
 * Numbers the answers that TeamResponseEvent gives to founding, joining or leaving a team.
 */
#pragma once

#include <cstdint>

namespace zandrel {

enum class TeamResponse : std::int32_t {
    UNINITIALIZED = 0,
    CREATE_SUCCESSFUL = 1,
    JOIN_SUCCESSFUL = 2,
    WRONG_PASSWORD = 3,
    TEAM_FULL = 4,
    LEAVE_SUCCESSFUL = 5,
};

}  // namespace zandrel
