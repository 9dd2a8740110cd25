#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <type_traits>

namespace zandrel {

template <class Kind, class Row>
struct KindRow {
    Kind kind;
    Row row;
};

/// What a `KindTable` is at run time. It does not name the list: g++ 14 takes templates for the same that name lists of
/// different files, if these are called alike.
template <class Kind, class Row, std::size_t SIZE>
class NumberedRows {
public:
    template <class List>
    consteval explicit NumberedRows(const List& list) : rows(std::data(list)) {
        std::uint16_t number = 0;
        for (const auto& entry : list)
            numbers[static_cast<std::size_t>(entry.kind)] = ++number;
    }

    constexpr const Row* Find(Kind kind) const {
        const auto place = static_cast<std::size_t>(kind);
        return place < SIZE && numbers[place] != 0 ? &rows[numbers[place] - 1].row : nullptr;
    }
    constexpr const Row& operator[](Kind kind) const {
        const Row* row = Find(kind);
        return row ? *row : missing;
    }

protected:
    /// For each kind the number of its row, counted from 1; 0 for none.
    std::array<std::uint16_t, SIZE> numbers{};

private:
    const KindRow<Kind, Row>* rows;
    Row missing{};
};

template <class List>
consteval std::size_t SizeForKinds(const List& list) {
    std::size_t size = 0;
    for (const auto& entry : list)
        size = std::max(size, static_cast<std::size_t>(entry.kind) + 1);
    return size;
}

/// Answers from a list with one row for each kind that differs from the rest, as large as the list asks for:
///
///     constexpr KindRow<ObjectType, Look> ROWS[] = {{ObjectType::TREE, {GREEN}}, {ObjectType::ROCK, {GREY}}};
///     constexpr KindTable<ROWS> LOOKS;
///
/// Kinds also come from the network, so every number may be asked for: those without a row read as `Find` none and
/// `[]` the default row.
template <const auto& ROWS>
class KindTable : public NumberedRows<std::remove_cv_t<decltype(std::begin(ROWS)->kind)>,
                                      std::remove_cv_t<decltype(std::begin(ROWS)->row)>, SizeForKinds(ROWS)> {
public:
    consteval KindTable() : KindTable::NumberedRows(ROWS) {
        const auto numRows = static_cast<std::size_t>(std::ranges::count_if(this->numbers, std::identity()));
        if (numRows != std::size(ROWS)) throw "a kind is listed twice";
    }
};

}  // namespace zandrel
