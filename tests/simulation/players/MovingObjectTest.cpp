/*
 * Checks what objects that move have in common, whether players or creatures: following a planned
 * path, being pushed, leaving gold, owning other objects and digging. The fixture is itself a Duel
 * whose configuration has a digger added, so the tests call Put, Fighter, Run and Walk directly.
 */
#include <gtest/gtest.h>

#include "ObjectData.pb.h"

#include "protocol/events/ApplyVelocityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

::Configuration::Configuration WithADigger() {
    ::Configuration::Configuration configuration = SmallConfiguration();
    ::ObjectData::ObjectData& digger = AddLike(configuration, ObjectType::WIZARD, ObjectType::DIGGER);
    SetStartStatistic(digger, StatisticType::DASH_TIME, 40);
    SetStartStatistic(digger, StatisticType::MAX_SPEED, 6);
    // The statistic is declared without a start value, so that the tests can read it before
    // anybody has dug.
    digger.add_stats()->set_type(StatisticType::DIGGING);
    digger.add_abilities(AbilityType::DASH);
    return configuration;
}

// Both bases have a member called Run, so the using declaration picks the one that moves the
// simulation; without it the name would be ambiguous.
struct MovingObjectTest : testing::Test, Duel {
    using Duel::Run;

    MovingObjectTest() : Duel(WithADigger()) {}
};

// The first rat belongs to player 1 and leaves nothing. The second has no owner and leaves one
// heap with 1 gold, less than two units from where it died.
TEST_F(MovingObjectTest, WildCreaturesLeaveTheirGoldWhereTheyDie) {
    match->sharedGameManager->SetCurrentGameMode(NetworkGameMode::WAITING_GOLD);
    Fighter(1, {-9, -9});
    Remove(Put(ObjectType::RAT, {7, 6}, 1));
    EXPECT_TRUE(All(ObjectType::LOOT).empty()) << "of a tame one";
    Remove(Put(ObjectType::RAT, {7, 6}));
    ASSERT_EQ(All(ObjectType::LOOT).size(), 1U);
    const ZandrelObject& loot = *All(ObjectType::LOOT).front();
    EXPECT_LT(KessVec2::Distance(PlaceOf(loot), {7, 6}), 2);
    EXPECT_EQ(NumbersOf(loot).GetStatisticValue(StatisticType::GOLD), 1);
}

// The wall covers y from -3 to 3, so the walker has to go around one of its ends.
TEST_F(MovingObjectTest, WalksAroundAWall) {
    for (int y = -3; y <= 3; ++y)
        Put(ObjectType::WALL, {0, static_cast<float>(y)});
    PlayerComponent& walker = *Fighter(1, {-3, 0}).player;
    // A path may be planned once a second at most; the wait makes sure that the first request is
    // not refused.
    Run(1.1);
    bool hitLimit = false;
    ASSERT_TRUE(walker.UpdatePathPlanIfPossible({3, 0}, hitLimit));
    EXPECT_FALSE(walker.UpdatePathPlanIfPossible({9, 9}, hitLimit)) << "not twice in a second";
    int steps = 0;
    // The limit of 200 steps ends the loop even if the path is never finished. Ten units at 3.5 a
    // second take about 57 steps of 0.05 seconds, so 90 leave room for small detours.
    for (; walker.HasPath() && steps < 200; ++steps)
        walker.FollowPath();
    EXPECT_LT(steps, 90) << "some ten units at 3.5 a second";
    EXPECT_LT(KessVec2::Distance(PlaceOf(*walker.gameObject), {3, 0}), 0.2F);
}

// A push of 0.039 seconds is sent to the clients but does not set the creature moving, while one
// of 0.04 does.
TEST_F(MovingObjectTest, ShortPushesAreOnlyShown) {
    ZandrelObject& rat = Put(ObjectType::RAT, {0, 0});
    Fighter(1, {2, 0});
    auto& mover = *rat.GetComponent<MovingObjectComponent>();
    mover.HandlePushOverTime({9, 0}, 0.039F);
    EXPECT_EQ(mover.pushTime, 0);
    Run(0.1);
    EXPECT_EQ(Received<ApplyVelocityEvent>(1).size(), 1U);

    mover.HandlePushOverTime({9, 0}, 0.04F);
    EXPECT_EQ(mover.pushTime, 0.04F);
    // Taking off more time than is left stops at 0 and clears the velocity too, so no push
    // lingers.
    mover.DecrementPushTime(0.05F);
    EXPECT_EQ(mover.pushTime, 0);
    EXPECT_EQ(mover.pushVelocity, KessVec2{});
}

// The turret goes with the first call, the wall only when the player is removed, and the mark
// outlasts both.
TEST_F(MovingObjectTest, MarksOutliveTheirOwnerAndBelongToNobodyThen) {
    ZandrelObject& owner = Fighter(1, {0, 0});
    PlayerComponent& player = *owner.player;
    for (const ObjectType type : {ObjectType::MARK, ObjectType::WALL, ObjectType::TURRET})
        player.AddOwnedObject(Put(type, {3, static_cast<float>(type) / 20}));
    player.RemoveAllMyObjects(true);
    EXPECT_EQ(player.GetNumberOfOwnedObjectsByType(ObjectType::WALL), 1);
    EXPECT_EQ(player.GetNumberOfOwnedObjectsByType(ObjectType::TURRET), 0);
    match->objectManager->RemovePlayerObject(1, true);
    Run(0.1);
    EXPECT_EQ(All(ObjectType::WALL).size(), 0U);
    EXPECT_EQ(All(ObjectType::MARK).size(), 1U);

    const ZandrelObject& successor = Fighter(2, {0, 0});
    // The object of the removed player is used again for the next one, so its list of owned
    // objects must have been emptied, or player 2 would inherit the mark.
    EXPECT_EQ(&successor, &owner) << "from the pool";
    EXPECT_EQ(successor.player->GetNumberOfOwnedObjectsByType(ObjectType::MARK), 0);
}

// Under the ground walls are no obstacle, and nobody comes up inside one.
TEST_F(MovingObjectTest, DiggersPassBelowWallsAndSurfaceBesideThem) {
    Put(ObjectType::WALL, {1, 0});
    Put(ObjectType::WALL, {2, 0});
    const ZandrelObject& digger = Fighter(1, {0, 0}, ObjectType::DIGGER);
    // Each command is preceded by one step of the clock, so the walker does not run ahead of its
    // time.
    const auto walk = [&](KessVec2 velocity) {
        Run(0.05);
        Walk(1, velocity);
        return PlaceOf(digger);
    };
    // The first step of 0.15 already ends at the wall, at 0.1, and the second changes nothing. A
    // speed of 3 is a walk; at 4.5 the digger dashes and thereby goes below.
    walk({3, 0});
    EXPECT_NEAR(walk({3, 0}).x, 0.1F, 0.001F) << "on foot the wall is in the way";
    for (int step = 0; step < 7; ++step)
        walk({4.5F, 0});
    EXPECT_GT(PlaceOf(digger).x, 1) << "below the wall";
    EXPECT_EQ(NumbersOf(digger).GetStatisticValue(StatisticType::DIGGING), 1);
    walk({0, 0});
    walk({0, 0});
    EXPECT_EQ(NumbersOf(digger).GetStatisticValue(StatisticType::DIGGING), 0);
    EXPECT_FALSE(match->sharedGameManager->IsObstacleAboveDigger(*digger.physics->body, {}));
}

}  // namespace
}  // namespace zandrel
