/*
 * Checks the match's searches for bodies and network handlers, and who hears a chat message. Each
 * test puts objects or fighters at known places in a duel, so that distances can be worked out by
 * hand, and compares the result with the body or handler of what was put there.
 */
#include <gtest/gtest.h>

#include "protocol/events/ChatEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/match/MatchReports.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

TEST(ZandrelManagerQueriesTest, TheNearestOfAKindLiesWithinTheDistance) {
    Duel duel;
    ZandrelObject& near = duel.Put(ObjectType::WALL, {4, 0});
    const ZandrelObject& far = duel.Put(ObjectType::WALL, {0, 6});
    duel.Put(ObjectType::ROCK, {1, 0});
    // The search takes the square of the distance. The rock is nearer than both walls and must be
    // passed over because of its type.
    const auto nearest = [&](float distance) {
        return duel.match->FindNearestBodyWithObjectType({0, 0}, distance * distance, ObjectType::WALL, 1);
    };
    EXPECT_EQ(nearest(10), near.physics->body);
    // The near wall is exactly 4 away and is not found, so the limit itself lies outside the
    // range.
    EXPECT_EQ(nearest(4), nullptr);
    duel.Remove(near);
    EXPECT_EQ(nearest(10), far.physics->body);
    EXPECT_EQ(nearest(5), nullptr);
}

TEST(ZandrelManagerQueriesTest, TheWeakestTowerIsTheFirstOfEquals) {
    Duel duel;
    const ZandrelObject& first = duel.Put(ObjectType::MAIN_TOWER, {-8, 0});
    const ZandrelObject& second = duel.Put(ObjectType::MAIN_TOWER, {8, 0});
    const auto weakest = [&] { return duel.match->FindMainTowerWithLowestHealth(ObjectType::MAIN_TOWER, 1); };
    EXPECT_EQ(weakest(), first.physics->body);
    // With equal health the tower that was placed first is chosen. One point less on the second is
    // enough to turn the choice.
    Duel::NumbersOf(second).ChangeStatistic(StatisticType::HEALTH, -1);
    EXPECT_EQ(weakest(), second.physics->body);
}

TEST(ZandrelManagerQueriesTest, OwnWallsStandInTheWayOfABlowButNotOfASpell) {
    Duel duel;
    const ZandrelObject& fighter = duel.Fighter(1, {0, 0});
    const ZandrelObject& wall = duel.Put(ObjectType::WALL, {1, 0}, 1);
    const ZandrelObject& other = duel.Put(ObjectType::WALL, {-1, 0}, 2);
    const std::uint16_t team = fighter.teamID;
    // Both searches get the same team, range and flags. The one from the fighter's body finds its
    // own wall too, while the one around a position finds only the wall of player 2. Counting
    // exactly 1 also rules out that a handler is listed twice.
    const auto around = duel.match->FindAllObjectNetworkHandlersInRange(*fighter.physics, 1, team, 3, true, false);
    EXPECT_EQ(std::count(around.begin(), around.end(), wall.networkHandler), 1);
    EXPECT_EQ(std::count(around.begin(), around.end(), other.networkHandler), 1);
    const auto spell =
        duel.match->FindAllObjectNetworkHandlersInRangeOfPosition({0, 0}, 1, team, 3, fighter.physics, true, false);
    EXPECT_EQ(spell, std::vector{other.networkHandler});
}

TEST(ZandrelManagerQueriesTest, EverybodyHearsWhatIsSaidExceptFromTheSilenced) {
    Duel duel;
    duel.Fighter(1, {0, 0});
    // The listener stands far from the speaker, so that the test also shows that distance does not
    // matter.
    duel.Fighter(2, {15, 15});
    SharedPlayerData& speaker = duel.match->GetPlayerComponent(1)->sharedPlayerComponent->sharedPlayerData;
    ChatEvent event;
    event.serverObjectID = 1;
    event.freeChatMessage = "hello";
    // Of the three messages the first falls under the ban and the last comes from the unknown id
    // 99. Only the second may reach player 2 and the log.
    speaker.chatBan = true;
    duel.match->EmitAndLogChatEvent(event);
    speaker.chatBan = false;
    duel.match->EmitAndLogChatEvent(event);
    event.serverObjectID = 99;
    duel.match->EmitAndLogChatEvent(event);
    duel.Run(0.2);
    EXPECT_EQ(duel.Received<ChatEvent>(2).size(), 1U);
    ASSERT_EQ(duel.match->matchReports->matchData.chatLog.size(), 1U);
    const LoggedChatEntry& entry = duel.match->matchReports->matchData.chatLog[0];
    EXPECT_EQ(entry.message, "hello");
    EXPECT_EQ(entry.userName, "Player1");
    // The log holds seconds and the clock gives milliseconds, hence the division. One second of
    // tolerance covers the 0.2 seconds that have run since and any rounding.
    EXPECT_NEAR(static_cast<double>(entry.timestamp), static_cast<double>(duel.clock.UtcMilliseconds()) / 1000, 1);
}

}  // namespace
}  // namespace zandrel
