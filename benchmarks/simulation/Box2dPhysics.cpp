/*
 * Builds the bodies of a PhysicsScene in a Box2D world and answers the same calls as OwnPhysics,
 * so that one benchmark template can run either engine. The world owns the bodies; the list of
 * walkers only points to them, in the order of the scene, and that order gives the index for
 * placing, moving and reading them. Area queries and casts with a radius first gather fixtures by
 * bounding box through VisitFixtures, then test each one more closely. A cast without a radius
 * goes straight to Box2D's ray cast.
 */
#include "Box2dPhysics.h"

#include <box2d/b2_distance.h>

namespace zandrel {

namespace {

b2Vec2 From(KessVec2 v) {
    return {v.x, v.y};
}

// Takes the corners in either order: (3, 0) and (1, 2) with a margin of 0.5 give the box from
// (0.5, -0.5) to (3.5, 2.5).
b2AABB BoxAround(b2Vec2 a, b2Vec2 b, float margin) {
    return {b2Min(a, b) - b2Vec2(margin, margin), b2Max(a, b) + b2Vec2(margin, margin)};
}

/// Hands every fixture near a box to a function.
template <class Visit>
void VisitFixtures(const b2World& world, const b2AABB& box, const Visit& visit) {
    struct Callback : b2QueryCallback {
        explicit Callback(const Visit& called) : visit(called) {}
        bool ReportFixture(b2Fixture* fixture) override {
            visit(*fixture);
            // True lets the query go on; false would end it at this fixture.
            return true;
        }
        const Visit& visit;
    } callback(visit);
    // Box2D's tree keeps enlarged boxes, so fixtures just outside are handed over too, and the
    // visitor has to test again.
    world.QueryAABB(&callback, box);
}

}  // namespace

Box2dPhysics::Box2dPhysics(const PhysicsScene& scene) {
    constexpr std::uint16_t WALL = 1;
    constexpr std::uint16_t WALKER = 2;
    // A walker moves 5 * 0.05 = 0.25 cells in a step, less than its radius of 0.4, so it cannot
    // jump through a wall even without continuous collision.
    world.SetContinuousPhysics(false);
    for (const KessVec2 wall : scene.walls) {
        b2BodyDef definition;
        definition.position = From(wall);
        b2PolygonShape cell;
        // SetAsBox takes half the width and height, so this is a cell of 1 × 1.
        cell.SetAsBox(0.5F, 0.5F);
        b2FixtureDef fixture;
        fixture.shape = &cell;
        fixture.filter.categoryBits = WALL;
        fixture.filter.maskBits = WALKER;
        world.CreateBody(&definition)->CreateFixture(&fixture);
    }
    for (const PhysicsScene::Walker& walker : scene.walkers) {
        b2BodyDef definition;
        definition.type = b2_dynamicBody;
        definition.position = From(walker.start);
        definition.fixedRotation = true;
        b2CircleShape circle;
        circle.m_radius = PhysicsScene::WALKER_RADIUS;
        b2FixtureDef fixture;
        fixture.shape = &circle;
        fixture.density = 1;
        // Without friction, a walker pushed against a wall slides along it and is not slowed.
        fixture.friction = 0;
        fixture.filter.categoryBits = WALKER;
        // Two fixtures collide only if the mask of each holds the category of the other. This one
        // lacks WALKER, so walkers pass through one another.
        fixture.filter.maskBits = WALL;
        walkers.push_back(world.CreateBody(&definition));
        walkers.back()->CreateFixture(&fixture);
    }
}

void Box2dPhysics::Place(std::size_t walker, KessVec2 position) {
    walkers[walker]->SetTransform(From(position), 0);
}

KessVec2 Box2dPhysics::PositionOf(std::size_t walker) const {
    const b2Vec2 position = walkers[walker]->GetPosition();
    return {position.x, position.y};
}

void Box2dPhysics::Step(std::span<const KessVec2> velocities) {
    constexpr int VELOCITY_ITERATIONS = 1;  // one contact never waits for another here
    constexpr int POSITION_ITERATIONS = 1;
    // velocities[i] belongs to walkers[i], so the span needs at least as many entries as there are
    // walkers.
    for (std::size_t i = 0; i < walkers.size(); ++i)
        walkers[i]->SetLinearVelocity(From(velocities[i]));
    world.Step(0.05F, VELOCITY_ITERATIONS, POSITION_ITERATIONS);
}

std::size_t Box2dPhysics::CountInCircle(KessVec2 center, float radius) {
    b2CircleShape circle;
    circle.m_radius = radius;
    const b2Transform place(From(center), b2Rot(0));
    std::size_t count = 0;
    VisitFixtures(world, BoxAround(place.p, place.p, radius), [&](const b2Fixture& fixture) {
        if (b2TestOverlap(&circle, 0, fixture.GetShape(), 0, place, fixture.GetBody()->GetTransform())) ++count;
    });
    return count;
}

std::size_t Box2dPhysics::CountInBox(KessVec2 center, KessVec2 extents) {
    const b2AABB box{From(center - extents), From(center + extents)};
    std::size_t count = 0;
    VisitFixtures(world, box, [&](const b2Fixture& fixture) {
        // Only boxes are compared, so a walker counts as soon as its bounding box overlaps, even
        // if its circle does not reach the corner.
        if (b2TestOverlap(box, fixture.GetAABB(0))) ++count;
    });
    return count;
}

bool Box2dPhysics::Cast(const PhysicsScene::Way& way, float radius) {
    b2CircleShape circle;
    circle.m_radius = radius;
    b2ShapeCastInput input;
    input.proxyB.Set(&circle, 0);
    input.transformB.Set(From(way.from), 0);
    input.translationB = From(way.to - way.from);
    // Fractions of the way run from 0 to 1, so 2 stands for no hit and makes the result false.
    float nearest = 2;
    VisitFixtures(world, BoxAround(From(way.from), From(way.to), radius), [&](const b2Fixture& fixture) {
        input.proxyA.Set(fixture.GetShape(), 0);
        input.transformA = fixture.GetBody()->GetTransform();
        b2ShapeCastOutput output;
        if (b2ShapeCast(&output, &input)) nearest = b2Min(nearest, output.lambda);
    });
    return nearest <= 1;
}

bool Box2dPhysics::Cast(const PhysicsScene::Way& way) {
    struct Nearest : b2RayCastCallback {
        float ReportFixture(b2Fixture*, const b2Vec2&, const b2Vec2&, float fraction) override {
            hit = true;
            // Cuts the ray off at this hit, so that only nearer fixtures are still reported.
            return fraction;
        }
        bool hit = false;
    } nearest;
    world.RayCast(&nearest, From(way.from), From(way.to));
    return nearest.hit;
}

}  // namespace zandrel
