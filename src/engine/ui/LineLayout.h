#pragma once

#include "engine/ui/LayoutGroup.h"

namespace zandrel {

/// Children one after the other.
class LineLayout : public LayoutGroup {
public:
    float spacing = 0;
    /// Across the line.
    LayoutAlign align = LayoutAlign::MIDDLE;
    /// Along the line, when there is room left over; FILL spreads the children apart.
    LayoutAlign spread = LayoutAlign::START;

protected:
    explicit LineLayout(LayoutAxis direction) : along(direction) {}

    SizeWish Measure(LayoutAxis axis, const std::vector<Child>& children) const override;
    void Place(LayoutAxis axis, const std::vector<Child>& children) override;

private:
    void PlaceAlong(LayoutAxis axis, const std::vector<Child>& children);
    void PlaceAcross(LayoutAxis axis, const std::vector<Child>& children);

    LayoutAxis along;
};

/// From left to right.
class RowLayout final : public LineLayout {
public:
    explicit RowLayout(float gap = 0) : LineLayout(LayoutAxis::X) { spacing = gap; }
};

/// From top to bottom.
class ColumnLayout final : public LineLayout {
public:
    explicit ColumnLayout(float gap = 0) : LineLayout(LayoutAxis::Y) { spacing = gap; }
};

}  // namespace zandrel
