/*
 * Exercises the world's stepping and the life of its bodies: speed limits, forces, pushing out of
 * walls, collision filters, teleports, refused shapes and reuse from the pool. Most tests create a
 * few bodies in a fresh TestWorld, step one of them and compare its position with a value worked
 * out from a step of 0.05 seconds. The last test boils many steps down to one checksum, which
 * makes even a difference in the last bit of a float visible.
 */
#include <algorithm>
#include <bit>
#include <gtest/gtest.h>
#include <limits>

#include "core/Random.h"
#include "rules/math/KessMath.h"
#include "rules/physics/TestWorld.h"

namespace zandrel {
namespace {

constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();
constexpr float INFINITE = std::numeric_limits<float>::infinity();

TEST(KessWorldTest, AStepMovesByTheCommandedSpeedUpToTheLimit) {
    // One step lasts 0.05 seconds, so a speed of 4 moves the walker by 0.2. The limit shortens the
    // vector and keeps its direction: (30, 40) has length 50, becomes (3, 4) and moves by (0.15,
    // 0.2). A negative limit means none. The square of 1e30 overflows a float, and such a speed,
    // like one that is infinite or no number, moves nothing.
    const struct {
        const char* name;
        KessVec2 velocity;
        float maxSpeed;
        KessVec2 expected;
    } cases[] = {
        {"below the limit", {4, 0}, 5, {0.2F, 0}},
        {"capped", {10, 0}, 5, {0.25F, 0}},
        {"capped along its direction", {30, 40}, 5, {0.15F, 0.2F}},
        {"no limit", {100, 0}, -1, {5, 0}},
        {"beyond what can be squared", {1e30F, 0}, 5, {}},
        {"no number", {NOT_A_NUMBER, 3}, 5, {}},
        {"infinite", {0, -INFINITE}, 5, {}},
    };
    for (const auto& [name, velocity, maxSpeed, expected] : cases) {
        TestWorld world;
        KessBody& walker = world.Walker({});
        walker.SetMaxSpeed(maxSpeed);
        world.Step(walker, velocity);
        ExpectNear(walker.Position(), expected, name);
    }
}

TEST(KessWorldTest, ForcesActForOneStepHalfBeforeTheMoveAndHalfAfterIt) {
    TestWorld world;
    KessShape* shape = &world.CreateCircleBodySpace({}, 0.5F);
    KessBody& ball = world.CreateDynamicBody({}, 0, {&shape, 1}, false);
    // An acceleration of 20 adds a speed of 1 in one step. Half of it counts before the move,
    // hence 0.5 * 0.05 = 0.025, and the velocity reads 1 afterwards.
    ball.AddForce(KessVec2{20, 0} * ball.mass);
    // The angle grows under a negative torque: 8 * 0.05 gives a spin of 0.4, and half of that over
    // the step turns the ball by 0.01.
    ball.torque = -8 * ball.inertia;
    // Added to the position as it is, without the step time, and for one step: y becomes 0.5,
    // stays there in the second step, and the linear velocity shows nothing of it.
    ball.biasVelocity = {0, 0.5F};
    world.Update();
    ExpectNear(ball.Position(), {0.025F, 0.5F}, "after the first step");
    ExpectNear(ball.LinearVelocity(), {1, 0}, "after the first step");
    EXPECT_NEAR(ball.angle, 0.01F, 0.0001F);
    EXPECT_NEAR(ball.AngularVelocity(), 0.4F, 0.0001F);
    // Scales speed and spin before the move. The speed of 1 falls to 0.5 and adds 0.025, the spin
    // of 0.4 falls to 0.2 and adds 0.01.
    ball.damping = 0.5F;
    world.Update();
    ExpectNear(ball.Position(), {0.05F, 0.5F}, "after the second step");
    EXPECT_NEAR(ball.angle, 0.02F, 0.0001F);
}

TEST(KessWorldTest, AMovingBodyIsPushedOutOfWalls) {
    constexpr float EIGHTH = KessMath::PI / 4;
    const float diagonal = std::sqrt(0.5F);
    struct Place {
        KessVec2 position;
        float radians = 0;
    };
    // A walker has radius 0.5 here, so it rests 1 from the centre of a straight wall. One step
    // removes the whole overlap. Pushes of several walls add up: at (0.8, 0.5) each of the two in
    // a row gives 0.2, which ends at 1.2 and not at 1. In the very middle no direction is nearer
    // than another, and the walker must still leave, towards +x.
    const struct {
        const char* name;
        std::vector<Place> walls;
        KessVec2 start;
        KessVec2 expected;
    } cases[] = {
        {"beside it", {{{0, 0}}}, {0.8F, 0}, {1, 0}},
        {"touching it", {{{0, 0}}}, {1, 0.25F}, {1, 0.25F}},
        {"at its corner", {{{0, 0}}}, {0.8F, 0.8F}, {0.5F + diagonal / 2, 0.5F + diagonal / 2}},
        {"deep inside", {{{0, 0}}}, {0.1F, 0}, {1, 0}},
        {"in the very middle", {{{0, 0}}}, {0, 0}, {1, 0}},
        {"both walls of a row push in full", {{{0, 0}}, {{0, 1}}}, {0.8F, 0.5F}, {1.2F, 0.5F}},
        {"into the corner of a room", {{{1, 0}}, {{0, 1}}}, {0.2F, 0.2F}, {0, 0}},
        {"touching a slanted face", {{{0, 0}, EIGHTH}}, {diagonal, diagonal}, {diagonal, diagonal}},
        {"beside a slanted face", {{{0, 0}, EIGHTH}}, {0.5F, 0.5F}, {diagonal, diagonal}},
        {"far out on a large map", {{{400, -300}}}, {400.75F, -300}, {401, -300}},
    };
    for (const auto& [name, walls, start, expected] : cases) {
        TestWorld world;
        for (const Place& wall : walls)
            world.Wall(wall.position, wall.radians);
        KessBody& walker = world.Walker(start);
        world.Step(walker);
        ExpectNear(walker.Position(), expected, name);
    }
}

TEST(KessWorldTest, ABoxIsPushedOncePerContact) {
    TestWorld world;
    world.Wall({});
    // The boxes overlap by 0.1 in x, between 0.4 and 0.5. Two contacts push by 0.1 each, so the
    // crate ends at 1.1.
    KessBody& crate = world.Crate({0.9F, 0.2F});  // a corner of each lies in the other
    world.Step(crate);
    ExpectNear(crate.Position(), {1.1F, 0.2F}, "twice 0.1");
}

TEST(KessWorldTest, OnlyWallsThatBothSidesAcceptStopABody) {
    TestWorld world;
    KessBody& wall = world.Wall({});
    // Stands exactly where the second walker will end, which shows that walkers do not push each
    // other.
    world.Walker({1, 0});
    KessBody& walker = world.Walker({0.8F, 0});

    walker.collisionFilter = KessBodyFilter::FilterAll();
    world.Step(walker);
    EXPECT_EQ(walker.Position(), (KessVec2{0.8F, 0}));

    // An empty filter accepts everything. Now the wall refuses instead of the walker, and one
    // refusal is enough to let the walker stay in the wall.
    walker.collisionFilter = {};
    wall.collisionFilter = KessBodyFilter::FilterAll();
    world.Step(walker);
    EXPECT_EQ(walker.Position(), (KessVec2{0.8F, 0}));

    wall.collisionFilter = {};
    world.Step(walker);
    ExpectNear(walker.Position(), {1, 0}, "through the other walker");
}

TEST(KessWorldTest, ATeleportedBodyKeepsItsSpeedAndIsFoundAtItsNewPlace) {
    TestWorld world;
    KessBody& walker = world.Walker({});
    KessBody& wall = world.Wall({5, 5});
    walker.SetLinearVelocity({1, 2});
    walker.Set({90, 0}, 0);
    // Static bodies can be moved too, and the queries must then find them at the new place and no
    // longer at the old one, without a step in between.
    wall.Set({-60, 5}, 0);
    EXPECT_EQ(walker.LinearVelocity(), (KessVec2{1, 2}));
    EXPECT_EQ(walker.AABB().left, 89.5F);
    EXPECT_EQ(world.QueryPoint({90, 0}, {})[0], &walker);
    EXPECT_EQ(world.QueryPoint({-60, 5}, {})[0], &wall);
    EXPECT_TRUE(world.QueryPoint({5, 5}, {}).empty());
}

TEST(KessWorldTest, RefusesWhatCannotBeABody) {
    TestWorld world;
    // A polygon needs at least three corners that span an area, run clockwise and are numbers.
    const std::vector<KessVec2> shapes[] = {
        {},
        {{0, 0}, {1, 1}},
        {{1, 1}, {1, 1}, {1, 1}, {1, 1}},
        {{-1, 1}, {-1, -1}, {1, -1}, {1, 1}},  // counter-clockwise
        {{0, NOT_A_NUMBER}, {1, 0}, {0, -1}},
    };
    for (const std::vector<KessVec2>& vertices : shapes)
        EXPECT_THROW(world.CreatePolygonBodySpace(vertices), std::invalid_argument);
    EXPECT_THROW(world.Walker({}, 0.005F), std::logic_error);
    EXPECT_THROW(world.Walker({}, NOT_A_NUMBER), std::logic_error);
    // A refused body must leave nothing behind in the list. This has to be checked before the next
    // line, which creates a wall that is valid.
    EXPECT_TRUE(world.Bodies().empty());
    EXPECT_THROW(world.Wall({}).GetRadius(), std::logic_error);
}

TEST(KessWorldTest, HandlesTellADestroyedBodyFromItsSuccessor) {
    TestWorld world;
    KessBody& first = world.Walker({1, 0});
    KessBody& second = world.Walker({2, 0});
    first.SetMaxSpeed(3);
    first.SetQueryFilterBits(7);
    // The handle must turn false on destruction and stay false when the same memory holds a new
    // body, so comparing addresses would not be enough.
    const Ref<KessBody> handle = &first;
    world.DestroyBody(first);
    EXPECT_FALSE(handle);
    EXPECT_THROW(first.IsStatic(), std::logic_error);
    EXPECT_EQ(world.Bodies(), std::vector{&second});

    KessBody& successor = world.Walker({3, 0});
    EXPECT_EQ(&successor, &first);  // from the pool
    EXPECT_FALSE(handle);
    EXPECT_EQ(successor.QueryFilterBits(), 0);
    // Without a limit, 10 * 0.05 leads from 3 to 3.5. Had the old limit of 3 survived in the
    // reused body, it would end at 3.15.
    world.Step(successor, {10, 0});
    ExpectNear(successor.Position(), {3.5F, 0}, "no limit is left of the former life");
}

/// Where many walkers went among many walls.
std::uint64_t WalkAround(bool isBuiltBackwards) {
    TestWorld world;
    Random random(5);
    std::vector<std::pair<KessVec2, float>> walls;
    for (int i = 0; i < 120; ++i) {
        const float x = random.Float(-8, 8);
        const float y = random.Float(-8, 8);
        walls.push_back({{x, y}, random.Float(0, KessMath::TWO_PI)});
    }
    // Reversed after the drawing, so both variants take the same numbers from the generator and
    // differ in the order of building alone.
    if (isBuiltBackwards) std::reverse(walls.begin(), walls.end());
    for (const auto& [position, radians] : walls)
        world.Wall(position, radians);

    std::uint64_t checksum = 0;
    for (int i = 0; i < 20; ++i) {
        KessBody& walker = world.Walker({static_cast<float>(i % 5), static_cast<float>(i / 5)}, 0.4F);
        for (int step = 0; step < 100; ++step) {
            const float direction = random.Float(0, KessMath::TWO_PI);
            world.Step(walker, KessMath::Polar(direction) * 6);
            const KessVec2 position = walker.Position();
            // Takes the raw bits of the float after each step, so a deviation counts even if a
            // wall later evens it out. The unsigned arithmetic wraps around by definition.
            checksum = checksum * 31 + std::bit_cast<std::uint32_t>(position.x);
            checksum = checksum * 31 + std::bit_cast<std::uint32_t>(position.y);
        }
    }
    return checksum;
}

// Client and server must agree in the last bit, whatever compiler and options built them.
TEST(KessWorldTest, TheSameStepsGiveTheSameBitsEverywhere) {
    // This number depends on the seed, the order of the draws and each rounding on the way. A
    // change to any of them, intended or not, will show up here.
    EXPECT_EQ(WalkAround(false), 18395284256092635762U);
    EXPECT_EQ(WalkAround(true), WalkAround(false)) << "the order of building left a trace";
}

}  // namespace
}  // namespace zandrel
