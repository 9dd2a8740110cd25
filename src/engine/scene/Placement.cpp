/*
 * Builds, inverts and measures placements, whose two axes carry rotation and scale while the
 * origin is added for points but not for directions.
 */
#include "engine/scene/Placement.h"

#include <cmath>
#include <numbers>

namespace zandrel {

Placement Placement::Of(Vector2 position, float rotation, Vector2 scale) {
    if (rotation == 0) return {{scale.x, 0}, {0, scale.y}, position};
    const float angle = rotation * (std::numbers::pi_v<float> / 180);
    const float cosine = std::cos(angle);
    const float sine = std::sin(angle);
    return {{cosine * scale.x, sine * scale.x}, {-sine * scale.y, cosine * scale.y}, position};
}

Placement Placement::Inverse() const {
    const float area = xAxis.x * yAxis.y - xAxis.y * yAxis.x;
    if (area == 0) return {{}, {}, {}};
    Placement back{{yAxis.y / area, -xAxis.y / area}, {-yAxis.x / area, xAxis.x / area}, {}};
    // The origin of a placement at (10, 0) with scale 2 leads back to (-5, 0).
    back.origin = -back.Direction(origin);
    return back;
}

Rectangle Placement::Bounds(const Rectangle& own) const {
    const Vector2 corner = *this * own.Min();
    const Vector2 along = xAxis * own.width;
    const Vector2 up = yAxis * own.height;
    // An axis moves the low corner only where it points to the negative side: 4 by 2 turned by 90
    // degrees reaches from (-2, 0) to (0, 4).
    const Vector2 low{std::min(along.x, 0.0F) + std::min(up.x, 0.0F), std::min(along.y, 0.0F) + std::min(up.y, 0.0F)};
    const Vector2 high{std::max(along.x, 0.0F) + std::max(up.x, 0.0F), std::max(along.y, 0.0F) + std::max(up.y, 0.0F)};
    return Rectangle::Between(corner + low, corner + high);
}

}  // namespace zandrel
