#include "rules/physics/KessWorld.h"

#include <algorithm>
#include <stdexcept>
#include <tuple>

#include "rules/math/KessMath.h"

namespace zandrel {

namespace {

constexpr float MINIMUM_DYNAMIC_MASS = 0.000001F;

constexpr std::uint16_t ANY_CATEGORY = 0;
const KessAABB EVERYWHERE{KessMath::INFINITE, -KessMath::INFINITE, -KessMath::INFINITE, KessMath::INFINITE};

KessAABB BoxAround(const KessRayCast& ray, float radius) {
    const KessVec2 end = ray.origin + ray.direction * ray.distance;
    return KessAABB::CreateMerged(KessAABB(ray.origin, radius), KessAABB(end, radius));
}

template <class T, class Base>
T& TakeFrom(std::vector<T*>& free, std::vector<std::unique_ptr<Base>>& owned) {
    if (free.empty()) {
        owned.push_back(std::make_unique<T>());
        return static_cast<T&>(*owned.back());
    }
    T& taken = *free.back();
    free.pop_back();
    return taken;
}

}  // namespace

KessShape& KessWorld::CreatePolygonBodySpace(std::span<const KessVec2> vertices, float density) {
    if (!(KessPolygon::AreaOf(vertices) > 0)) {
        throw std::invalid_argument("KessWorld: the vertices do not run clockwise around an area");
    }
    KessPolygon& polygon = TakeFrom(freePolygons, ownedShapes);
    polygon.Initialize(vertices, density);
    return polygon;
}

KessShape& KessWorld::CreateCircleBodySpace(KessVec2 origin, float radius, float density) {
    KessCircle& circle = TakeFrom(freeCircles, ownedShapes);
    circle.Initialize(origin, radius, density);
    return circle;
}

KessBody& KessWorld::CreateStaticBody(KessVec2 position, float radians, std::span<KessShape* const> shapes) {
    KessBody& body = AddBody(position, radians, shapes, KessBodyType::Static);
    staticBroadphase.AddBody(body);
    return body;
}

KessBody& KessWorld::CreateDynamicBody(KessVec2 position, float radians, std::span<KessShape* const> shapes) {
    float mass = 0;
    for (const KessShape* shape : shapes)
        mass += shape->mass;
    if (!(mass >= MINIMUM_DYNAMIC_MASS)) {
        GiveBack(shapes);
        throw std::logic_error("Mass of dynamic too small");
    }

    KessBody& body = AddBody(position, radians, shapes, KessBodyType::Dynamic);
    body.history.Reset(historyLength);
    dynamicBroadphase.AddBody(body);
    return body;
}

KessBody& KessWorld::AddBody(KessVec2 position, float radians, std::span<KessShape* const> shapes, KessBodyType type) {
    KessBody& body = TakeFrom(freeBodies, ownedBodies);
    body.bodyType = type;
    body.shapes.assign(shapes.begin(), shapes.end());
    for (KessShape* shape : shapes)
        shape->body = &body;
    body.Set(position, radians);
    body.world = this;
    body.index = static_cast<int>(bodies.size());
    bodies.push_back(&body);
    return body;
}

void KessWorld::DestroyBody(KessBody& body) {
    if (body.world != this) return;
    if (body.IsStatic()) {
        staticBroadphase.RemoveBody(body);
    } else {
        dynamicBroadphase.RemoveBody(body);
    }
    bodies.back()->index = body.index;
    bodies[static_cast<std::size_t>(body.index)] = bodies.back();
    bodies.pop_back();
    body.index = -1;
    GiveBack(body.shapes);
    body.Reset();
    (IsListOut() ? restingBodies : freeBodies).push_back(&body);
}

void KessWorld::GiveBack(std::span<KessShape* const> shapes) {
    for (KessShape* shape : shapes) {
        shape->body = nullptr;
        if (shape->Type() == KessShapeType::Circle) {
            freeCircles.push_back(static_cast<KessCircle*>(shape));
        } else {
            freePolygons.push_back(static_cast<KessPolygon*>(shape));
        }
    }
}

void KessWorld::UpdateProxy(KessBody& body) {
    if (body.bodyType == KessBodyType::Static) {
        staticBroadphase.UpdateBody(body);
    } else {
        dynamicBroadphase.UpdateBody(body);
    }
}

void KessWorld::Update(KessBody& body, bool collisionsEnabled) {
    if (body.IsStatic()) return;
    body.history.Store(body.currentState);
    body.Integrate(DELTA_TIME);
    body.ApplyPosition();
    UpdateProxy(body);
    if (!collisionsEnabled) return;
    CollideWithStatics(body);
    PushOut(body);
}

void KessWorld::CollideWithStatics(const KessBody& body) {
    manifolds.clear();
    const KessAABB& box = body.AABB();
    staticBroadphase.Query(
        box, ANY_CATEGORY, [&](const KessAABB& other) { return other.Intersect(box); },
        [&](const KessBody& obstacle) {
            if (!body.collisionFilter(obstacle) || !obstacle.collisionFilter(body)) return;
            for (const KessShape* shape : body.shapes) {
                for (const KessShape* other : obstacle.shapes)
                    Collision::Collide(*shape, *other, manifolds);
            }
        });
}

// All contacts were measured before any push, and every push counts in full. The sum of several depends in its last
// digit on their order, which must not be the one in which the walls happened to be built.
void KessWorld::PushOut(KessBody& body) {
    const auto order = [](const Manifold& manifold) {
        return std::tuple(manifold.contact.normal.x, manifold.contact.normal.y, manifold.contact.penetration);
    };
    std::sort(manifolds.begin(), manifolds.end(),
              [&](const Manifold& a, const Manifold& b) { return order(a) < order(b); });
    for (const Manifold& manifold : manifolds) {
        const KessVec2 push = manifold.contact.normal * manifold.contact.penetration;
        for (int i = 0; i < manifold.numContacts; ++i)
            body.Set(manifold.shapeA->body == &body ? body.Position() + push : body.Position() - push, body.angle);
    }
}

KessBodyList KessWorld::LendBuffer() {
    if (freeResultBuffers.empty()) {
        resultBuffers.push_back(std::make_unique<std::vector<KessBody*>>());
        freeResultBuffers.push_back(resultBuffers.back().get());
    }
    std::vector<KessBody*>& buffer = *freeResultBuffers.back();
    freeResultBuffers.pop_back();
    buffer.clear();
    return KessBodyList(*this, buffer);
}

void KessWorld::TakeBack(std::vector<KessBody*>& buffer) {
    freeResultBuffers.push_back(&buffer);
    if (restingBodies.empty() || IsListOut()) return;
    freeBodies.insert(freeBodies.end(), restingBodies.begin(), restingBodies.end());
    restingBodies.clear();
}

// Static bodies come first. A moving body's box tells nothing about where it was before.
template <class Test, class Visit>
void KessWorld::VisitCandidates(const KessAABB& region, const Test& test, int ticksBehind, const Visit& visit) {
    if (ticksBehind < 0) throw std::out_of_range("ticksBehind");
    staticBroadphase.Query(region, ANY_CATEGORY, test, visit);
    if (ticksBehind == 0) {
        dynamicBroadphase.Query(region, ANY_CATEGORY, test, visit);
    } else {
        dynamicBroadphase.Query(
            EVERYWHERE, ANY_CATEGORY, [](const KessAABB&) { return true; }, visit);
    }
}

KessBodyList KessWorld::QueryPoint(KessVec2 point, const KessBodyFilter& filter, int ticksBehind) {
    KessBodyList found = LendBuffer();
    VisitCandidates(
        KessAABB(point, 0), [&](const KessAABB& box) { return box.QueryPoint(point); }, ticksBehind,
        [&](KessBody& body) {
            if (body.QueryPoint(point, ticksBehind) && filter(body)) found.bodies->push_back(&body);
        });
    return found;
}

KessBodyList KessWorld::QueryCircle(KessVec2 origin, float radius, const KessBodyFilter& filter, int ticksBehind) {
    KessBodyList found = LendBuffer();
    VisitCandidates(
        KessAABB(origin, radius), [&](const KessAABB& box) { return box.QueryCircleApprox(origin, radius); },
        ticksBehind,
        [&](KessBody& body) {
            if (body.QueryCircle(origin, radius, ticksBehind) && filter(body)) found.bodies->push_back(&body);
        });
    return found;
}

KessBodyList KessWorld::QueryAABB(const KessAABB& box, const KessBodyFilter& filter, std::uint16_t categories) {
    KessBodyList found = LendBuffer();
    const auto test = [&](const KessAABB& candidate) { return candidate.Intersect(box); };
    const auto visit = [&](KessBody& body) {
        if (filter(body)) found.bodies->push_back(&body);
    };
    staticBroadphase.Query(box, categories, test, visit);
    dynamicBroadphase.Query(box, categories, test, visit);
    return found;
}

bool KessWorld::CircleCast(const KessRayCast& ray, float radius, KessRayResult& result, const KessBodyFilter& filter,
                           int ticksBehind) {
    VisitCandidates(
        BoxAround(ray, radius), [&](const KessAABB& box) { return box.CircleCastApprox(ray, radius); }, ticksBehind,
        [&](KessBody& body) {
            if (!result.IsContained() && filter(body)) body.CircleCast(ray, radius, result, ticksBehind);
        });
    return result.IsValid();
}

}  // namespace zandrel
