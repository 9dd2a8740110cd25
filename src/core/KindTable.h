#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <iterator>

namespace zandrel {

template <class Kind, class Row>
struct KindRow {
    Kind kind;
    Row row;
};

/// Answers from a list with one row for each kind that differs from the rest, as large as the list asks for:
///
///     constexpr KindRow<ObjectType, Look> ROWS[] = {{ObjectType::TREE, {GREEN}}, {ObjectType::ROCK, {GREY}}};
///     constexpr KindTable<ROWS> LOOKS;
///
/// Kinds also come from the network, so every number may be asked for: those without a row read as `Find` none and
/// `[]` the default row.
template <const auto& ROWS>
class KindTable {
    using Kind = decltype(std::begin(ROWS)->kind);
    using Row = decltype(std::begin(ROWS)->row);

public:
    constexpr const Row* Find(Kind kind) const {
        const auto place = static_cast<std::size_t>(kind);
        return place < NUMBERS.size() && NUMBERS[place] != 0 ? &ROWS[NUMBERS[place] - 1].row : nullptr;
    }
    constexpr const Row& operator[](Kind kind) const {
        const Row* row = Find(kind);
        return row ? *row : DEFAULT;
    }

private:
    static constexpr Row DEFAULT{};
    static constexpr std::size_t SIZE = [] {
        std::size_t size = 0;
        for (const auto& entry : ROWS)
            size = std::max(size, static_cast<std::size_t>(entry.kind) + 1);
        return size;
    }();
    /// For each kind the number of its row, counted from 1; 0 for none.
    static constexpr auto NUMBERS = [] {
        std::array<std::uint16_t, SIZE> numbers{};
        std::uint16_t number = 0;
        for (const auto& entry : ROWS)
            numbers[static_cast<std::size_t>(entry.kind)] = ++number;
        return numbers;
    }();
    static_assert(std::ranges::count(NUMBERS, 0) == std::ssize(NUMBERS) - std::ssize(ROWS), "a kind is listed twice");
};

}  // namespace zandrel
