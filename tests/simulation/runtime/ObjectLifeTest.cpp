/*
 * Follows objects from the pool into the scene and back, and the order in which their components
 * hear of it. A component that writes down each callback is the witness, and can also act from
 * inside its step to remove or create objects in the middle of a pass. Removal has two stages: the
 * component is told at once, but the object is despawned and loses its id only in a later pass.
 * Most tests call the passes of the scene by hand, so that each stage can be looked at separately.
 */
#include <gtest/gtest.h>
#include <string>

#include "simulation/Arena.h"
#include "simulation/runtime/IOComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectPoolManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Writes down what happens to it, and does in its step what the test asks for.
class Diary : public IOComponent {
public:
    void OnSpawn() override { text += "spawn "; }
    void Awake() override { text += "awake "; }
    void OnSpawnOld() override { text += "begin "; }
    void OnRemovedFromScene() override { text += "removed "; }
    void OnDespawn() override { text += "despawn "; }
    void FixedUpdate() override {
        text += "step ";
        // Without the copy, an action that clears inStep would destroy the function object while
        // it is still running.
        const std::function<void()> act = inStep;  // which may replace it
        if (act) act();
    }

    std::string text;
    std::function<void()> inStep;
};

class ObjectLifeTest : public testing::Test {
protected:
    void SetUp() override {
        arena.Start();
        arena.log.Clear();
    }
    // Takes an object from the pool but leaves it out of the scene, so that a test can still give
    // it components or children.
    ZandrelObject& Make(std::uint16_t id) {
        ZandrelObject& object = *match.objectManager->CreateGameObjectFromData(id, ObjectType::DECORATION_TILE_BLOCKER,
                                                                               0, {5, 5}, 0, CreateObjectEvent{});
        object.requiresFixedUpdates = true;
        return object;
    }
    // The diary is added before the object enters the scene, so that it sees the whole course. A
    // reused object hands back its earlier diary together with the old text, which a test has to
    // clear if it compares the text again.
    Diary& AddTo(ZandrelObject& object) {
        Diary& diary = object.AddComponent<Diary>();
        match.worldScene.Add(object);
        return diary;
    }

    Arena arena;
    ZandrelManager& match = *arena.match;
};

TEST_F(ObjectLifeTest, EachLifeHasTheSameCourse) {
    ZandrelObject& object = Make(60000);
    Diary& diary = AddTo(object);
    match.worldScene.FixedUpdate();
    // A disabled component gets no step, so only the first of the two passes leaves a trace in the
    // text.
    diary.enabled = false;
    match.worldScene.FixedUpdate();
    diary.enabled = true;
    match.objectManager->RemoveObjectFromScene(object);
    EXPECT_TRUE(match.GetServerObject(60000)) << "it goes at the next pass";
    // The half-second pass also clears away marked objects, so despawning does not depend on a
    // fixed step.
    match.worldScene.HalfSecondUpdate();
    EXPECT_EQ(diary.text, "spawn awake begin step removed despawn ");
    EXPECT_FALSE(match.GetServerObject(60000));

    diary.text.clear();
    ZandrelObject& next = Make(60001);
    ASSERT_EQ(&next, &object) << "the pool gives the last one back first";
    EXPECT_EQ(&AddTo(next), &diary);
    EXPECT_EQ(diary.text, "spawn awake begin ");
    EXPECT_EQ(arena.log.Text(), "");
}

TEST_F(ObjectLifeTest, ChildrenGoBackToTheirPoolWithTheirParent) {
    ZandrelObject& parent = Make(60000);
    // The child is of another type than its parent, so its return shows in a pool that the parent
    // does not use.
    match.objectManager->CreateGameObjectFromData(60001, ObjectType::WALL, 0, {5, 5}, 0, CreateObjectEvent{}, &parent);
    AddTo(parent);
    match.objectManager->RemoveObjectFromScene(parent);
    match.worldScene.FixedUpdate();
    EXPECT_TRUE(parent.GetChildren().empty());
    EXPECT_EQ(match.objectPoolManager->GetPool(ObjectType::WALL)->Count(), 1U);
}

TEST_F(ObjectLifeTest, WhoIsRemovedInAStepGetsNoMoreOfIt) {
    Diary& first = AddTo(Make(60000));
    ZandrelObject& victim = Make(60001);
    Diary& second = AddTo(victim);
    Diary* born = nullptr;
    // This runs in the middle of the pass, before the victim has had its step. The action clears
    // itself first, so that the second pass does not repeat it, and the doubled removal must still
    // write a single "removed".
    first.inStep = [&] {
        first.inStep = nullptr;
        match.objectManager->RemoveObjectFromScene(victim);
        match.objectManager->RemoveObjectFromScene(victim);
        born = &AddTo(Make(60002));
    };
    match.worldScene.FixedUpdate();
    EXPECT_EQ(second.text, "spawn awake begin removed ");
    EXPECT_EQ(born->text, "spawn awake begin ") << "its first step is the next one";
    match.worldScene.FixedUpdate();
    EXPECT_EQ(second.text, "spawn awake begin removed despawn ");
    EXPECT_EQ(born->text, "spawn awake begin step ");
    EXPECT_EQ(arena.log.Text(), "");
}

TEST_F(ObjectLifeTest, AFailingObjectLeavesTheOthersTheirStep) {
    Diary& failing = AddTo(Make(60000));
    const Diary& other = AddTo(Make(60001));
    // The failing object entered the scene first, so the other one gets its step only if the
    // exception is caught for each object and not for the pass as a whole.
    failing.inStep = [] { throw std::runtime_error("broken"); };
    match.worldScene.FixedUpdate();
    EXPECT_TRUE(other.text.ends_with("step "));
    EXPECT_TRUE(arena.log.Contains("ERROR Scene caught exception in FixedUpdate():"));
}

TEST_F(ObjectLifeTest, ASecondObjectUnderAnIdLeavesTheFirstInPlace) {
    ZandrelObject& first = Make(60000);
    AddTo(first);
    ZandrelObject& second = Make(60000);
    AddTo(second);
    EXPECT_TRUE(arena.log.Contains("Scene trying to add an object with a serverObjectID that already exists"));
    // Both objects carry the id 60000, but the entry belongs to the first. Removing the second
    // must not clear the entry by its id alone.
    match.worldScene.Remove(second);
    match.worldScene.FixedUpdate();
    EXPECT_EQ(match.GetServerObject(60000), &first);
}

TEST_F(ObjectLifeTest, AComponentMayRemoveItself) {
    ZandrelObject& object = Make(60000);
    // The diary is taken out while its own step is still running, so the object must stand the
    // loss of a component in the middle of a pass.
    AddTo(object).inStep = [&] { object.RemoveComponent<Diary>(); };
    match.worldScene.FixedUpdate();
    EXPECT_FALSE(object.GetComponent<Diary>());
    match.worldScene.FixedUpdate();
    EXPECT_EQ(arena.log.Text(), "");
}

Routine Count(int& updates) {
    for (;;) {
        ++updates;
        co_await NextUpdate();
    }
}

TEST_F(ObjectLifeTest, RoutinesEndWithTheirObject) {
    // An object can go alone or together with the whole scene. Both ways must stop its routines by
    // the next update, even before the marked objects are cleared away.
    const std::vector<std::function<void(ZandrelObject&)>> ends{
        [&](ZandrelObject& object) { match.objectManager->RemoveObjectFromScene(object); },
        [&](ZandrelObject&) { match.worldScene.CleanUp(); },
    };
    for (const auto& end : ends) {
        ZandrelObject& object = Make(60000);
        AddTo(object);
        int updates = 0;
        object.StartCoroutine(Count(updates));
        match.coroutineManager.CoroutineUpdate();
        end(object);
        match.coroutineManager.CoroutineUpdate();
        // The routine counts once in the first update. A 2 would mean that it outlived its object.
        EXPECT_EQ(updates, 1);
        // Frees the id 60000, which the next round uses again.
        match.worldScene.RemoveObjectsMarkedForDeletion();
    }
}

TEST_F(ObjectLifeTest, ManyIdleObjectsOfAnUnusualKindAreReported) {
    // Both types get the same 101 idle objects, but the expected log names only the fire
    // elemental, as many idle walls are nothing unusual.
    for (const ObjectType type : {ObjectType::WALL, ObjectType::FIRE_ELEMENTAL}) {
        std::vector<ZandrelObject*> objects;
        auto& pool = *match.objectPoolManager->GetPool(type);
        // All are taken out before the first is given back. Otherwise the pool would hand out the
        // same object again and never grow.
        while (objects.size() < 101)
            objects.push_back(&pool.Spawn([&](ZandrelObject& object) { object.Setup(match, false, false, false); }));
        for (ZandrelObject* object : objects)
            pool.Despawn(*object);
        match.objectPoolManager->CheckPoolCount(type);
    }
    EXPECT_EQ(arena.log.Text(), "WARN ZandrelManager objectpool count is now: 101 for type: FireElemental\n");
}

}  // namespace
}  // namespace zandrel
