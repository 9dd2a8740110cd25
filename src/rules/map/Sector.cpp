/*
 * Works out ranges of angles seen from a point and combines them by plain comparison of their
 * ends. A result that would run backwards becomes the empty sector.
 */
#include "rules/map/Sector.h"

#include <algorithm>
#include <fmt/format.h>

#include "rules/math/KessMath.h"

namespace zandrel {

namespace {

// Adds or takes whole turns until the angle fits; 0 and a full turn both stay as they are.
float NormalizeRad2(float angle) {
    while (angle < 0)
        angle += KessMath::TWO_PI;
    while (angle > KessMath::TWO_PI)
        angle -= KessMath::TWO_PI;
    return angle;
}

Sector Between(float start, float end) {
    return end > start ? Sector{start, end - start} : Sector{};
}

}  // namespace

void Sector::setFullCircle() {
    *this = {0, KessMath::TWO_PI};
}

void Sector::setCone(KessVec2 direction, float coneAngle, bool normalize) {
    const float start = KessMath::Atan2(direction.y, direction.x) + coneAngle * -0.5F;
    *this = {normalize ? NormalizeRad2(start) : start, coneAngle};
}

void Sector::setFromCoords(KessVec2 center, KessVec2 a, KessVec2 b, bool normalize) {
    float start = KessMath::Atan2(a.y - center.y, a.x - center.x);
    float end = KessMath::Atan2(b.y - center.y, b.x - center.x);
    if (normalize) {
        // Each end is turned by itself, so a range across zero comes out empty: 350 to 10 degrees
        // runs backwards.
        start = NormalizeRad2(start);
        end = NormalizeRad2(end);
    }
    *this = Between(start, end);
}

void Sector::setIntersection(const Sector& a, const Sector& b) {
    if (a.IsEmpty() || b.IsEmpty()) {
        clear();
        return;
    }
    *this = Between(std::max(a.alpha, b.alpha), std::min(a.getBeta(), b.getBeta()));
}

void Sector::setUnion(const Sector& a, const Sector& b) {
    // A cleared sector has alpha 0, which would otherwise drag the start of the union down to it.
    if (a.IsEmpty() || b.IsEmpty()) {
        *this = a.IsEmpty() ? b : a;
        return;
    }
    *this = Between(std::min(a.alpha, b.alpha), std::max(a.getBeta(), b.getBeta()));
}

std::string Sector::ToString() const {
    return fmt::format(" alpha: {:.3f} theta: {:.3f}", alpha * 180 / KessMath::PI, theta * 180 / KessMath::PI);
}

}  // namespace zandrel
