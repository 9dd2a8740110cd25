/*
 * Keeps a box as its four sides, with y growing upwards so that top is the larger number. Boxes
 * are built from sides or from a centre, combined or grown into new ones, and then tested against
 * points, other boxes and rays. The approximate circle tests grow the box by the radius and fall
 * back on the point and ray tests. The order of the sides is not checked, so whoever passes them
 * must keep bottom below top and left below right.
 */
#pragma once

#include <algorithm>
#include <limits>

#include "rules/math/KessRayCast.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

/// An upright box. Points on its edge lie inside, boxes that only touch do not intersect.
struct KessAABB {
    KessAABB() = default;
    KessAABB(float topSide, float bottomSide, float leftSide, float rightSide)
        : top(topSide), bottom(bottomSide), left(leftSide), right(rightSide) {}
    KessAABB(KessVec2 center, KessVec2 extents) { SetCenterExtents(center, extents); }
    KessAABB(KessVec2 center, float radius) : KessAABB(center, KessVec2{radius, radius}) {}

    /// Grows to whatever it is merged with.
    static KessAABB Empty() {
        // The sides are inside out, so that each max and min of the first merge picks the other
        // box's side. Until then the width and height are negative infinity and the centre is not
        // a number.
        constexpr float INFINITE = std::numeric_limits<float>::infinity();
        return {-INFINITE, INFINITE, INFINITE, -INFINITE};
    }
    static KessAABB CreateMerged(const KessAABB& a, const KessAABB& b) {
        return {std::max(a.top, b.top), std::min(a.bottom, b.bottom), std::min(a.left, b.left),
                std::max(a.right, b.right)};
    }
    static KessAABB CreateExpanded(const KessAABB& box, float amount) {
        return {box.top + amount, box.bottom - amount, box.left - amount, box.right + amount};
    }

    // Extents are half sizes: centre (3, 2) with extents (1, 0.5) gives left 2, right 4, bottom
    // 1.5 and top 2.5.
    void SetCenterExtents(KessVec2 center, KessVec2 extents) {
        top = center.y + extents.y;
        bottom = center.y - extents.y;
        left = center.x - extents.x;
        right = center.x + extents.x;
    }

    float Width() const { return right - left; }
    float Height() const { return top - bottom; }
    KessVec2 Center() const { return {left + Width() / 2, bottom + Height() / 2}; }
    KessVec2 Extent() const { return {Width() / 2, Height() / 2}; }
    float Perimeter() const { return 2 * (Width() + Height()); }
    KessVec2 TopLeft() const { return {left, top}; }
    KessVec2 TopRight() const { return {right, top}; }
    KessVec2 BottomLeft() const { return {left, bottom}; }
    KessVec2 BottomRight() const { return {right, bottom}; }

    bool QueryPoint(KessVec2 p) const { return left <= p.x && p.x <= right && bottom <= p.y && p.y <= top; }
    // The grown box keeps its square corners, so the test can accept a circle that misses. For a
    // box from 0 to 1 on both axes, a circle of radius 1 at (1.9, 1.9) passes, though the corner
    // is about 1.27 away.
    bool QueryCircleApprox(KessVec2 origin, float radius) const {
        return CreateExpanded(*this, radius).QueryPoint(origin);
    }
    bool Intersect(const KessAABB& other) const {
        return other.left < right && left < other.right && other.bottom < top && bottom < other.top;
    }
    bool Contains(const KessAABB& other) const {
        return other.top <= top && bottom <= other.bottom && other.right <= right && left <= other.left;
    }

    /// Whether the ray passes through the box within its length.
    bool RayCast(const KessRayCast& ray) const {
        // The signs pick the side that the ray meets first, so near comes before far on each axis.
        // As the direction has length one, the results are distances along the ray.
        const float nearX = ((ray.signX ? right : left) - ray.origin.x) * ray.invDirection.x;
        const float farX = ((ray.signX ? left : right) - ray.origin.x) * ray.invDirection.x;
        const float nearY = ((ray.signY ? top : bottom) - ray.origin.y) * ray.invDirection.y;
        const float farY = ((ray.signY ? bottom : top) - ray.origin.y) * ray.invDirection.y;
        // The ray must be between both pairs of sides at the same time. From (0, 0) along x, a box
        // with left 2, right 4, bottom -1 and top 1 gives 2 to 4 for x and an endless stretch for
        // y, so they overlap from 2 to 4.
        if (nearX > farY || nearY > farX) return false;
        const float nearest = nearY > nearX ? nearY : nearX;
        const float farthest = farY < farX ? farY : farX;
        // A box wholly behind the origin has a farthest distance below 0. From inside the box the
        // nearest one is negative, which still counts as a hit.
        return farthest > 0 && nearest < ray.distance;
    }
    bool CircleCastApprox(const KessRayCast& ray, float radius) const {
        return CreateExpanded(*this, radius).RayCast(ray);
    }

    // A default box is the single point (0, 0), not an empty one: merging into it would pull the
    // origin in, so a merge has to start from Empty().
    float top = 0;
    float bottom = 0;
    float left = 0;
    float right = 0;
};

}  // namespace zandrel
