#pragma once

#include <cstddef>
#include <iterator>
#include <type_traits>

#include "core/Names.h"

namespace zandrel {

/// What a `CompleteTable` is at run time. As with `NumberedRows`, it does not name the list.
template <class Kind, class Row>
class RowsInOrder {
public:
    template <class List>
    consteval explicit RowsInOrder(const List& list) : rows(std::data(list)), numRows(std::size(list)) {}

    constexpr const Row& operator[](Kind kind) const {
        const auto place = static_cast<std::size_t>(kind);
        return rows[place < numRows ? place : 0];
    }

private:
    const Row* rows;
    std::size_t numRows;
};

/// Never defined, so that the line of the compiler's error names the enumerator.
template <auto KIND>
struct NoRowInItsPlaceFor;

/// Answers from a list with one row for each enumerator, in their order; `KIND_OF` is the field that says whose row it
/// is. The build ends at an enumerator without a row, and the compiler names it. Kinds also come from the network: a
/// number without an enumerator reads as the first row.
template <const auto& ROWS, auto KIND_OF>
class CompleteTable
    : public RowsInOrder<std::remove_cvref_t<decltype(ROWS[0].*KIND_OF)>, std::remove_cvref_t<decltype(ROWS[0])>> {
    using Kind = std::remove_cvref_t<decltype(ROWS[0].*KIND_OF)>;

public:
    consteval CompleteTable() : CompleteTable::RowsInOrder(ROWS) {
        if constexpr (FIRST_WITHOUT_ROW < NAMES.size())
            NoRowInItsPlaceFor<static_cast<Kind>(FIRST_WITHOUT_ROW)> missing;
    }

private:
    static constexpr auto NAMES = names::TABLE<Kind>;
    static constexpr std::size_t FIRST_WITHOUT_ROW = [] {
        std::size_t place = 0;
        const auto hasRow = [&] { return place < std::size(ROWS) && ROWS[place].*KIND_OF == static_cast<Kind>(place); };
        while (place < NAMES.size() && (NAMES[place].empty() || hasRow()))
            ++place;
        return place;
    }();
};

}  // namespace zandrel
