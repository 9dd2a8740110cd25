#pragma once

#include "engine/ui/LayoutGroup.h"

namespace zandrel {

/// Children in pages side by side, each of which is a grid of so many columns and rows.
class GridPageLayoutGroup final : public LayoutGroup {
public:
    GridPageLayoutGroup(Vector2 size, Vector2 gaps, int columnsOfPage, int rowsOfPage)
        : cellSize(size), spacing(gaps), columns(columnsOfPage), rows(rowsOfPage) {}

    /// How far a page lies from the first one.
    float GetOffsetForPageIndex(int page) const { return static_cast<float>(page) * (PageWidth() + spacing.x); }

protected:
    SizeWish Measure(LayoutAxis axis, const std::vector<Child>& children) const override;
    void Place(LayoutAxis axis, const std::vector<Child>& children) override;

private:
    float PageWidth() const { return static_cast<float>(columns) * (cellSize.x + spacing.x) - spacing.x; }

    Vector2 cellSize;
    Vector2 spacing;  // between pages, too
    int columns;
    int rows;
};

}  // namespace zandrel
