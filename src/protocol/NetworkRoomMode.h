#pragma once

#include <cstdint>

namespace zandrel {

/// The modes that a room can be opened in. Their numbers are not those of NetworkGameMode.
enum class NetworkRoomMode : std::int32_t {
    UNINITIALIZED = 0,
    ROYALE_MODE = 1,
    HOLD_THE_GOLD = 2,
    ROYALE_TRAINING = 3,
    GOLD_TRAINING = 4,
    DEFENSE = 5,
    TUTORIAL = 6,
    RVB = 7,
    WAR = 8,
};

}  // namespace zandrel
