#pragma once

#include "engine/scene/Rectangle.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

/// Turns points of an object's own space into points of the world: where its x and y axes and its origin come to lie.
struct Placement {
    Vector2 xAxis{1, 0};
    Vector2 yAxis{0, 1};
    Vector2 origin;

    /// Scaled first, then turned anticlockwise by degrees, then moved.
    static Placement Of(Vector2 position, float rotation, Vector2 scale);

    constexpr Vector2 Direction(Vector2 direction) const { return xAxis * direction.x + yAxis * direction.y; }
    constexpr Vector2 operator*(Vector2 point) const { return Direction(point) + origin; }
    constexpr Placement operator*(const Placement& inner) const {
        return {Direction(inner.xAxis), Direction(inner.yAxis), *this * inner.origin};
    }
    /// The way back. A placement that was flattened by a scale of 0 leads back to the origin.
    Placement Inverse() const;

    /// The smallest upright rectangle around the placed one.
    Rectangle Bounds(const Rectangle& own) const;
};

}  // namespace zandrel
