#pragma once

#include <algorithm>

namespace zandrel {

/// How keys that were earned come home: one after the other, but no more than two seconds pass from the first to the
/// last, however many there are.
struct KeyFlight {
    explicit KeyFlight(int earned)
        : count(std::clamp(earned, 0, 40)),
          step(count > 1 ? std::min(0.2F, 2.0F / static_cast<float>(count - 1)) : 0) {}

    int count;
    float step;  // seconds between two of them

    /// So long numbers count, also those that change without any key.
    float Seconds() const { return count > 0 ? 1 + step * static_cast<float>(count - 1) : 3; }
};

}  // namespace zandrel
