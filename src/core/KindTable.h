#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>
#include <stdexcept>
#include <utility>

namespace zandrel {

/// One row for each kind that differs from the rest. Kinds also come from the network, so every number may be asked
/// for: those without a row read as `Find` none and `[]` the default row. Kinds run from 0 to Capacity - 1.
template <class Kind, class Row, std::size_t Capacity = 160>
class KindTable {
public:
    constexpr KindTable(std::initializer_list<std::pair<Kind, Row>> list) {
        for (const auto& [kind, row] : list) {
            const auto place = static_cast<std::size_t>(kind);
            if (place >= Capacity || listed[place]) throw std::logic_error("a kind is listed twice or out of range");
            rows[place] = row;
            listed[place] = true;
        }
    }

    constexpr const Row* Find(Kind kind) const {
        const auto place = static_cast<std::size_t>(kind);
        return place < Capacity && listed[place] ? &rows[place] : nullptr;
    }
    constexpr const Row& operator[](Kind kind) const {
        const Row* row = Find(kind);
        return row ? *row : defaultRow;
    }

private:
    std::array<Row, Capacity> rows{};
    std::array<bool, Capacity> listed{};
    Row defaultRow{};
};

}  // namespace zandrel
