/*
 * Checks how far a circle travels along a straight way before it touches a body, which body that
 * is, and the normal there. The first test compares results worked out by hand, the second passes
 * a filter, and the third holds the cast against overlap queries on a circle moved in small steps.
 * Each test builds its own TestWorld, and the random one has a fixed seed.
 */
#include <gtest/gtest.h>
#include <limits>

#include "core/Random.h"
#include "rules/math/KessMath.h"
#include "rules/physics/TestWorld.h"

namespace zandrel {
namespace {

constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();

TEST(CircleCastTest, ReportsWhereTheCircleFirstTouches) {
    constexpr float NONE = -1;
    const float diagonal = std::sqrt(0.5F);
    // Walls are squares of side 1, so the one at (3, 0) has its left face at 2.5 and stops a
    // circle of 0.4 at 2.1. Over its corner (2.5, 0.5), a way at y = 0.899 passes 0.399 higher,
    // and 2.5 - sqrt(0.16 - 0.1592) gives 2.4717. An overlap at the start counts as distance 0
    // with a zero normal, but a way without length hits nothing, even with radius 5.
    const struct {
        const char* name;
        KessRayCast way;
        float radius;
        float distance;
        KessVec2 normal;
    } cases[] = {
        {"straight into a wall", {{0, 0}, {5, 0}}, 0.4F, 2.1F, {-1, 0}},
        {"from above, the other zero", {{3, 5}, {-0.0F, -1}, 9}, 0.4F, 4.1F, {0, 1}},
        {"a hair beside the wall", {{0, 0.901F}, {5, 0.901F}}, 0.4F, NONE, {}},
        {"a hair over its corner", {{0, 0.899F}, {5, 0.899F}}, 0.4F, 2.4717F, {-0.0707F, 0.9975F}},
        {"along its side", {{0, -0.85F}, {5, -0.85F}}, 0.4F, 2.3064F, {-0.4841F, -0.875F}},
        {"a line through it", {{0, 0.25F}, {5, 0.25F}}, 0, 2.5F, {-1, 0}},
        {"too short", {{0, 0}, {2, 0}}, 0.4F, NONE, {}},
        {"away from it", {{1, 0}, {-5, 0}}, 0.4F, NONE, {}},
        {"no length", {{0, 0}, {0, 0}}, 5, NONE, {}},
        {"no number", {{NOT_A_NUMBER, 0}, {5, 0}}, 0.4F, NONE, {}},
        {"begins inside", {{2.4F, 0}, {5, 0}}, 0.4F, 0, {}},
        {"a pillar", {{-3, 0}, {-3, 9}}, 0.5F, 4, {0, -1}},
        {"beside the pillar's middle", {{-2.5F, 0}, {-2.5F, 9}}, 0.5F, 4.134F, {0.5F, -0.866F}},
        {"the tip of a slanted wall", {{0, -9}, {0, -3}}, 0.25F, 2.75F - diagonal, {0, -1}},
        {"the face of a slanted wall", {{-3, -9}, {3, -3}}, 0.5F, 3 * std::sqrt(2.0F) - 1, {-diagonal, -diagonal}},
        {"the nearer of two", {{-3, 9}, {-3, -9}}, 0.25F, 3.25F, {0, 1}},
    };
    TestWorld world;
    world.Wall({3, 0});
    // Turned by 45 degrees, the square has a tip 0.7071 below its centre. Coming from y = -9, a
    // circle of 0.25 therefore travels 3 - 0.7071 - 0.25.
    world.Wall({0, -6}, KessMath::PI / 4);
    world.Pillar({-3, 5}, 0.5F);
    for (const auto& [name, way, radius, distance, normal] : cases) {
        KessRayResult hit;
        EXPECT_EQ(world.CircleCast(way, radius, hit, {}), distance != NONE) << name;
        if (distance == NONE) continue;
        EXPECT_NEAR(hit.distance, distance, 0.001F) << name;
        EXPECT_NEAR(hit.normal.x, normal.x, 0.001F) << name;
        EXPECT_NEAR(hit.normal.y, normal.y, 0.001F) << name;
    }
}

TEST(CircleCastTest, LooksPastWhatTheFilterRejects) {
    TestWorld world;
    KessBody& near = world.Wall({3, 0});
    KessBody& far = world.Wall({6, 0});
    KessRayResult hit;
    // True keeps a body in the search. Without near the circle stops at 6 - 0.5 - 0.5 = 5, with it
    // at 2.
    const auto isNotNear = [&](const KessBody& body) { return &body != &near; };
    EXPECT_TRUE(world.CircleCast(KessRayCast({0, 0}, {9, 0}), 0.5F, hit, isNotNear));
    EXPECT_EQ(hit.Body(), &far);
    EXPECT_TRUE(world.CircleCast(KessRayCast({0, 0}, {9, 0}), 0.5F, hit, {})) << "a nearer hit replaces the old one";
    EXPECT_EQ(hit.Body(), &near);
}

// Against a circle that is carried along the way in tiny steps, through walls at all angles.
TEST(CircleCastTest, AgreesWithACircleCarriedAlongTheWay) {
    constexpr float STEP = 0.005F;
    constexpr float TOLERANCE = 0.001F;
    TestWorld world;
    Random random(3);
    const auto somewhere = [&] {
        const float x = random.Float(-10, 10);
        return KessVec2{x, random.Float(-10, 10)};
    };
    for (int i = 0; i < 60; ++i) {
        const KessVec2 place = somewhere();
        if (i % 3 == 0) {
            world.Pillar(place, random.Float(0.2F, 0.6F));
        } else {
            world.Wall(place, i % 3 == 1 ? 0 : random.Float(0, 6));
        }
    }
    for (int round = 0; round < 2000; ++round) {
        // Drawn in a statement of its own, because the order in which two arguments of one call
        // are evaluated is unspecified and would swap the ends of the way.
        const KessVec2 from = somewhere();
        const KessRayCast way(from, somewhere());
        const float radius = random.Float(0.05F, 0.6F);
        KessRayResult hit;
        const bool isHit = world.CircleCast(way, radius, hit, {});
        // Up to the hit, or along the whole way after a miss, the slightly smaller circle must
        // overlap nothing. With a hit at distance 0 this is negative and the loop is skipped.
        const float free = isHit ? hit.distance - TOLERANCE : way.distance;
        for (float distance = 0; distance < free; distance += STEP) {
            const KessVec2 place = way.origin + way.direction * distance;
            ASSERT_TRUE(world.QueryCircle(place, radius - TOLERANCE, {}).empty()) << "overlooked in round " << round;
        }
        if (!isHit) continue;
        // The opposite check: at the reported distance a slightly larger circle must overlap the
        // reported body. The tolerance absorbs rounding on either side.
        ASSERT_TRUE(hit.Body()->QueryCircle(hit.ComputePoint(way), radius + TOLERANCE)) << "invented, round " << round;
    }
}

}  // namespace
}  // namespace zandrel
