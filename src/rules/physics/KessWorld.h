#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "rules/math/KessAABB.h"
#include "rules/math/KessRayCast.h"
#include "rules/physics/Broadphase.h"
#include "rules/physics/Collision.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessBodyFilter.h"
#include "rules/physics/KessShape.h"

namespace zandrel {

/// The bodies that a query found, in a buffer lent by the world. Whoever walks them may ask further questions, and
/// move, make and destroy bodies: the walk leaves out those that went meanwhile. Copies have no such protection.
class KessBodyList {
public:
    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = KessBody*;
        using difference_type = std::ptrdiff_t;
        using pointer = KessBody* const*;
        using reference = KessBody*;

        Iterator(KessBody* const* first, KessBody* const* last) : at(first), end(last) { SkipDestroyed(); }
        KessBody* operator*() const { return *at; }
        Iterator& operator++() {
            ++at;
            SkipDestroyed();
            return *this;
        }
        bool operator==(const Iterator& other) const { return at == other.at; }

    private:
        void SkipDestroyed() {
            while (at != end && !(*at)->IsInWorld())
                ++at;
        }
        KessBody* const* at;
        KessBody* const* end;
    };

    KessBodyList(KessBodyList&& other) noexcept : world(std::exchange(other.world, nullptr)), bodies(other.bodies) {}
    KessBodyList& operator=(KessBodyList&&) = delete;
    ~KessBodyList();

    Iterator begin() const { return {bodies->data(), bodies->data() + bodies->size()}; }
    Iterator end() const { return {bodies->data() + bodies->size(), bodies->data() + bodies->size()}; }
    std::size_t size() const { return bodies->size(); }
    bool empty() const { return bodies->empty(); }
    KessBody* operator[](std::size_t place) const { return (*bodies)[place]; }
    std::vector<KessBody*> Copy() const { return *bodies; }

private:
    friend class KessWorld;
    KessBodyList(KessWorld& lender, std::vector<KessBody*>& buffer) : world(&lender), bodies(&buffer) {}

    KessWorld* world;
    std::vector<KessBody*>* bodies;
};

/// A 2D world that client and server run alike. The game steps one body at a time. Nothing bounces: a moving body is
/// pushed out of the static ones that it overlaps, and moving bodies pass through each other.
class KessWorld {
public:
    static constexpr float DELTA_TIME = 0.05F;

    /// The history length says how many past states each moving body keeps.
    explicit KessWorld(std::size_t historyLength = 0) : historyLength(historyLength) {}
    KessWorld(const KessWorld&) = delete;
    KessWorld& operator=(const KessWorld&) = delete;

    /// The vertices run clockwise around a convex area; throws when they don't.
    KessShape& CreatePolygonBodySpace(std::span<const KessVec2> vertices, float density = 1);
    KessShape& CreateCircleBodySpace(KessVec2 origin, float radius, float density = 1);
    KessBody& CreateStaticBody(KessVec2 position, float radians, std::span<KessShape* const> shapes);
    /// Throws when the shapes have too little mass.
    KessBody& CreateDynamicBody(KessVec2 position, float radians, std::span<KessShape* const> shapes,
                                bool fixedRotation = true);
    void DestroyBody(KessBody& body);

    /// One step of one body.
    void Update(KessBody& body, bool collisionsEnabled = true);
    /// One step of all bodies.
    void Update();

    const std::vector<KessBody*>& Bodies() const { return bodies; }

    // --- Questions about the present, or about the moving bodies' past so many steps behind ------------------------
    // Static bodies are found first, then the moving ones in the order of their list. Of two that a cast hits equally
    // far away it takes the first.

    KessBodyList QueryPoint(KessVec2 point, const KessBodyFilter& filter, int ticksBehind = 0);
    KessBodyList QueryCircle(KessVec2 origin, float radius, const KessBodyFilter& filter, int ticksBehind = 0);
    /// Finds bodies by their present boxes; with categories given, only those that have one of them.
    KessBodyList QueryAABB(const KessAABB& box, const KessBodyFilter& filter, std::uint16_t categories = 0,
                           int ticksBehind = 0);
    /// Sweeps a circle along the ray; true when it hits.
    bool CircleCast(const KessRayCast& ray, float radius, KessRayResult& result, const KessBodyFilter& filter,
                    int ticksBehind = 0);

private:
    friend class KessBody;
    friend class KessBodyList;

    KessBody& AddBody(KessVec2 position, float radians, std::span<KessShape* const> shapes, KessBodyType type);
    void Move(KessBody& body);
    void UpdateProxy(KessBody& body);
    void CollideWithStatics(const KessBody& body);
    void PushOut(KessBody& body);
    KessBodyList LendBuffer();
    void TakeBack(std::vector<KessBody*>& buffer);
    bool IsListOut() const { return freeResultBuffers.size() < resultBuffers.size(); }
    void GiveBack(std::span<KessShape* const> shapes);
    template <class Test, class IsFound>
    void Find(KessBodyList& found, const KessAABB& region, std::uint16_t categories, const Test& test, int ticksBehind,
              const IsFound& isFound);

    const std::size_t historyLength;
    std::vector<KessBody*> bodies;
    std::vector<KessBody*> movingBodies;
    Broadphase dynamicBroadphase;
    Broadphase staticBroadphase;
    std::vector<Manifold> manifolds;  // of the last step

    std::vector<std::unique_ptr<std::vector<KessBody*>>> resultBuffers;
    std::vector<std::vector<KessBody*>*> freeResultBuffers;

    std::vector<std::unique_ptr<KessBody>> ownedBodies;
    std::vector<std::unique_ptr<KessShape>> ownedShapes;
    std::vector<KessBody*> freeBodies;
    std::vector<KessBody*> restingBodies;  // a list that is still out may hold them
    std::vector<KessCircle*> freeCircles;
    std::vector<KessPolygon*> freePolygons;
};

inline KessBodyList::~KessBodyList() {
    if (world) world->TakeBack(*bodies);
}

}  // namespace zandrel
