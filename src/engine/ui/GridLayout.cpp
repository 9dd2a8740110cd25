/*
 * Measures and places children in rows of equal cells. Without a fixed number of columns, as many
 * are used as fit the width of the room, so the height asked for depends on a width that must be
 * set before.
 */
#include "engine/ui/GridLayout.h"

#include <algorithm>
#include <cmath>

namespace zandrel {

int GridLayout::Columns(std::size_t numChildren) const {
    if (columns > 0) return columns;
    constexpr float ROUNDING = 1e-3F;
    // One gap is added because n cells have n - 1 gaps: a room of 320, cells of 100 and gaps of 10
    // give 330 / 110 = 3. ROUNDING saves a column that fits exactly.
    const float fitting = std::floor((Room().x + spacing.x + ROUNDING) / (cell.x + spacing.x));
    return fitting > 1 ? static_cast<int>(std::min(fitting, static_cast<float>(std::max<std::size_t>(numChildren, 1))))
                       : 1;
}

float GridLayout::CellWidth() const {
    if (cell.x > 0 || columns <= 0) return cell.x;
    // For a room of 320, 3 columns and gaps of 10: 330 / 3 - 10 = 100.
    return (Room().x + spacing.x) / static_cast<float>(columns) - spacing.x;
}

SizeWish GridLayout::Measure(LayoutAxis axis, const std::vector<Child>& children) const {
    const auto lengthOf = [](int cells, float size, float gap) {
        return cells > 0 ? static_cast<float>(cells) * (size + gap) - gap : 0;
    };
    const auto count = static_cast<int>(children.size());
    if (axis == LayoutAxis::X) {
        const int inRow = columns > 0 ? std::min(columns, count) : count;
        return {columns > 0 ? lengthOf(inRow, cell.x, spacing.x) : cell.x, lengthOf(inRow, cell.x, spacing.x), 0};
    }
    const int inRow = Columns(children.size());
    // Rounds up: 7 children in rows of 3 need 3 rows.
    const float height = lengthOf((count + inRow - 1) / inRow, cell.y, spacing.y);
    return {height, height, 0};
}

void GridLayout::Place(LayoutAxis axis, const std::vector<Child>& children) {
    const int inRow = Columns(children.size());
    for (std::size_t place = 0; place < children.size(); ++place) {
        const auto number = static_cast<int>(place);
        const auto step = static_cast<float>(axis == LayoutAxis::X ? number % inRow : number / inRow);
        axis == LayoutAxis::X ? Put(children[place], axis, step * (CellWidth() + spacing.x), CellWidth())
                              : Put(children[place], axis, step * (cell.y + spacing.y), cell.y);
    }
}

}  // namespace zandrel
