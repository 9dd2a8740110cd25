/*
 * Keeps the bodies and shapes of a 2D world, steps the moving ones and answers questions about
 * where bodies are. A step stores the old state, integrates, gathers the contacts with static
 * bodies in the shared manifolds and only then pushes the body out. A query borrows a result
 * buffer, lets the static and the dynamic broadphase propose bodies by their boxes and narrows
 * them down with its own tests. Destroyed bodies and their shapes are kept for reuse, but a body
 * must wait while a query result is still lent out.
 */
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

// Merges the boxes of the circle at both ends of the ray, which covers the whole sweep. From (0,
// 0) along (1, 0) for 3 with radius 0.5, it spans x from -0.5 to 3.5 and y from -0.5 to 0.5.
KessAABB BoxAround(const KessRayCast& ray, float radius) {
    const KessVec2 end = ray.origin + ray.direction * ray.distance;
    return KessAABB::CreateMerged(KessAABB(ray.origin, radius), KessAABB(end, radius));
}

/// The last body takes the place that becomes free.
void TakeOut(std::vector<KessBody*>& list, KessBody& body, int KessBody::*place) {
    // In a list of five, taking out the body at place 1 gives the last one place 1 instead of 4
    // and writes it into that slot. When the body is itself the last, both lines change nothing,
    // which is why its own place is cleared only at the end.
    list.back()->*place = body.*place;
    list[static_cast<std::size_t>(body.*place)] = list.back();
    list.pop_back();
    body.*place = -1;
}

// Hands out a free object, or makes one whose owner stays in the owned list, so its address holds
// when that list grows. A reused object still has to be set up by the caller.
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
    // Checked before a shape is taken, so that a throw leaves the free list as it was. The negated
    // comparison also turns away an area that is not a number.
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

KessBody& KessWorld::CreateDynamicBody(KessVec2 position, float radians, std::span<KessShape* const> shapes,
                                       bool fixedRotation) {
    float mass = 0;
    for (const KessShape* shape : shapes)
        mass += shape->mass;
    // No shapes at all give a mass of 0 and end here too. The shapes were handed over by the
    // caller, so they go back to the free lists before the throw.
    if (!(mass >= MINIMUM_DYNAMIC_MASS)) {
        GiveBack(shapes);
        throw std::logic_error("Mass of dynamic too small");
    }

    KessBody& body = AddBody(position, radians, shapes, KessBodyType::Dynamic);
    body.SetMass();
    body.fixedRotation = fixedRotation;
    body.history.Reset(historyLength);
    // The place is the index in movingBodies. TakeOut relies on it, and Find sorts by it.
    body.place = static_cast<int>(movingBodies.size());
    movingBodies.push_back(&body);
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

// Ignores a body that does not belong to this world. The body leaves its broadphase and the lists
// first, while its type and places still tell where it is.
void KessWorld::DestroyBody(KessBody& body) {
    if (body.world != this) return;
    if (body.IsStatic()) {
        staticBroadphase.RemoveBody(body);
    } else {
        dynamicBroadphase.RemoveBody(body);
        TakeOut(movingBodies, body, &KessBody::place);
    }
    TakeOut(bodies, body, &KessBody::index);
    // The shapes are listed in the body itself, so they are given back before it is reset.
    GiveBack(body.shapes);
    // While a list is out, the body rests instead of becoming free. If it were reused at once,
    // that list would show a new body in the place of the one that was found.
    body.Reset();
    (IsListOut() ? restingBodies : freeBodies).push_back(&body);
}

// Sorts the shapes by their type into the matching free list, which is what makes the casts here
// and in TakeFrom fit.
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

void KessWorld::Move(KessBody& body) {
    // Stored before integrating, so the history receives the state from which this step starts.
    body.history.Store(body.currentState);
    body.Integrate(DELTA_TIME);
    body.ApplyPosition();
    UpdateProxy(body);
}

void KessWorld::Update(KessBody& body, bool collisionsEnabled) {
    if (body.IsStatic()) return;
    Move(body);
    if (!collisionsEnabled) return;
    CollideWithStatics(body);
    PushOut(body);
}

void KessWorld::Update() {
    for (KessBody* body : movingBodies)
        Update(*body);
}

// Fills manifolds for the PushOut that follows, and clears what the previous body left there. A
// pair collides only if the filters of both bodies accept it, and then each shape of one is tested
// against each shape of the other.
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
        // The push goes along the normal when the moving body owns shape A and against it
        // otherwise. It is applied once for each contact of the manifold.
        const KessVec2 push = manifold.contact.normal * manifold.contact.penetration;
        for (int i = 0; i < manifold.numContacts; ++i)
            body.Set(manifold.shapeA->body == &body ? body.Position() + push : body.Position() - push, body.angle);
    }
}

// Takes a free buffer or makes one. A query asked during the walk over another's result gets a
// second buffer, so the first stays intact; once both are back, later queries use them again.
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
    // The buffer is returned before IsListOut is asked, or this very list would count as still out
    // and the resting bodies would never become free.
    freeResultBuffers.push_back(&buffer);
    if (restingBodies.empty() || IsListOut()) return;
    freeBodies.insert(freeBodies.end(), restingBodies.begin(), restingBodies.end());
    restingBodies.clear();
}

// A moving body's box tells nothing about where it was before.
template <class Test, class IsFound>
void KessWorld::Find(KessBodyList& found, const KessAABB& region, std::uint16_t categories, const Test& test,
                     int ticksBehind, const IsFound& isFound) {
    if (ticksBehind < 0) throw std::out_of_range("ticksBehind");
    std::vector<KessBody*>& list = *found.bodies;
    const auto visit = [&](KessBody& body) {
        if (isFound(body)) list.push_back(&body);
    };
    staticBroadphase.Query(region, categories, test, visit);
    // Static bodies stay in front in the order found. Only the part behind this mark is sorted, so
    // the order of moving bodies does not depend on how the broadphase walks them.
    const auto numStatic = static_cast<std::ptrdiff_t>(list.size());
    if (ticksBehind == 0) {
        dynamicBroadphase.Query(region, categories, test, visit);
    } else {
        // Every moving body of the wanted categories is proposed here. The tests that take
        // ticksBehind, in isFound or in the loop of CircleCast, decide where it was.
        dynamicBroadphase.Query(
            EVERYWHERE, categories, [](const KessAABB&) { return true; }, visit);
    }
    std::sort(list.begin() + numStatic, list.end(),
              [](const KessBody* a, const KessBody* b) { return a->place < b->place; });
}

KessBodyList KessWorld::QueryPoint(KessVec2 point, const KessBodyFilter& filter, int ticksBehind) {
    // The list exists before Find runs, so its destructor returns the buffer even if Find throws.
    KessBodyList found = LendBuffer();
    Find(
        found, KessAABB(point, 0), ANY_CATEGORY, [&](const KessAABB& box) { return box.QueryPoint(point); },
        ticksBehind, [&](const KessBody& body) { return body.QueryPoint(point, ticksBehind) && filter(body); });
    return found;
}

KessBodyList KessWorld::QueryCircle(KessVec2 origin, float radius, const KessBodyFilter& filter, int ticksBehind) {
    KessBodyList found = LendBuffer();
    Find(
        found, KessAABB(origin, radius), ANY_CATEGORY,
        [&](const KessAABB& box) { return box.QueryCircleApprox(origin, radius); }, ticksBehind,
        [&](const KessBody& body) { return body.QueryCircle(origin, radius, ticksBehind) && filter(body); });
    return found;
}

KessBodyList KessWorld::QueryAABB(const KessAABB& box, const KessBodyFilter& filter, std::uint16_t categories,
                                  int ticksBehind) {
    if (ticksBehind < 0) throw std::out_of_range("ticksBehind");
    KessBodyList found = LendBuffer();
    // The 0 makes Find go by present boxes for moving bodies too.
    Find(
        found, box, categories, [&](const KessAABB& candidate) { return candidate.Intersect(box); }, 0, filter);
    return found;
}

// Offers the same result to each candidate in turn and does not clear it first, so callers pass a
// fresh one. A contained start ends the search at once.
bool KessWorld::CircleCast(const KessRayCast& ray, float radius, KessRayResult& result, const KessBodyFilter& filter,
                           int ticksBehind) {
    KessBodyList candidates = LendBuffer();
    Find(
        candidates, BoxAround(ray, radius), ANY_CATEGORY,
        [&](const KessAABB& box) { return box.CircleCastApprox(ray, radius); }, ticksBehind, filter);
    for (const KessBody* body : *candidates.bodies) {
        body->CircleCast(ray, radius, result, ticksBehind);
        if (result.IsContained()) return true;
    }
    return result.IsValid();
}

}  // namespace zandrel
