/*
 * A plain value for areas, with y growing upwards. Nothing keeps the size positive: a width or
 * height of 0 or less is allowed and makes the rectangle empty.
 */
#pragma once

#include <algorithm>

#include "engine/scene/Vector2.h"

namespace zandrel {

/// An upright rectangle by its lower left corner and its size.
struct Rectangle {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    // The corners are taken as they come; swapped ones give a negative size.
    static constexpr Rectangle Between(Vector2 lowerLeft, Vector2 upperRight) {
        return {lowerLeft.x, lowerLeft.y, upperRight.x - lowerLeft.x, upperRight.y - lowerLeft.y};
    }
    static constexpr Rectangle Around(Vector2 centre, Vector2 size) {
        return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
    }

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    // Asked this way round, a size that is not a number counts as empty too.
    constexpr bool Empty() const { return !(width > 0 && height > 0); }

    /// Edges included.
    constexpr bool Contains(Vector2 point) const {
        return point.x >= x && point.y >= y && point.x <= x + width && point.y <= y + height;
    }
    // Touching is not enough: spans 0 to 10 and 10 to 20 do not overlap, though both contain 10.
    constexpr bool Overlaps(const Rectangle& other) const {
        return x < other.x + other.width && other.x < x + width && y < other.y + other.height && other.y < y + height;
    }
    /// What both cover; empty when they do not overlap.
    Rectangle Overlap(const Rectangle& other) const {
        const Vector2 low{std::max(x, other.x), std::max(y, other.y)};
        const Vector2 high{std::min(x + width, other.x + other.width), std::min(y + height, other.y + other.height)};
        // Keeps the size from going negative: for spans 0 to 10 and 20 to 30, low is 20 and high
        // 10, which gives width 0 at 20.
        return Between(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
    }
    /// The smallest rectangle around both.
    Rectangle Union(const Rectangle& other) const {
        // Empty rectangles count as well, so a default one stretches the result to the point (0,
        // 0).
        return Between({std::min(x, other.x), std::min(y, other.y)},
                       {std::max(x + width, other.x + other.width), std::max(y + height, other.y + other.height)});
    }
    // A negative amount shrinks it about its centre; width 10 grown by -6 becomes -2, which is
    // empty.
    constexpr Rectangle Grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }

    friend constexpr bool operator==(const Rectangle& a, const Rectangle& b) = default;
};

}  // namespace zandrel
