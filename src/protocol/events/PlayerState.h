#pragma once

#include <cstdint>

namespace zandrel {

/// The life state of a player.
enum class PlayerState : std::int32_t {
    UNINITIALIZED = 0,
    ALIVE = 1,
    DEAD = 2,
    FOLLOW_PLAYER = 3,  // dead, and watching another player
    DEMO_MODE = 4,
    CHOOSING_SPAWN = 5,
    SPAWNING = 6,
    WAITING_RESPAWN = 7,
    RESPAWNING = 8,
    SPECTATING = 9,  // without a body
};

}  // namespace zandrel
