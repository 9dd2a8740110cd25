#pragma once

#include <algorithm>
#include <compare>

namespace zandrel {

/// A square of a tile map. Its middle lies on whole numbers.
struct Cell {
    int x = 0;
    int y = 0;

    friend constexpr Cell operator+(Cell a, Cell b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Cell operator-(Cell a, Cell b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr auto operator<=>(Cell a, Cell b) = default;
};

/// Some cells side by side, by the lower left one.
struct CellArea {
    Cell origin;
    int width = 0;
    int height = 0;

    constexpr bool Contains(Cell cell) const {
        return cell.x >= origin.x && cell.y >= origin.y && cell.x < origin.x + width && cell.y < origin.y + height;
    }
    /// The smallest area with that cell, too.
    constexpr CellArea With(Cell cell) const {
        if (width == 0) return {cell, 1, 1};
        const Cell low{std::min(origin.x, cell.x), std::min(origin.y, cell.y)};
        const Cell high{std::max(origin.x + width, cell.x + 1), std::max(origin.y + height, cell.y + 1)};
        return {low, high.x - low.x, high.y - low.y};
    }
    friend constexpr bool operator==(const CellArea& a, const CellArea& b) = default;
};

}  // namespace zandrel
