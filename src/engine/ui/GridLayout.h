#pragma once

#include "engine/ui/LayoutGroup.h"

namespace zandrel {

/// Children in rows of equal cells, from the upper left corner.
class GridLayout final : public LayoutGroup {
public:
    explicit GridLayout(Vector2 size = {100, 100}, Vector2 gaps = {}) : cell(size), spacing(gaps) {}

    /// With a width of 0, the columns share the room.
    Vector2 cell;
    Vector2 spacing;
    /// Cells in a row; 0: as many as there is room for.
    int columns = 0;

protected:
    SizeWish Measure(LayoutAxis axis, const std::vector<Child>& children) const override;
    void Place(LayoutAxis axis, const std::vector<Child>& children) override;

private:
    int Columns(std::size_t numChildren) const;
    float CellWidth() const;
};

}  // namespace zandrel
