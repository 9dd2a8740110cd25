#pragma once

#include <cmath>

#include "engine/scene/Vector2.h"

namespace zandrel {

/// In degrees, anticlockwise from the right.
inline float AngleOf(Vector2 direction) {
    constexpr float DEGREES_PER_RADIAN = 57.29578F;
    return std::atan2(direction.y, direction.x) * DEGREES_PER_RADIAN;
}

}  // namespace zandrel
