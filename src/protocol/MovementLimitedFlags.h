#pragma once

#include <cstdint>

namespace zandrel {

/// Why the server did not apply a movement command. Flags.
enum class MovementLimitedFlags : std::int32_t {
    None = 0,
    MaxPlayerCommandsPerUpdateExceeded = 1,
    MaxPlayerCommandTimeDifferenceExceeded = 2,
};

constexpr MovementLimitedFlags operator|(MovementLimitedFlags a, MovementLimitedFlags b) {
    return static_cast<MovementLimitedFlags>(static_cast<std::int32_t>(a) | static_cast<std::int32_t>(b));
}
constexpr MovementLimitedFlags& operator|=(MovementLimitedFlags& a, MovementLimitedFlags b) {
    return a = a | b;
}

}  // namespace zandrel
