/*
 * Tests the queries for points, circles and boxes: what counts as a hit, how filters and
 * categories choose, in which order bodies come, and what happens when the world changes during a
 * walk over the result. One test moves, destroys and adds bodies at random and compares each
 * answer with a plain look at the whole list. The last one asks about past positions, which a
 * world keeps only when it is created with a history.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

#include "core/Random.h"
#include "rules/math/KessMath.h"
#include "rules/physics/TestWorld.h"

namespace zandrel {
namespace {

constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();
constexpr float INFINITE = std::numeric_limits<float>::infinity();

TEST(QueryTest, EdgesCountForPointsAndCirclesButNotForBoxes) {
    TestWorld world;
    world.Wall({});
    // The wall reaches 0.5 from its centre, so its corner lies 0.7071 from (1, 1): a circle of 0.7
    // misses it and one of 0.71 does not. A box of half size 0.5 at (1, 0) shares an edge with the
    // wall, which is not enough for boxes. A size or place that is no number finds nothing, while
    // an infinite box finds what is there.
    const struct {
        const char* name;
        std::size_t found;
        std::size_t expected;
    } cases[] = {
        {"point inside", world.QueryPoint({0.4F, 0.4F}, {}).size(), 1},
        {"point on the edge", world.QueryPoint({0.5F, 0.25F}, {}).size(), 1},
        {"point outside", world.QueryPoint({0.501F, 0}, {}).size(), 0},
        {"circle that touches a side", world.QueryCircle({1, 0}, 0.5F, {}).size(), 1},
        {"circle beside the corner", world.QueryCircle({1, 1}, 0.7F, {}).size(), 0},
        {"circle over the corner", world.QueryCircle({1, 1}, 0.71F, {}).size(), 1},
        {"circle without size", world.QueryCircle({0.25F, 0}, 0, {}).size(), 1},
        {"box that overlaps", world.QueryAABB(KessAABB({1, 0}, 0.51F), {}).size(), 1},
        {"box that touches", world.QueryAABB(KessAABB({1, 0}, 0.5F), {}).size(), 0},
        {"box that is no number", world.QueryAABB(KessAABB({NOT_A_NUMBER, 0}, 5), {}).size(), 0},
        {"circle that is no number", world.QueryCircle({0, 0}, NOT_A_NUMBER, {}).size(), 0},
        {"the whole plane", world.QueryAABB(KessAABB({}, INFINITE), {}).size(), 1},
    };
    for (const auto& [name, found, expected] : cases)
        EXPECT_EQ(found, expected) << name;
}

TEST(QueryTest, ChoosesByCategoryAndFilterAndNamesStaticBodiesFirst) {
    TestWorld world;
    KessBody& walker = world.Walker({});
    KessBody& wall = world.Wall({});
    // 5 has the bits 1 and 4. A query for category 1 therefore finds the walker and one for 2 does
    // not; category 0 means no choice by category.
    walker.SetQueryFilterBits(5);
    const KessAABB box({}, 1);
    const auto find = [&](const KessBodyFilter& filter, std::uint16_t categories = 0) {
        return world.QueryAABB(box, filter, categories).Copy();
    };
    using Bodies = std::vector<KessBody*>;
    // The walker was created first, yet the static wall leads the result.
    EXPECT_EQ(find({}), (Bodies{&wall, &walker}));
    EXPECT_EQ(find({}, 1), Bodies{&walker});
    EXPECT_EQ(find({}, 2), Bodies{});
    EXPECT_EQ(find(KessBodyFilter::FilterAll()), Bodies{});
    EXPECT_EQ(find([&](const KessBody& body) { return &body != &wall; }), Bodies{&walker});
    // FilterStatic names what is left out, not what is found, and so does FilterDynamic.
    EXPECT_EQ(find(KessBodyFilter::FilterStatic()), Bodies{&walker});
    EXPECT_EQ(find(KessBodyFilter::FilterDynamic()), Bodies{&wall});
}

TEST(QueryTest, OfTwoThatAreHitEquallyFarAwayTheOneBeforeInTheListIs) {
    TestWorld world;
    KessBody& gone = world.Walker({0, 9});
    KessBody& second = world.Walker({0, 3});
    KessBody& third = world.Walker({0, -3});
    const auto hitFrom = [&](KessVec2 origin) {
        KessRayResult hit;
        // Both walkers lie 3 beside the way, and the radii add up to 2.9 + 0.5 = 3.4. The touch
        // comes sqrt(3.4 * 3.4 - 9) = 1.6 before x = 0 for each, so the distance is 3.4 both times
        // and only the list decides.
        world.CircleCast(KessRayCast(origin, origin + KessVec2{9, 0}), 2.9F, hit, {});
        return hit.Body();
    };
    EXPECT_EQ(hitFrom({-5, 0}), &second);
    world.DestroyBody(gone);  // the last of the list takes its place
    EXPECT_EQ(hitFrom({-5, 0}), &third);
    EXPECT_EQ(world.QueryAABB(KessAABB({}, 5), {}).Copy(), (std::vector{&third, &second}));
}

// Bodies of all sizes, far apart and on the move: nothing may be overlooked, and nothing found twice.
TEST(QueryTest, FindsExactlyWhatALookAtEveryBodyFinds) {
    TestWorld world;
    Random random(11);
    const auto somewhere = [&] {
        // A fifth of the places spread over a far larger area, so bodies and queries also lie well
        // away from the crowd.
        const float reach = random.Chance(0.2F) ? 300 : 12;
        const float x = random.Float(-reach, reach);
        return KessVec2{x, random.Float(-reach, reach)};
    };
    const auto addOne = [&] {
        switch (random.Int(0, 4)) {
            case 0:
                return &world.Wall(somewhere(), random.Float(0, 6));
            case 1:
                return &world.Pillar(somewhere(), random.Float(0.1F, 20));
            default:
                return &world.Walker(somewhere(), random.Float(0.1F, 1.5F));
        }
    };
    for (int i = 0; i < 400; ++i)
        addOne();
    // Unlike a corner that is no number, such a place is accepted. The body must not disturb the
    // search for the others.
    world.Wall({NOT_A_NUMBER, 0});

    for (int round = 0; round < 500; ++round) {
        // The comparison relies on this list following the changes below. Each round destroys one
        // body and adds one, so their number stays the same.
        const std::vector<KessBody*>& all = world.Bodies();
        random.Pick(all)->Set(somewhere(), random.Float(0, 6));
        world.DestroyBody(*random.Pick(all));
        addOne();

        const KessVec2 center = somewhere();
        const float size = random.Float(0, 15);
        // Sorts both lists, since the order does not matter here. A body found twice still fails,
        // because the found list is then longer than the expected one.
        const auto expectSame = [&](std::vector<KessBody*> found, auto&& isThere) {
            std::vector<KessBody*> expected;
            std::copy_if(all.begin(), all.end(), std::back_inserter(expected), isThere);
            std::sort(found.begin(), found.end());
            std::sort(expected.begin(), expected.end());
            EXPECT_EQ(found, expected) << "round " << round;
        };
        const KessAABB box(center, KessVec2{size, 30});
        expectSame(world.QueryAABB(box, {}).Copy(), [&](KessBody* body) { return body->AABB().Intersect(box); });
        expectSame(world.QueryCircle(center, size, {}).Copy(),
                   [&](KessBody* body) { return body->QueryCircle(center, size); });
        expectSame(world.QueryPoint(center, {}).Copy(), [&](KessBody* body) { return body->QueryPoint(center); });
    }
}

// A hit can blow up what stands beside the victim, and new things take the place of the old ones.
TEST(QueryTest, AWalkOverTheFoundBodiesSurvivesWhatItCauses) {
    TestWorld world;
    KessBody* const walls[] = {&world.Wall({0, 0}), &world.Wall({1, 0}), &world.Wall({2, 0})};
    const std::vector<KessBody*> order = world.QueryAABB(KessAABB({}, 5), {}).Copy();
    std::vector<KessBody*> seen;
    // The loop runs over the live result, not a copy, while its body asks other queries, destroys
    // a wall and adds pillars. The wall destroyed in the first round must be skipped, which leaves
    // two rounds.
    for (KessBody* body : world.QueryAABB(KessAABB({}, 5), {})) {
        seen.push_back(body);
        // Counts the pillars of the earlier rounds: none in the first, one in the second. A nested
        // query thus sees new bodies at once without disturbing the outer walk.
        EXPECT_EQ(world.QueryCircle({0, 9}, 1, {}).size(), seen.size() - 1);
        if (seen.size() == 1) world.DestroyBody(*order[1]);
        // The memory of a destroyed body must not be handed out during the walk, or the loop would
        // come upon a pillar in place of the wall.
        EXPECT_NE(&world.Pillar({0, 9}, 0.5F), order[1]);
    }
    EXPECT_EQ(seen, (std::vector{order[0], order[2]}));
    EXPECT_EQ(&world.Wall({}), order[1]) << "free again once nobody walks";
    EXPECT_EQ(std::size(walls), order.size());
}

TEST(QueryTest, TheWorldRemembersWhereMovingBodiesWere) {
    TestWorld world(3);
    KessBody& walker = world.Walker({}, 0.25F);
    for (int step = 0; step < 5; ++step)
        world.Step(walker, {20, 0});  // one unit a step

    const struct {
        int ticksBehind;
        float x;
    } cases[] = {{0, 5}, {1, 4}, {2, 3}, {3, 2}, {9, 2}};
    for (const auto& [ticksBehind, x] : cases) {
        EXPECT_EQ(world.QueryPoint({x, 0}, {}, ticksBehind).size(), 1U) << ticksBehind;
        // The place one unit ahead must be empty: the gap to the walker is 0.75, more than the
        // radius of 0.5. This shows that the present, or a later tick, is not found as well.
        EXPECT_EQ(world.QueryCircle({x + 1, 0}, 0.5F, {}, ticksBehind).size(), 0U) << ticksBehind;
        KessRayResult hit;
        EXPECT_TRUE(world.CircleCast(KessRayCast({x, 4}, {x, 0}), 0.25F, hit, {}, ticksBehind)) << ticksBehind;
        EXPECT_NEAR(hit.distance, 3.5F, 0.0001F);
    }
    EXPECT_THROW(world.QueryPoint({}, {}, -1), std::out_of_range);
    EXPECT_THROW(world.QueryAABB({}, {}, 0, -1), std::out_of_range);
    EXPECT_EQ(walker.GetHistoryAABBs().size(), 3U);
    TestWorld forgetful;
    forgetful.Walker({});
    // Without a history a question about the past is no error, though a negative tick count is.
    EXPECT_EQ(forgetful.QueryPoint({}, {}, 3).size(), 1U) << "the present in place of the past";
}

}  // namespace
}  // namespace zandrel
