#include "rules/physics/Collision.h"

#include <cmath>
#include <limits>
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
    if (!(sqrDistance < reach * reach)) return std::nullopt;
    const float distance = std::sqrt(sqrDistance);
    if (distance == 0) {  // no direction is better than another
        return Contact{a.worldSpaceOrigin, {0, 1}, -reach};
    }
    const KessVec2 position = a.worldSpaceOrigin + way * (0.5F + (a.radius - reach / 2) / distance);
    return Contact{position, way.normalized(), distance - reach};
}

std::optional<Contact> TestCircleAndPolygon(const KessCircle& circle, const KessPolygon& polygon) {
    const auto axes = polygon.GetAxes();
    const auto vertices = polygon.GetVertices();
    const KessVec2 center = circle.worldSpaceOrigin;
    std::size_t nearest = 0;
    float separation = -std::numeric_limits<float>::infinity();
    for (std::size_t i = 0; i < axes.size(); ++i) {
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
    if (along > KessMath::Cross(normal, a)) return TestCircles(circle, a, 0);
    if (along < KessMath::Cross(normal, b)) return TestCircles(circle, b, 0);
    return Contact{center - normal * (circle.radius + separation / 2), -normal, separation};
}

struct BestAxis {
    KessVec2 normal;
    float separation = -std::numeric_limits<float>::infinity();
};

// The axis of `a` along which the two are farthest apart; none when one separates them.
std::optional<BestAxis> FindAxis(const KessPolygon& a, const KessPolygon& b) {
    BestAxis best;
    for (const KessPolygon::Axis& axis : a.GetAxes()) {
        float separation = std::numeric_limits<float>::infinity();
        for (const KessVec2 vertex : b.GetVertices()) {
            separation = std::min(separation, KessVec2::Dot(axis.normal, vertex) - axis.width);
        }
        if (separation > 0) return std::nullopt;
        if (separation > best.separation) best = {axis.normal, separation};
    }
    return best;
}

bool Contains(const KessPolygon& polygon, KessVec2 point, const KessVec2* facing) {
    for (const KessPolygon::Axis& axis : polygon.GetAxes()) {
        if (facing && KessVec2::Dot(axis.normal, *facing) < 0) continue;
        if (KessVec2::Dot(axis.normal, point) > axis.width) return false;
    }
    return true;
}

void AddInnerVertices(const KessPolygon& from, const KessPolygon& in, const BestAxis& axis, const KessVec2* facing,
                      Manifold& manifold) {
    for (const KessVec2 vertex : from.GetVertices()) {
        if (Contains(in, vertex, facing) && !manifold.Add({vertex, axis.normal, axis.separation})) return;
    }
}

void CollidePolygons(const KessPolygon& a, const KessPolygon& b, std::vector<Manifold>& manifolds) {
    const std::optional<BestAxis> ofA = FindAxis(a, b);
    if (!ofA) return;
    const std::optional<BestAxis> ofB = FindAxis(b, a);
    if (!ofB) return;
    const bool swap = ofB->separation > ofA->separation;
    const KessPolygon& reference = swap ? b : a;
    const KessPolygon& incident = swap ? a : b;
    const BestAxis& axis = swap ? *ofB : *ofA;

    Manifold manifold;
    manifold.ShapeA = &reference;
    manifold.ShapeB = &incident;
    AddInnerVertices(reference, incident, axis, nullptr, manifold);
    AddInnerVertices(incident, reference, axis, nullptr, manifold);
    if (manifold.used == 0) {
        const KessVec2 backward = -axis.normal;
        AddInnerVertices(reference, incident, axis, &axis.normal, manifold);
        AddInnerVertices(incident, reference, axis, &backward, manifold);
    }
    manifolds.push_back(manifold);
}

}  // namespace

void Collision::Collide(const KessShape& first, const KessShape& second, std::vector<Manifold>& manifolds) {
    if (!first.worldSpaceAABB.Intersect(second.worldSpaceAABB)) return;
    const KessShape* a = &first;
    const KessShape* b = &second;
    if (b->Type() < a->Type()) std::swap(a, b);
    if (a->Type() == KessShapeType::Polygon) {
        CollidePolygons(static_cast<const KessPolygon&>(*a), static_cast<const KessPolygon&>(*b), manifolds);
        return;
    }
    const auto& circle = static_cast<const KessCircle&>(*a);
    const std::optional<Contact> contact =
        b->Type() == KessShapeType::Polygon ? TestCircleAndPolygon(circle, static_cast<const KessPolygon&>(*b))
                                            : TestCircles(circle, static_cast<const KessCircle&>(*b).worldSpaceOrigin,
                                                          static_cast<const KessCircle&>(*b).radius);
    if (!contact) return;
    Manifold manifold;
    manifold.ShapeA = a;
    manifold.ShapeB = b;
    manifold.Add(*contact);
    manifolds.push_back(manifold);
}

}  // namespace zandrel
