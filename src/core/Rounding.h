#pragma once

#include <cmath>
#include <limits>

namespace zandrel {

/// The nearest whole number, halves to the even one. This is how positions become cells on client and server alike.
/// Numbers beyond the range give its ends; what is no number gives the lowest, which no grid contains.
inline int RoundHalfToEven(double value) {
    constexpr double LOWEST = std::numeric_limits<int>::min();
    constexpr double HIGHEST = std::numeric_limits<int>::max();
    if (!(value > LOWEST)) return std::numeric_limits<int>::min();
    if (value >= HIGHEST) return std::numeric_limits<int>::max();
    return static_cast<int>(std::nearbyint(value));
}

}  // namespace zandrel
