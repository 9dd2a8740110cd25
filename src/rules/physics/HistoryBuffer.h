#pragma once

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <vector>

#include "rules/math/KessAABB.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

/// Where a body is and how it moves.
struct HistoryRecord {
    KessAABB aabb;
    KessVec2 position;
    KessVec2 facing{1, 0};
    KessVec2 linVelocity;   // units per second
    float angVelocity = 0;  // radians per second
};

/// A body's last states, as many as the buffer holds. It keeps its memory for the body's next life.
class HistoryBuffer {
public:
    /// Forgets everything; with no capacity it never remembers anything either.
    void Reset(std::size_t newCapacity) {
        data.clear();
        data.reserve(newCapacity);
        capacity = newCapacity;
        start = 0;
    }

    void Store(const HistoryRecord& record) {
        if (capacity == 0) return;
        if (data.size() < capacity) {
            data.push_back(record);
        } else {
            data[start] = record;
        }
        start = (start + 1) % capacity;
    }

    bool Empty() const { return data.empty(); }
    const std::vector<HistoryRecord>& Records() const { return data; }

    /// The state so many steps back, 0 for the last one stored. Beyond the oldest state the answer is a substitute, and
    /// `found` tells so.
    const HistoryRecord& Get(int stepsBack, bool& found) const {
        if (stepsBack < 0) throw std::out_of_range("HistoryBuffer: stepsBack is negative");
        if (data.empty()) throw std::logic_error("HistoryBuffer: nothing was stored");
        auto steps = static_cast<std::size_t>(stepsBack);
        if (data.size() < capacity) {
            found = steps < data.size();
            return found ? data[data.size() - 1 - steps] : data.back();
        }
        found = steps < capacity;
        steps = std::min(steps, capacity - 1);
        return data[(start + capacity - 1 - steps) % capacity];
    }

private:
    std::vector<HistoryRecord> data;
    std::size_t capacity = 0;
    std::size_t start = 0;
};

}  // namespace zandrel
