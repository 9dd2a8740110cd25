#pragma once

#include <cstdint>

namespace zandrel {

/// The facing of a placed object in eighth turns.
enum class RotationEnum : std::int32_t {
    ZERO = 0,
    PI_1_4 = 1,
    PI_1_2 = 2,
    PI_3_4 = 3,
    PI = 4,
    MINUS_PI_1_4 = 5,
    MINUS_PI_1_2 = 6,
    MINUS_PI_3_4 = 7,
};

}  // namespace zandrel
