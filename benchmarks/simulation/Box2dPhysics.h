#pragma once

#include <box2d/box2d.h>
#include <cstddef>
#include <span>
#include <vector>

#include "PhysicsScene.h"

namespace zandrel {

/// The same scene in Box2D, set up for what the game needs: no gravity, nothing turns, and walkers meet walls only.
class Box2dPhysics {
public:
    explicit Box2dPhysics(const PhysicsScene& scene);

    void Place(std::size_t walker, KessVec2 position);
    KessVec2 PositionOf(std::size_t walker) const;
    void Step(std::span<const KessVec2> velocities);
    std::size_t CountInCircle(KessVec2 center, float radius);
    std::size_t CountInBox(KessVec2 center, KessVec2 extents);
    bool Cast(const PhysicsScene::Way& way, float radius);
    /// A line has a faster way of its own.
    bool Cast(const PhysicsScene::Way& way);

private:
    b2World world{{0, 0}};
    std::vector<b2Body*> walkers;
};

}  // namespace zandrel
