/*
 * Lays out children in pages of a fixed grid, side by side, filling each page row by row before
 * the next begins. Measure asks for the room of all pages, and Place finds each child's page and
 * cell from its number alone.
 */
#include "client/ui/GridPageLayoutGroup.h"

#include <algorithm>

namespace zandrel {

SizeWish GridPageLayoutGroup::Measure(LayoutAxis axis, const std::vector<Child>& children) const {
    const int cells = page.columns * page.rows;
    // Rounds up. With 3 columns and 2 rows, 7 children give (7 + 5) / 6 = 2 pages; without
    // children it is still one.
    const int pages = std::max(1, (static_cast<int>(children.size()) + cells - 1) / cells);
    // The offset of the page after the last, less the gap that would lie before it.
    const float length = axis == LayoutAxis::X ? GetOffsetForPageIndex(static_cast<float>(pages)) - page.spacing.x
                                               : page.Height() - padding.bottom - padding.top;  // as high as a page
    return {length, length, 0};
}

/// Each keeps its own size, at the upper left of its cell.
void GridPageLayoutGroup::Place(LayoutAxis axis, const std::vector<Child>& children) {
    for (std::size_t number = 0; number < children.size(); ++number) {
        const int cells = page.columns * page.rows;
        // In the same grid, child 7 is in cell 1 of page 1: second column, first row.
        const int cell = static_cast<int>(number) % cells;
        const auto itsPage = static_cast<float>(static_cast<int>(number) / cells);
        const Vector2 stride = page.cell + page.spacing;
        const float start = axis == LayoutAxis::X
                                ? GetOffsetForPageIndex(itsPage) + static_cast<float>(cell % page.columns) * stride.x
                                : static_cast<float>(cell / page.columns) * stride.y;
        Put(children[number], axis, start, children[number].preferred);
    }
}

}  // namespace zandrel
