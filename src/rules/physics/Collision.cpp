/*
 * Decides whether two shapes overlap and, if so, how deep and in which direction. Collide drops
 * pairs whose world boxes do not meet, orders the rest by type and passes them to one of three
 * tests, which return nothing for a miss. The tests read world-space vertices, axes and origins,
 * so both shapes need an ApplyBodyPosition after their last move. Nothing is kept between calls; a
 * hit goes into the caller's list.
 */
#include "rules/physics/Collision.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "rules/math/KessMath.h"
#include "rules/physics/KessShape.h"

namespace zandrel {

namespace {

std::optional<Contact> TestCircles(const KessCircle& a, KessVec2 centerB, float radiusB) {
    const KessVec2 way = centerB - a.worldSpaceOrigin;
    const float reach = a.radius + radiusB;
    const float sqrDistance = way.sqrMagnitude();
    // Circles that just touch do not collide, and a NaN distance counts as a miss. Radii 2 and 1
    // with centres 2 apart: 4 < 9, penetration 2 - 3 = -1.
    if (!(sqrDistance < reach * reach)) return std::nullopt;
    const float distance = std::sqrt(sqrDistance);
    if (distance == 0) return Contact{{0, 1}, -reach};  // no direction is better than another
    return Contact{way.normalized(), distance - reach};
}

std::optional<Contact> TestCircleAndPolygon(const KessCircle& circle, const KessPolygon& polygon) {
    const auto axes = polygon.GetAxes();
    const auto vertices = polygon.GetVertices();
    const KessVec2 center = circle.worldSpaceOrigin;
    std::size_t nearest = 0;
    float separation = -KessMath::INFINITE;
    for (std::size_t i = 0; i < axes.size(); ++i) {
        // How far the circle's near rim stands out beyond this side; one positive value proves a
        // gap. Width 1, radius 1 and a centre at 1.5 along the normal give -0.5.
        const float s = KessVec2::Dot(axes[i].normal, center) - axes[i].width - circle.radius;
        if (s > 0) return std::nullopt;
        if (s > separation) {
            separation = s;
            nearest = i;
        }
    }
    const KessVec2 normal = axes[nearest].normal;
    const KessVec2 a = vertices[nearest];
    const KessVec2 b = vertices[(nearest + 1) % vertices.size()];
    const float along = KessMath::Cross(normal, center);
    // Cross falls from a to b along the side. Past either end the corner decides; it is tested as
    // a circle of radius 0 and may still be out of reach.
    if (along > KessMath::Cross(normal, a)) return TestCircles(circle, a, 0);
    if (along < KessMath::Cross(normal, b)) return TestCircles(circle, b, 0);
    // The side's normal points at the circle, which is shape A, so it is turned round.
    return Contact{-normal, separation};
}

// The axis of `a` along which the two are farthest apart; none when one separates them.
std::optional<Contact> FindAxis(const KessPolygon& a, const KessPolygon& b) {
    Contact best{{}, -KessMath::INFINITE};
    for (const KessPolygon::Axis& axis : a.GetAxes()) {
        float separation = KessMath::INFINITE;
        // The vertex of b deepest behind this side decides; the outer loop keeps the side where
        // that depth is least.
        for (const KessVec2 vertex : b.GetVertices())
            separation = std::min(separation, KessVec2::Dot(axis.normal, vertex) - axis.width);
        if (separation > 0) return std::nullopt;
        if (separation > best.penetration) best = {axis.normal, separation};
    }
    return best;
}

// With a direction given, only the sides that face it count.
bool Contains(const KessPolygon& polygon, KessVec2 point, const KessVec2* direction) {
    for (const KessPolygon::Axis& axis : polygon.GetAxes()) {
        if (direction && KessVec2::Dot(axis.normal, *direction) < 0) continue;
        if (KessVec2::Dot(axis.normal, point) > axis.width) return false;
    }
    return true;
}

int CountInnerVertices(const KessPolygon& from, const KessPolygon& in, const KessVec2* direction = nullptr) {
    const auto vertices = from.GetVertices();
    return static_cast<int>(std::count_if(vertices.begin(), vertices.end(),
                                          [&](KessVec2 vertex) { return Contains(in, vertex, direction); }));
}

std::optional<Manifold> TestPolygons(const KessPolygon& a, const KessPolygon& b) {
    constexpr int MAX_CONTACTS = 3;
    const std::optional<Contact> ofA = FindAxis(a, b);
    if (!ofA) return std::nullopt;
    const std::optional<Contact> ofB = FindAxis(b, a);
    if (!ofB) return std::nullopt;
    // The shallower axis wins, and on a tie a stays the reference. The reference becomes shapeA
    // because the normal is its own and points away from it.
    const bool swap = ofB->penetration > ofA->penetration;
    const KessPolygon& reference = swap ? b : a;
    const KessPolygon& incident = swap ? a : b;
    const Contact& contact = swap ? *ofB : *ofA;

    int numContacts = CountInnerVertices(reference, incident) + CountInnerVertices(incident, reference);
    // Bars crossing like a plus sign have no vertex inside each other. The second count ignores
    // the sides that face the other shape: a 4 by 1 bar crossed by a 1 by 4 one, with the normal
    // along the latter, gives 2.
    if (numContacts == 0) {
        const KessVec2 backward = -contact.normal;
        numContacts = CountInnerVertices(reference, incident, &contact.normal) +
                      CountInnerVertices(incident, reference, &backward);
    }
    return Manifold{&reference, contact, std::min(numContacts, MAX_CONTACTS)};
}

}  // namespace

void Collision::Collide(const KessShape& first, const KessShape& second, std::vector<Manifold>& manifolds) {
    if (!first.worldSpaceAABB.Intersect(second.worldSpaceAABB)) return;
    const KessShape* a = &first;
    const KessShape* b = &second;
    // Circle sorts before Polygon, so a polygon in a means two polygons, and a mixed pair has its
    // circle first. The casts below rely on this.
    if (b->Type() < a->Type()) std::swap(a, b);
    if (a->Type() == KessShapeType::Polygon) {
        const auto manifold = TestPolygons(static_cast<const KessPolygon&>(*a), static_cast<const KessPolygon&>(*b));
        if (manifold) manifolds.push_back(*manifold);
        return;
    }
    const auto& circle = static_cast<const KessCircle&>(*a);
    const std::optional<Contact> contact =
        b->Type() == KessShapeType::Polygon ? TestCircleAndPolygon(circle, static_cast<const KessPolygon&>(*b))
                                            : TestCircles(circle, static_cast<const KessCircle&>(*b).worldSpaceOrigin,
                                                          static_cast<const KessCircle&>(*b).radius);
    if (contact) manifolds.push_back({a, *contact});
}

}  // namespace zandrel
