#include "client/ui/GridPageLayoutGroup.h"

#include <algorithm>

namespace zandrel {

SizeWish GridPageLayoutGroup::Measure(LayoutAxis axis, const std::vector<Child>& children) const {
    const int cells = columns * rows;
    const int pages = std::max(1, (static_cast<int>(children.size()) + cells - 1) / cells);
    const float length = axis == LayoutAxis::X ? GetOffsetForPageIndex(pages) - spacing.x
                                               : static_cast<float>(rows) * (cellSize.y + spacing.y) - spacing.y;
    return {length, length, 0};
}

/// Each keeps its own size, at the upper left of its cell.
void GridPageLayoutGroup::Place(LayoutAxis axis, const std::vector<Child>& children) {
    for (std::size_t number = 0; number < children.size(); ++number) {
        const int page = static_cast<int>(number) / (columns * rows);
        const int cell = static_cast<int>(number) % (columns * rows);
        const float start = axis == LayoutAxis::X ? GetOffsetForPageIndex(page) +
                                                        static_cast<float>(cell % columns) * (cellSize.x + spacing.x)
                                                  : static_cast<float>(cell / columns) * (cellSize.y + spacing.y);
        Put(children[number], axis, start, children[number].preferred);
    }
}

}  // namespace zandrel
