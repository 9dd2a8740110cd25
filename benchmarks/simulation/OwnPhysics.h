/*
 * Builds the bodies of a PhysicsScene in a KessWorld and offers the same calls as Box2dPhysics, so
 * the benchmark templates accept either class. Walls become static squares and walkers dynamic
 * circles, whose addresses are kept in the order of the scene. Placing, moving and reading a
 * walker go by that index, while queries and casts are passed on to the world.
 */
#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <vector>

#include "PhysicsScene.h"
#include "rules/physics/KessWorld.h"

namespace zandrel {

/// The scene in the game's own world.
class OwnPhysics {
public:
    explicit OwnPhysics(const PhysicsScene& scene) {
        // Corners relative to the middle of the body, half a cell away on each axis, which makes a
        // wall 1 × 1.
        constexpr std::array<KessVec2, 4> CELL{{{0.5F, 0.5F}, {0.5F, -0.5F}, {-0.5F, -0.5F}, {-0.5F, 0.5F}}};
        for (const KessVec2 wall : scene.walls) {
            KessShape* shape = &world.CreatePolygonBodySpace(CELL);
            world.CreateStaticBody(wall, 0, {&shape, 1});
        }
        for (const PhysicsScene::Walker& walker : scene.walkers) {
            KessShape* shape = &world.CreateCircleBodySpace({}, PhysicsScene::WALKER_RADIUS);
            walkers.push_back(&world.CreateDynamicBody(walker.start, 0, {&shape, 1}));
        }
    }

    void Place(std::size_t walker, KessVec2 position) { walkers[walker]->Set(position, 0); }
    KessVec2 PositionOf(std::size_t walker) const { return walkers[walker]->Position(); }

    void Step(std::span<const KessVec2> velocities) {
        for (std::size_t i = 0; i < walkers.size(); ++i) {
            walkers[i]->SetLinearVelocity(velocities[i]);
            // Each walker is updated by itself, right after it gets its velocity; there is no step
            // for the whole world.
            world.Update(*walkers[i]);
        }
    }

    std::size_t CountInCircle(KessVec2 center, float radius) { return world.QueryCircle(center, radius, {}).size(); }
    std::size_t CountInBox(KessVec2 center, KessVec2 extents) {
        return world.QueryAABB(KessAABB(center, extents), {}).size();
    }
    bool Cast(const PhysicsScene::Way& way, float radius) {
        KessRayResult hit;
        return world.CircleCast(KessRayCast(way.from, way.to), radius, hit, {});
    }
    // A line is cast as a circle of radius 0.
    bool Cast(const PhysicsScene::Way& way) { return Cast(way, 0); }

private:
    KessWorld world;
    std::vector<KessBody*> walkers;
};

}  // namespace zandrel
