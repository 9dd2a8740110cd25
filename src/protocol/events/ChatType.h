#pragma once

#include <cstdint>

namespace zandrel {

/// The phrases of the quick chat.
enum class ChatType : std::int32_t {
    UNINITIALIZED = 0,
    FOLLOW_ME = 7,
    NICELY_DONE = 8,
    TEAM_UP = 9,
    YOURE_WELCOME = 10,
    THANK_YOU = 11,
    SURE = 12,
    NO_THANKS = 13,
    DEFEND = 14,
    GOOD_GAME = 15,
    OVER_HERE = 16,
    WATCH_OUT = 17,
};

}  // namespace zandrel
