#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "schema/Types.h"

namespace zandrel {

/// Statistics by number, in the order in which an object got them. Absent and 0 differ. Numbers beyond the known
/// statistics, which can come from the network, are ignored.
class StatisticMap {
public:
    bool Has(StatisticType statistic) const { return IsKnown(statistic) && present[Place(statistic)]; }
    float Get(StatisticType statistic, float absent) const {
        return Has(statistic) ? values[Place(statistic)] : absent;
    }
    void Set(StatisticType statistic, float value) {
        if (!IsKnown(statistic)) return;
        if (!present[Place(statistic)]) {
            present[Place(statistic)] = true;
            order[count++] = static_cast<std::uint16_t>(statistic);
        }
        values[Place(statistic)] = value;
    }
    void Clear() {
        present = {};
        count = 0;
    }
    std::size_t Size() const { return count; }
    StatisticType At(std::size_t index) const { return static_cast<StatisticType>(order[index]); }

private:
    static constexpr std::size_t CAPACITY = ::Statistics::StatisticType_ARRAYSIZE;

    static std::size_t Place(StatisticType statistic) { return static_cast<std::size_t>(statistic); }
    static bool IsKnown(StatisticType statistic) { return Place(statistic) < CAPACITY; }

    std::array<float, CAPACITY> values{};
    std::array<bool, CAPACITY> present{};
    std::array<std::uint16_t, CAPACITY> order{};
    std::size_t count = 0;
};

}  // namespace zandrel
