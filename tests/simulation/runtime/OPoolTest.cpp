/*
 * Checks that a thing given back to a foreign pool, or twice to its own, never ends up with two
 * holders.
 */
#include <gtest/gtest.h>

#include "simulation/runtime/OPool.h"

namespace zandrel {
namespace {

struct Thing {
    OPool<Thing>* Pool = nullptr;
    void OnSpawn() {}
    void OnDespawn() {}
    void EndUse() {}
};

TEST(OPoolTest, NobodySharesAThingThatWasGivenBackTwiceOrToAnotherPool) {
    const auto nothing = [](Thing&) {};
    OPool<Thing> pool;
    OPool<Thing> other = pool.Clone();
    Thing& thing = pool.Spawn(nothing);
    other.Despawn(thing);
    EXPECT_EQ(other.Count(), 0U);
    for (int time = 0; time < 2; ++time)
        pool.Despawn(thing);
    // A thing that was stored twice would come out of both calls.
    EXPECT_NE(&pool.Spawn(nothing), &pool.Spawn(nothing));
}

}  // namespace
}  // namespace zandrel
