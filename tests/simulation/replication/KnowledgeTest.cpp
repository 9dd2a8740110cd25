/*
 * Checks which news each player is told: what happens near it, once and in order, and nothing
 * about what it cannot see. TwoPlaces sets one player in the middle and one far off. The tests
 * then change something in the match, let it run briefly so that updates go out, and count the
 * events each of the two received. Some tests reach into the queues and player states directly to
 * produce cases that ordinary play seldom brings.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/PlayerJoinEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "protocol/events/UpdateStatusEffectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// Player 1 sees what happens in the middle, player 2 is far away.
struct TwoPlaces : Duel {
    TwoPlaces() {
        Fighter(1, {0, 0});
        Fighter(2, {-17, -15});
        // Gives the first updates time to go out before a test begins to change things.
        Run(0.5);
    }

    template <class Event>
    int CountOf(int player, std::uint16_t id) const {
        // Counts over everything received since the start, so a test that wants only later news
        // must compare with an earlier count.
        const std::vector<Event> events = Received<Event>(player);
        return static_cast<int>(std::count_if(events.begin(), events.end(),
                                              [&](const Event& event) { return event.serverObjectID == id; }));
    }
    /// The statistics of one object in the order in which the player heard of them.
    std::vector<StatisticType> Changes(int player, std::uint16_t id) const {
        // Repeated entries are kept, so the result shows how often a statistic was told as well as
        // which.
        std::vector<StatisticType> types;
        for (const StatisticsEvent& event : Received<StatisticsEvent>(player)) {
            if (event.serverObjectID != id) continue;
            for (const StatisticValue& entry : event.statistics)
                types.push_back(entry.statisticType);
        }
        return types;
    }
};

TEST(KnowledgeTest, OnlyWhoKnowsAThingHearsOfItsChangesAndItsEnd) {
    TwoPlaces arena;
    ZandrelObject& wall = arena.Put(ObjectType::WALL, {3, 0});
    const std::uint16_t id = wall.serverObjectID;
    // Each run lets one piece of news go out before the next change. Without the pauses the wall
    // could be gone before anybody had heard of it.
    arena.Run(0.2);
    Duel::NumbersOf(wall).ChangeStatistic(StatisticType::HEALTH, -10);
    arena.Run(0.2);
    arena.Remove(wall);
    arena.Run(0.1);
    EXPECT_EQ(arena.CountOf<CreateObjectEvent>(1, id), 1);
    // Exactly one entry: the loss of health is told, and the values the wall was created with do
    // not come as a change.
    EXPECT_EQ(arena.Changes(1, id), std::vector{StatisticType::HEALTH});
    EXPECT_EQ(arena.CountOf<DeleteObjectEvent>(1, id), 1);
    EXPECT_EQ(arena.CountOf<CreateObjectEvent>(2, id) + arena.CountOf<DeleteObjectEvent>(2, id), 0);
    EXPECT_TRUE(arena.Changes(2, id).empty());
}

TEST(KnowledgeTest, AShotIsAnnouncedAtOnceAndFliesByItself) {
    TwoPlaces arena;
    const ZandrelObject& shot = arena.Put(ObjectType::BULLET_FIRE, {1, 1}, 1);
    const std::uint16_t id = shot.serverObjectID;
    arena.Run(0.1);
    EXPECT_EQ(arena.CountOf<CreateObjectEvent>(1, id), 1);
    EXPECT_EQ(arena.CountOf<CreateObjectEvent>(2, id), 0);
    // The updates list the states of things whose places are sent. The shot must be in none of
    // them, since its creation alone is to be enough for the client to let it fly.
    for (const ServerUpdate& update : arena.UpdatesOf(1)) {
        for (const ObjectState& state : update.objectStates)
            EXPECT_NE(state.serverID, id);
    }
}

TEST(KnowledgeTest, APlayerLearnsItsManaWhenOthersChangeIt) {
    TwoPlaces arena;
    ObjectNetworkHandler& handler = *arena.match->GetServerObject(1)->networkHandler;
    const auto heardOfMana = [&](int player) {
        const std::vector<StatisticType> changes = arena.Changes(player, 1);
        return std::count(changes.begin(), changes.end(), StatisticType::MANA);
    };
    // Mana may already have been told at the start, so only the increase counts.
    const auto before = heardOfMana(1);
    // The change of gold gives the player news about its own object, in which mana could come
    // along but must not.
    handler.sharedAbilityHandler->ChangeStatistic(StatisticType::GOLD, 1);
    arena.Run(0.2);
    EXPECT_EQ(heardOfMana(1), before) << "its own program counts it";
    // Asks for mana in the next update; the gold changed below again provides news to carry it.
    handler.OverrideSendManaNextUpdate();
    handler.sharedAbilityHandler->ChangeStatistic(StatisticType::GOLD, 1);
    arena.Run(0.2);
    EXPECT_EQ(heardOfMana(1), before + 1);
    EXPECT_EQ(heardOfMana(2), 0);
}

TEST(KnowledgeTest, NewsTooLongForAnyUpdateHoldsNothingUp) {
    TwoPlaces arena;
    ServerNetworkHandler& queues = *arena.match->GetPlayerComponent(1)->serverNetworkHandler;
    StatisticsEvent news;
    // The length doubles as the object's number, which tells the three apart on arrival. The
    // shortest must arrive and the longest must not; for 230 nothing is demanded.
    for (const std::size_t length : {150, 230, 250}) {
        news.serverObjectID = static_cast<std::uint16_t>(length);
        news.statistics.assign(length, {StatisticType::HEALTH, 1});
        queues.AddServerToClientUpdateEventToUnacknowledgedList(news);
    }
    // Queued behind the news that is too long. It arrives only if that news is taken out of the
    // queue and not tried again forever.
    queues.AddServerToClientUpdateEventToUnacknowledgedList(PlayerJoinEvent{.serverObjectID = 77});
    arena.Run(0.5);
    EXPECT_EQ(arena.CountOf<StatisticsEvent>(1, 150), 1);
    EXPECT_EQ(arena.CountOf<StatisticsEvent>(1, 250), 0);
    EXPECT_EQ(arena.CountOf<PlayerJoinEvent>(1, 77), 1);
    EXPECT_TRUE(arena.log.Contains("fits no update and is dropped"));
}

TEST(KnowledgeTest, WhoNeverAnswersIsGivenUp) {
    TwoPlaces arena;
    arena.playersAnswer = false;
    // That makes 10,001 events which nobody acknowledges, so they pile up for both players.
    for (int number = 0; number <= 10'000; ++number)
        arena.match->networkManager->SendEventToAllPlayers(PlayerJoinEvent{.serverObjectID = 9});
    // Sending alone removes nobody, however long the queues grow; that happens only in the run
    // that follows.
    EXPECT_TRUE(arena.removedActors.empty());
    arena.Run(0.1);
    EXPECT_EQ(arena.removedActors.size(), 2U);
    EXPECT_EQ(arena.match->playerComponents.Size(), 0U);
}

TEST(KnowledgeTest, APoisonThatIsRenewedIsToldAgain) {
    TwoPlaces arena;
    for (const std::uint16_t ticks : {4, 6}) {
        Duel::NumbersOf(arena.Player(1))
            .AddStatusEffect({.effectType = StatusEffectType::POISON, .amountPerTick = 1, .ticksLeft = ticks});
        // The first poison still has ticks left when the second is given, so this is a renewal and
        // not a new start.
        arena.Run(0.2);
    }
    const auto told = arena.Received<UpdateStatusEffectEvent>(1);
    ASSERT_EQ(told.size(), 2U);
    EXPECT_EQ(told[1].statusEffect.ticksLeft, 6);
}

TEST(KnowledgeTest, TheDeadHearOfTheMatchWhenNobodyLives) {
    TwoPlaces arena;
    for (const int id : {1, 2}) {
        PlayerComponent& player = *arena.match->GetPlayerComponent(id);
        player.sharedPlayerComponent->playerState = PlayerState::WAITING_RESPAWN;
        // With both waiting and nobody to follow, no living player is left whose surroundings
        // could decide what is sent.
        player.followPlayerID = 0;
    }
    const std::size_t before = arena.UpdatesOf(1).size();
    arena.Run(0.5);
    // More than five updates in half a second, so the flow goes on and is not just a last message.
    EXPECT_GT(arena.UpdatesOf(1).size(), before + 5);
}

TEST(KnowledgeTest, WhoComesIntoSightBringsItsStatusAlong) {
    TwoPlaces arena;
    Duel::NumbersOf(arena.Player(2))
        .AddStatusEffect({.effectType = StatusEffectType::SILENCE, .amountPerTick = 1, .ticksLeft = 20});
    arena.Run(0.2);
    // The silence was given while player 2 was out of sight, so player 1 must not know of it yet.
    EXPECT_TRUE(arena.Received<UpdateStatusEffectEvent>(1).empty());
    arena.Land(2, {2, 0});
    arena.Run(0.5);
    const auto told = arena.Received<UpdateStatusEffectEvent>(1);
    // The effect is not given again after the landing, so this one event must come from player 2
    // entering the view.
    ASSERT_EQ(told.size(), 1U);
    EXPECT_EQ(told[0].statusEffect.effectType, StatusEffectType::SILENCE);
    EXPECT_EQ(told[0].objectsAffected, std::vector<std::uint16_t>{2});
}

}  // namespace
}  // namespace zandrel
