#pragma once

#include <array>
#include <stdexcept>

#include "core/Format.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

/// Where the corners of cells meet: a cell spans from the point of its own numbers to the next one up and right.
using Point = Vector2i;

/// The corners of a cell.
class Point4 {
public:
    explicit Point4(Vector2i cell) : points{cell, cell + Vector2i::RIGHT, cell + Vector2i::UP, cell + Vector2i::ONE} {}

    Point operator[](std::size_t index) const {
        if (index >= points.size()) throw std::out_of_range(Format("Point index out of range{0}", index));
        return points[index];
    }

private:
    std::array<Point, 4> points;
};

}  // namespace zandrel
