#pragma once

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
/// Radians.
inline float ACos(float cosine) {
    return static_cast<float>(std::acos(static_cast<double>(cosine)));
}

}  // namespace zandrel::SharedMathExtensions
