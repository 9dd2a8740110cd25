#pragma once

#include <cstdint>

namespace zandrel {

/// Why the server sends a player away.
enum class DisconnectReason : std::int32_t {
    Uninitialized = 0,
    UnownedMetaItem = 1,
    MaxGameDuration = 2,
    PrivateRoomInactivity = 3,
};

}  // namespace zandrel
