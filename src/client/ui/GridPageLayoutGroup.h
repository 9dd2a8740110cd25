#pragma once

#include "engine/ui/LayoutGroup.h"

namespace zandrel {

/// How things stand on a page.
struct PageGrid {
    int columns;
    int rows;
    Vector2 cell;
    Vector2 spacing;  // between pages, too

    float Width() const { return static_cast<float>(columns) * (cell.x + spacing.x) - spacing.x; }
    float Height() const { return static_cast<float>(rows) * (cell.y + spacing.y) - spacing.y; }
};

/// Children in pages side by side.
class GridPageLayoutGroup final : public LayoutGroup {
public:
    explicit GridPageLayoutGroup(const PageGrid& grid) : page(grid) {}

    /// How far a page lies from the first one, or a place between two pages.
    float GetOffsetForPageIndex(float index) const { return index * (page.Width() + page.spacing.x); }

protected:
    SizeWish Measure(LayoutAxis axis, const std::vector<Child>& children) const override;
    void Place(LayoutAxis axis, const std::vector<Child>& children) override;

private:
    PageGrid page;
};

}  // namespace zandrel
