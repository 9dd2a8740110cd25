#include <gtest/gtest.h>
#include <string>

#include "client/TestClient.h"
#include "client/objects/Scaveno.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Template.h"

namespace zandrel {
namespace {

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
                        cart.Add<ScavenoRecyclableObject>();
                        cart.Add<Listener>();
                        SceneObject& wheel = cart.Child("Wheel");
                        wheel.Add<ScavenoRecyclableObject>();
                        wheel.Add<Listener>();
                    }};

struct ScavenoTest : testing::Test {
    void SetUp() override { course.clear(); }

    TestClient client;
    Scaveno& pool = *client.hub->scaveno;
};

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

TEST_F(ScavenoTest, NothingReachesTheNextUseOfAnObject) {
    SceneObject& cart = pool.Spawn(Cart);
    const Ref<SceneObject> firstUse(&cart);
    pool.DespawnAfterDelay(cart, 1);
    PunchScale(cart, {1, 1}, 1);
    client.Run(0.1F);
    ASSERT_NE(cart.transform.LocalScale().x, 1);
    pool.Despawn(&cart);
    EXPECT_EQ(&pool.Spawn(Cart), &cart);
    EXPECT_FALSE(firstUse);
    client.Run(2);
    EXPECT_TRUE(cart.IsActive());
    EXPECT_EQ(cart.transform.LocalScale().x, 1);
}

}  // namespace
}  // namespace zandrel
