/*
 * Checks how the game loop spreads updates, fixed steps and half-second passes over simulated
 * time, and how it copes with a stall, the ending screen, a failing listener and a call from
 * inside a call. A counting component on one object in the scene records the passes, while the
 * arena's Run moves the clock and calls the match. The last test instead covers how ids for game
 * modes are handed out.
 */
#include <gtest/gtest.h>

#include "rules/match/SharedGameManager.h"
#include "simulation/Arena.h"
#include "simulation/runtime/IOComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using State = NetworkGameState;

/// Counts the passes that reach an object.
class Counter : public IOComponent {
public:
    void Update(float) override { ++updates; }
    void FixedUpdate() override { ++steps; }
    void HalfSecondUpdate() override { ++halfSeconds; }

    int updates = 0;
    int steps = 0;
    int halfSeconds = 0;
};

class GameLoopTest : public testing::Test {
protected:
    void SetUp() override {
        arena.Start(Arena::PrivateRoom());
        CreateObjectEvent event;
        ZandrelObject* object = match.objectManager->CreateGameObjectFromData(
            60000, ObjectType::DECORATION_TILE_BLOCKER, 0, {5, 5}, 0, event);
        // The flags request the three passes that the counter records, and are set before the
        // object enters the scene.
        object->requiresUpdates = object->requiresFixedUpdates = object->requiresHalfSecondUpdates = true;
        counter = &object->AddComponent<Counter>();
        match.worldScene.Add(*object);
        arena.log.Clear();
    }

    Arena arena;
    ZandrelManager& match = *arena.match;
    Counter* counter = nullptr;
};

TEST_F(GameLoopTest, AStepComesEveryTwentiethOfASecond) {
    arena.Run(10);
    // Ten seconds at 20 steps a second make 200, with one step of tolerance for where the first
    // one falls. The half-second pass follows the steps, one for every ten, while the 1000 updates
    // show that Run calls the match every 0.01 seconds.
    EXPECT_NEAR(counter->steps, 200, 1);
    EXPECT_EQ(counter->halfSeconds, counter->steps / 10);
    EXPECT_EQ(counter->updates, 1000);
    EXPECT_NEAR(match.GetServerTime(), 10, 0.011);
    EXPECT_EQ(match.GetFixedTimeSteps(), counter->steps);
    EXPECT_NEAR(match.timeToCompleteLastFrame, 0.01, 1e-4);
}

TEST_F(GameLoopTest, AfterAStallStepsAreMadeUpForOneByOne) {
    arena.Run(1);
    const int before = counter->steps;
    // The clock jumps without a call to the match, which leaves four steps owing. Each later call
    // makes up only one: the first gives one step and the next four give four more, as another
    // step has fallen due by then.
    arena.clock.Advance(0.2);
    arena.Run(0.01);
    EXPECT_EQ(counter->steps, before + 1);
    arena.Run(0.04);
    EXPECT_EQ(counter->steps, before + 5);
    // Since the count was taken 0.2 + 0.01 + 0.04 + 0.75 = 1 second has passed, so 20 steps are
    // due in all.
    arena.Run(0.75);
    EXPECT_NEAR(counter->steps, before + 20, 1) << "caught up";
}

TEST_F(GameLoopTest, OnTheEndingScreenOnlyUpdatesAndRoutinesGoOn) {
    arena.Join(1);
    bool isResumed = false;
    const auto wait = [](bool* done) -> Routine {
        co_await Seconds(0.5);
        *done = true;
    };
    match.coroutineManager.StartCoroutine(wait(&isResumed));
    match.sharedGameManager->SetCurrentGameState(State::ENDING_SCREEN);
    const std::size_t updatesBefore = arena.UpdatesOf(1).size();
    arena.Run(1);
    // The ending screen was set before the first Run, so the counters still stand at zero and a
    // single pass to the object would show.
    EXPECT_EQ(counter->steps + counter->halfSeconds + counter->updates, 0);
    EXPECT_NEAR(static_cast<double>(arena.UpdatesOf(1).size() - updatesBefore), 20, 1);
    EXPECT_TRUE(isResumed);
}

TEST_F(GameLoopTest, AFailureCostsOneCall) {
    match.SecondPassed.Add([] { throw std::runtime_error("a listener fails"); });
    arena.Run(3);
    // Three seconds owe 60 steps, so the listener's exceptions must not take the steps after them
    // along.
    EXPECT_NEAR(counter->steps, 60, 1);
    EXPECT_TRUE(arena.log.Contains("a listener fails"));
}

TEST_F(GameLoopTest, AHostMayCallAgainFromInsideACall) {
    arena.Run(1);
    const std::int64_t calls = match.frameCount;
    // The inner call must return without counting a frame. Two seconds in calls of 0.01 make
    // exactly 200, although the listener has called too.
    match.SecondPassed.Add([this] { match.GameManagerUpdate(); });
    arena.Run(2);
    EXPECT_EQ(match.frameCount, calls + 200);
}

TEST_F(GameLoopTest, NoIdIsGivenTwice) {
    // All ids for modes but one are taken.
    constexpr std::uint16_t FREE_ID = 8700;
    for (std::uint16_t id = 8500; id <= 8999; ++id) {
        if (id != FREE_ID && !match.serverObjects.Contains(id)) match.serverObjects.Set(id, counter->gameObject);
    }
    EXPECT_EQ(match.GetNewGameModeServerObjectID(), FREE_ID);
    EXPECT_EQ(arena.log.Text(), "");
    match.serverObjects.Set(FREE_ID, counter->gameObject);
    // With the range used up the answer is 0, which callers must treat as no id.
    EXPECT_EQ(match.GetNewGameModeServerObjectID(), 0);
    EXPECT_TRUE(arena.log.Contains("GetNewGameModeServerObjectID() Somehow the impossible happened"));
    match.serverObjects.Clear();
}

}  // namespace
}  // namespace zandrel
