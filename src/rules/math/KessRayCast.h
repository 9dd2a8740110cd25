#pragma once

#include "rules/math/KessVec2.h"

namespace zandrel {

class KessBody;
class KessShape;

/// A straight way through the world. One without length hits nothing.
struct KessRayCast {
    KessRayCast(KessVec2 from, KessVec2 destination) {
        const KessVec2 way = destination - from;
        *this = KessRayCast(from, way.normalized(), way.magnitude());
    }
    // Adding 0 makes a plain 0 of the negative one, whose inverse would lie on the wrong side.
    KessRayCast(KessVec2 from, KessVec2 unitDirection, float length)
        : origin(from),
          direction(unitDirection),
          invDirection{1 / (unitDirection.x + 0.0F), 1 / (unitDirection.y + 0.0F)},
          distance(length),
          signX(unitDirection.x < 0),
          signY(unitDirection.y < 0) {}

    KessVec2 origin;
    KessVec2 direction;
    KessVec2 invDirection;  // infinite along an axis that the ray does not move on
    float distance;
    bool signX;
    bool signY;
};

/// The nearest thing that a cast hit.
struct KessRayResult {
    bool IsValid() const { return shape != nullptr; }
    /// The cast began inside the shape.
    bool IsContained() const { return IsValid() && distance == 0; }
    /// None when nothing was hit.
    KessBody* Body() const;
    /// Where the cast's centre stands at the moment of the hit.
    KessVec2 ComputePoint(const KessRayCast& ray) const { return ray.origin + ray.direction * distance; }

    /// Keeps the nearer of two hits, the earlier one when they are equally near.
    void Set(const KessShape& hit, float hitDistance, KessVec2 hitNormal) {
        if (IsValid() && hitDistance >= distance) return;
        shape = &hit;
        distance = hitDistance;
        normal = hitNormal;
    }
    void SetContained(const KessShape& hit) {
        shape = &hit;
        distance = 0;
        normal = {};
    }
    void Reset() { shape = nullptr; }

    const KessShape* shape = nullptr;
    float distance = 0;
    KessVec2 normal;
};

}  // namespace zandrel
