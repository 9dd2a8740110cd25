#pragma once

#include <algorithm>
#include <cmath>

#include "core/Rounding.h"

namespace zandrel::SharedMathExtensions {

// Numbers beyond the range of whole ones give its ends.

inline int FloorToInt(float value) {
    return RoundHalfToEven(std::floor(value));
}
inline int CeilToInt(float value) {
    return RoundHalfToEven(std::ceil(value));
}
inline bool IsInt(float value) {
    return std::trunc(value) == value;
}
inline bool IsApproximatelyEqual(float a, float b) {
    return std::abs(a - b) < 0.0001F;
}
/// Radians. The product of two unit vectors can lie a little beyond 1, where there is no angle.
inline float ACos(float cosine) {
    return static_cast<float>(std::acos(std::clamp(static_cast<double>(cosine), -1.0, 1.0)));
}

}  // namespace zandrel::SharedMathExtensions
