/*
 * Draws a band, circle or sector on the ground as a faint fill with a stronger rim. The Show
 * methods replace the outline in corners, and Bounds and Draw work from that outline alone, so an
 * empty one draws nothing. The corners have to run anticlockwise because InwardsOf takes the left
 * side of an edge as the inside, and the first has to see the others because the fill fans out
 * from it.
 */
#include "client/controls/HitAreaImage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/QuadList.h"

namespace zandrel {

namespace {

constexpr float FILL = 0.25F;  // of the colour's opacity

Vector2 InwardsOf(Vector2 from, Vector2 to) {
    const Vector2 way = (to - from).Normalized();
    return {-way.y, way.x};
}

}  // namespace

HitAreaImage::HitAreaImage() {
    // Trees and tall grass must not hide where it ends.
    SetLayer("Projectiles");
    SetOrder(-1);
}

void HitAreaImage::ShowBand(Vector2 from, Vector2 to, float width) {
    const Vector2 side = InwardsOf(from, to) * (width / 2);
    corners = {from - side, to - side, to + side, from + side};
}

void HitAreaImage::ShowCircle(Vector2 centre, float radius) {
    corners.clear();
    AddCurve(centre, radius, 0, 2 * std::numbers::pi_v<float>);
    corners.pop_back();  // is the first one again
}

void HitAreaImage::ShowSector(Vector2 centre, Vector2 direction, float radius, float halfAngle) {
    if (halfAngle >= std::numbers::pi_v<float>) return ShowCircle(centre, radius);
    const float middle = std::atan2(direction.y, direction.x);
    corners.clear();
    corners.push_back(centre);
    AddCurve(centre, radius, middle - halfAngle, middle + halfAngle);
}

void HitAreaImage::AddCurve(Vector2 centre, float radius, float fromAngle, float toAngle) {
    constexpr float STEP = 0.15F;
    // A whole circle gives ceil(6.283 / 0.15) = 42 steps and so 43 corners, both ends included.
    // The lower limit of 1 prevents a division by zero when the span is empty.
    const int steps = std::max(1, static_cast<int>(std::ceil((toAngle - fromAngle) / STEP)));
    for (int step = 0; step <= steps; ++step) {
        const float angle = fromAngle + (toAngle - fromAngle) * static_cast<float>(step) / static_cast<float>(steps);
        corners.push_back(centre + Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
}

Rectangle HitAreaImage::Bounds() const {
    if (corners.empty()) return {};
    // Starting at a corner keeps the world's origin out of the bounds.
    Rectangle bounds{corners[0].x, corners[0].y, 0, 0};
    for (const Vector2 corner : corners)
        bounds = bounds.Union({corner.x, corner.y, 0, 0});
    return bounds;
}

Vector2 HitAreaImage::Inner(std::size_t corner) const {
    constexpr float EDGE = 0.06F;
    constexpr float SHARPEST = 0.3F;
    const std::size_t number = corners.size();
    const Vector2 before = InwardsOf(corners[(corner + number - 1) % number], corners[corner]);
    const Vector2 after = InwardsOf(corners[corner], corners[(corner + 1) % number]);
    const Vector2 middle = (before + after).Normalized();
    // At a right angle the sharpness is 0.707 and the corner moves 0.06 / 0.707 = 0.085, which
    // keeps the rim 0.06 wide along both sides. The limit prevents long spikes: no corner moves
    // farther than 0.06 / 0.3 = 0.2.
    const float sharpness = std::max(middle.x * after.x + middle.y * after.y, SHARPEST);
    return corners[corner] + middle * (EDGE / sharpness);
}

void HitAreaImage::Draw(QuadList& quads) const {
    const Pigment fill = color.WithAlpha(color.a * FILL);
    const Pigment edge = color;
    const auto add = [&quads](const std::array<Vector2, 4>& places, Pigment paint) {
        quads.Add(Quad{{{places[0], {}, paint, {}},
                        {places[1], {}, paint, {}},
                        {places[2], {}, paint, {}},
                        {places[3], {}, paint, {}}}});
    };
    quads.Use(nullptr);
    // Each quad covers two triangles of the fan. Five corners give 0, 1, 2, 3 and then 0, 3, 4, 4,
    // where the repeated corner leaves a single triangle.
    for (std::size_t place = 1; place + 1 < corners.size(); place += 2) {
        const Vector2 last = corners[std::min(place + 2, corners.size() - 1)];
        add({corners[0], corners[place], corners[place + 1], last}, fill);
    }
    for (std::size_t place = 0; place < corners.size(); ++place) {
        const std::size_t next = (place + 1) % corners.size();
        add({corners[place], corners[next], Inner(next), Inner(place)}, edge);
    }
}

}  // namespace zandrel
