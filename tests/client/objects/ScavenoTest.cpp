/*
 * Follows pooled objects through spawning, despawning and reuse. A cart with a wheel carries
 * listeners that write each callback into one shared text, whose order can then be compared as a
 * whole. The other tests look at identity, counts and references: what a second use may inherit,
 * how many instances a bin hands out and keeps, and when looping particles return.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "client/TestClient.h"
#include "client/objects/Scaveno.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Particles.h"
#include "engine/scene/Template.h"

namespace zandrel {
namespace {

// Global because the cart's template builds the listeners and knows nothing of the running test.
// SetUp empties it, or one test would read the lines of another.
std::string course;

/// Writes down what it hears.
struct Listener : Component {
    void OnCreated() override {
        object.Get<ScavenoRecyclableObject>().Bind(*this, 0, &Listener::OnSpawned, &Listener::OnAdded,
                                                   &Listener::OnDespawned);
    }
    void OnSpawned() { Note("spawned"); }
    void OnAdded() { Note("added"); }
    void OnDespawned() { Note("despawned"); }
    void Note(const char* what) const {
        course += object.name + " " + what + (object.IsActiveInHierarchy() ? "" : " inactive") + "\n";
    }
};

const Template Cart{"Cart", [](SceneObject& cart) {
                        // Comes before the listener on the same object, whose OnCreated fetches
                        // it.
                        cart.Add<ScavenoRecyclableObject>();
                        cart.Add<Listener>();
                        SceneObject& wheel = cart.Child("Wheel");
                        wheel.Add<ScavenoRecyclableObject>();
                        wheel.Add<Listener>();
                    }};

struct ScavenoTest : testing::Test {
    void SetUp() override { course.clear(); }

    TestClient client;
    // Initialised after the client it reaches into, as members follow the order of their
    // declaration.
    Scaveno& pool = *client.hub->scaveno;
};

// The preparation runs while the cart is still inactive. Then all hear spawned before any hears
// added, the parent first. On the way down the wheel precedes the cart and both are inactive
// already. The second Despawn leaves no line at all.
TEST_F(ScavenoTest, AnObjectIsSetUpFromTheRootAndTakenDownToIt) {
    SceneObject& cart = pool.Spawn(
        Cart, {3, 4}, 90, [](SceneObject& object) { course += object.IsActive() ? "too early\n" : "prepared\n"; });
    EXPECT_EQ(cart.transform.Position(), Vector3(3, 4, 0));
    pool.Despawn(&cart);
    pool.Despawn(&cart);
    EXPECT_EQ(course,
              "prepared\nCart spawned\nWheel spawned\nCart added\nWheel added\n"
              "Wheel despawned inactive\nCart despawned inactive\n");
}

// The first use leaves a despawn due after 1 second and an unfinished punch of the scale. The same
// object is handed out again, yet neither may touch it: two seconds later it is still active and
// its scale is 1.
TEST_F(ScavenoTest, NothingReachesTheNextUseOfAnObject) {
    SceneObject& cart = pool.Spawn(Cart);
    const Ref<SceneObject> firstUse(&cart);
    pool.DespawnAfterDelay(cart, 1);
    PunchScale(cart, {1, 1}, 1);
    client.Run(0.1F);
    ASSERT_NE(cart.transform.LocalScale().x, 1);
    pool.Despawn(&cart);
    EXPECT_EQ(&pool.Spawn(Cart), &cart);
    // The reference counts as empty although the address is unchanged, because it belongs to a use
    // that has ended.
    EXPECT_FALSE(firstUse);
    client.Run(2);
    EXPECT_TRUE(cart.IsActive());
    EXPECT_EQ(cart.transform.LocalScale().x, 1);
}

TEST_F(ScavenoTest, ABinKeepsToItsLimitAndToWhatItIsToKeep) {
    pool.ManageRecycleBin({.prefab = &Cart,
                           .imposeHardLimit = true,
                           .hardLimit = 3,
                           .cullExcessPrefabs = true,
                           .instancesToMaintainInPool = 1,
                           .cullInterval = 2});
    // Waiting carts are children of the pool's own object, so those in use are not counted.
    const auto countWaiting = [this] {
        return std::ranges::count_if(pool.object.Children(), [](const auto& child) { return child->name == "Cart"; });
    };
    std::vector<SceneObject*> inUse;
    // Ends only because the fourth Spawn returns null at the hard limit of 3.
    while (SceneObject* cart = pool.Spawn("Cart"))
        inUse.push_back(cart);
    EXPECT_EQ(inUse.size(), 3U);
    for (SceneObject* cart : inUse)
        pool.Despawn(cart);
    EXPECT_NE(pool.Spawn("Cart"), nullptr);
    EXPECT_EQ(countWaiting(), 2);
    // Of three carts one is out again and two wait. After 2.5 seconds the interval of 2 has passed
    // once and the surplus is culled down to the 1 to be kept.
    client.Run(2.5);
    EXPECT_EQ(countWaiting(), 1);
    pool.ManageRecycleBin({.prefab = &Cart, .instancesToPreallocate = 9});
    EXPECT_EQ(countWaiting(), 1) << "there is such a bin already";
    EXPECT_EQ(pool.Spawn("Wagon"), nullptr);
}

TEST_F(ScavenoTest, ParticlesWithoutAnEndComeBackToo) {
    const Template smoke{"Smoke", [](SceneObject& object) { object.Add<Particles>().loops = true; }};
    const Ref<SceneObject> cloud(&pool.Spawn(smoke));
    client.Run(0.1);
    EXPECT_TRUE(cloud);
    // One duration plus the longest lifetime is the time a cloud gets, even if it loops.
    client.Run(cloud->Get<Particles>().lifetime.to + cloud->Get<Particles>().duration);
    EXPECT_FALSE(cloud);
    // The template ends with this test while the pool lives on in the fixture, so the bin that
    // refers to it has to go first.
    pool.RemoveRecycleBin(smoke);
}

}  // namespace
}  // namespace zandrel
