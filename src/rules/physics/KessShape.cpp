/*
 * Computes mass, world placement and hits for circles and convex polygons. Initialize fixes the
 * geometry in body space, and ApplyBodyPosition derives the world copies from it afresh each time,
 * so rounding errors do not add up. Queries and casts read the body-space data alone and expect
 * their input in that space, whereas collision tests read the world copies. A cast reports into a
 * result that may already hold hits of other shapes.
 */
#include "rules/physics/KessShape.h"

#include <cmath>

#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"

namespace zandrel {

namespace {

constexpr float AREA_MASS_RATIO = 0.01F;

/// Around the body's origin, for each unit of mass.
float InertiaOf(std::span<const KessVec2> vertices) {
    float weighted = 0;
    float doubledArea = 0;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const KessVec2 a = vertices[i];
        const KessVec2 b = vertices[(i + 1) % vertices.size()];
        // Each edge forms a triangle with the origin, weighted by its signed area; the sign of the
        // winding cancels in the quotient. A square from -1 to 1 gives 4 * 2 * 4 = 32 over 6 * 8,
        // or 2/3. The area must not be 0.
        const float part = KessMath::Cross(b, a);
        weighted += part * (a.sqrMagnitude() + KessVec2::Dot(a, b) + b.sqrMagnitude());
        doubledArea += part;
    }
    return weighted / (6 * doubledArea);
}

// A swept circle against a fixed one; `reach` is the sum of their radii.
bool CastAgainstCircle(const KessRayCast& ray, KessVec2 center, float reach, const KessShape& shape,
                       KessRayResult& result) {
    const KessVec2 toCenter = center - ray.origin;
    const float sqrDistance = toCenter.sqrMagnitude();
    if (sqrDistance < reach * reach) {
        result.SetContained(shape);
        return true;
    }
    const float along = KessVec2::Dot(toCenter, ray.direction);
    if (along < 0) return false;
    // The square of half the chord; below 0 the ray's line passes by. With the centre 5 straight
    // ahead and a reach of 1 it is 1, so the hit is at 5 - 1 = 4. This needs a direction of length
    // 1.
    const float inside = along * along + reach * reach - sqrDistance;
    if (inside < 0) return false;
    const float distance = along - std::sqrt(inside);
    if (distance < 0 || distance > ray.distance) return false;
    // The normal runs from the fixed centre to where the moving centre is at the hit.
    result.Set(shape, distance, (ray.direction * distance - toCenter).normalized());
    return true;
}

}  // namespace

KessBody* KessRayResult::Body() const {
    return shape ? shape->body : nullptr;
}

void KessCircle::Initialize(KessVec2 origin, float circleRadius, float density) {
    radius = circleRadius;
    bodySpaceOrigin = origin;
    mass = KessMath::PI * radius * radius * density * AREA_MASS_RATIO;
    // A disc about its own centre, plus the shift to the body's origin: radius 2 at distance 3
    // gives 2 + 9 = 11.
    inertia = radius * radius / 2 + origin.sqrMagnitude();
}

void KessCircle::ApplyBodyPosition(KessVec2 position, KessVec2 facing) {
    worldSpaceOrigin = KessMath::BodyToWorldPoint(position, facing, bodySpaceOrigin);
    worldSpaceAABB = KessAABB(worldSpaceOrigin, radius);
}

bool KessCircle::ShapeQueryPoint(KessVec2 point) const {
    return KessVec2::SqrDistance(point, bodySpaceOrigin) <= radius * radius;
}

bool KessCircle::ShapeQueryCircle(KessVec2 origin, float otherRadius) const {
    const float reach = radius + otherRadius;
    return KessVec2::SqrDistance(origin, bodySpaceOrigin) <= reach * reach;
}

bool KessCircle::ShapeCircleCast(const KessRayCast& ray, float castRadius, KessRayResult& result) const {
    return CastAgainstCircle(ray, bodySpaceOrigin, radius + castRadius, *this, result);
}

void KessPolygon::Initialize(std::span<const KessVec2> vertices, float density) {
    bodyVertices.assign(vertices.begin(), vertices.end());
    bodyAxes.clear();
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        // Axis i belongs to the edge from vertex i to the next one, and the tests use one index
        // for both. The edge from (-1, 1) to (1, 1) gets the normal (0, 1) and width 1.
        const KessVec2 edge = vertices[(i + 1) % vertices.size()] - vertices[i];
        const KessVec2 normal = KessMath::Left(edge).normalized();
        bodyAxes.push_back({normal, KessVec2::Dot(normal, vertices[i])});
    }
    // Gives the world copies their size, since ApplyBodyPosition writes them by index.
    worldVertices = bodyVertices;
    worldAxes = bodyAxes;
    mass = AreaOf(vertices) * density * AREA_MASS_RATIO;
    inertia = InertiaOf(vertices);
}

float KessPolygon::AreaOf(std::span<const KessVec2> vertices) {
    const std::size_t count = vertices.size();
    float doubled = 0;
    // The square (-1, 1), (1, 1), (1, -1), (-1, -1) has four terms of 2, so its area is 4; the
    // opposite order gives -4. Fewer than three vertices give 0.
    for (std::size_t i = 0; i < count; ++i)
        doubled += vertices[(i + 1) % count].x * (vertices[i].y - vertices[(i + 2) % count].y);
    return doubled * 0.5F;
}

void KessPolygon::ApplyBodyPosition(KessVec2 position, KessVec2 facing) {
    worldSpaceAABB = KessAABB::Empty();
    for (std::size_t i = 0; i < bodyVertices.size(); ++i) {
        worldVertices[i] = KessMath::BodyToWorldPoint(position, facing, bodyVertices[i]);
        worldAxes[i].normal = KessMath::Rotate(bodyAxes[i].normal, facing);
        // A move shifts each line by the position's part along its normal: width 1 facing (1, 0)
        // becomes 4 at position (3, 0).
        worldAxes[i].width = KessVec2::Dot(worldAxes[i].normal, position) + bodyAxes[i].width;
        worldSpaceAABB = KessAABB::CreateMerged(worldSpaceAABB, KessAABB(worldVertices[i], 0.0F));
    }
}

std::vector<KessVec2> KessPolygon::GetNormals() const {
    std::vector<KessVec2> normals;
    for (const Axis& axis : worldAxes)
        normals.push_back(axis.normal);
    return normals;
}

bool KessPolygon::ShapeQueryPoint(KessVec2 point) const {
    for (const Axis& axis : bodyAxes) {
        if (KessVec2::Dot(axis.normal, point) > axis.width) return false;
    }
    return true;
}

bool KessPolygon::ShapeQueryCircle(KessVec2 origin, float radius) const {
    std::size_t nearest = 0;
    float largest = -KessMath::INFINITE;
    for (std::size_t i = 0; i < bodyAxes.size(); ++i) {
        const float separation = KessVec2::Dot(bodyAxes[i].normal, origin) - bodyAxes[i].width - radius;
        if (separation > 0) return false;
        if (separation > largest) {
            largest = separation;
            nearest = i;
        }
    }
    const KessVec2 a = bodyVertices[nearest];
    const KessVec2 b = bodyVertices[(nearest + 1) % bodyVertices.size()];
    const KessVec2 normal = bodyAxes[nearest].normal;
    const float along = KessMath::Cross(normal, origin);
    // Past an end of the side the distance to the corner decides, as the circle can cross the
    // lines of both sides there and still miss the polygon.
    if (along > KessMath::Cross(normal, a)) return KessVec2::SqrDistance(a, origin) <= radius * radius;
    if (along < KessMath::Cross(normal, b)) return KessVec2::SqrDistance(b, origin) <= radius * radius;
    return true;
}

bool KessPolygon::ShapeCircleCast(const KessRayCast& ray, float radius, KessRayResult& result) const {
    const bool hitVertex = CastAgainstVertices(ray, radius, result);
    if (result.IsContained()) return true;
    // Runs even after a vertex hit, because an edge may be met earlier; joining the two calls with
    // || would skip it.
    const bool hitEdge = CastAgainstEdges(ray, radius, result);
    return hitVertex || hitEdge;
}

bool KessPolygon::CastAgainstVertices(const KessRayCast& ray, float radius, KessRayResult& result) const {
    bool hit = false;
    for (const KessVec2 vertex : bodyVertices) {
        hit |= CastAgainstCircle(ray, vertex, radius, *this, result);
        if (result.IsContained()) return true;
    }
    return hit;
}

bool KessPolygon::ContainsCastOrigin(KessVec2 origin, float radius) const {
    for (std::size_t i = 0; i < bodyAxes.size(); ++i) {
        const KessVec2 normal = bodyAxes[i].normal;
        const float height = KessVec2::Dot(normal, origin) - bodyAxes[i].width;
        if (height > radius) return false;
        if (height <= 0) continue;
        const float along = KessMath::Cross(normal, origin);
        const KessVec2 a = bodyVertices[i];
        const KessVec2 b = bodyVertices[(i + 1) % bodyVertices.size()];
        if (along > KessMath::Cross(normal, a) || along < KessMath::Cross(normal, b)) return false;
    }
    return true;
}

// The circle meets an edge where its centre meets the same edge moved outward by the radius.
bool KessPolygon::CastAgainstEdges(const KessRayCast& ray, float radius, KessRayResult& result) const {
    if (ContainsCastOrigin(ray.origin, radius)) {
        result.SetContained(*this);
        return true;
    }
    float nearest = KessMath::INFINITE;
    KessVec2 nearestNormal;
    for (std::size_t i = 0; i < bodyAxes.size(); ++i) {
        const KessVec2 normal = bodyAxes[i].normal;
        const float approach = KessVec2::Dot(normal, ray.direction);
        // A ray can enter only through sides turned towards it; this also keeps 0 out of the
        // division.
        if (!(approach < 0)) continue;
        // Width 1, radius 0.5 and a start at height 4, heading straight in, give (1.5 - 4) / -1 =
        // 2.5.
        const float distance = (bodyAxes[i].width + radius - KessVec2::Dot(normal, ray.origin)) / approach;
        if (!(distance > 0) || distance >= nearest) continue;
        // Moving an edge along its normal leaves this Cross unchanged, so the ends of the original
        // edge serve as bounds for the moved one.
        const float along = KessMath::Cross(normal, ray.origin + ray.direction * distance);
        const KessVec2 a = bodyVertices[i];
        const KessVec2 b = bodyVertices[(i + 1) % bodyVertices.size()];
        if (along > KessMath::Cross(normal, a) || along < KessMath::Cross(normal, b)) continue;
        nearest = distance;
        nearestNormal = normal;
    }
    // With no side hit, nearest is still INFINITE and fails here for a shorter ray.
    if (!(nearest <= ray.distance)) return false;
    result.Set(*this, nearest, nearestNormal);
    return true;
}

}  // namespace zandrel
