/*
 * Drives whole matches over imperfect lines and then asks whether each client's picture of the
 * world agrees with the server's. A test connects clients, sets what they do in act and what the
 * lines do in arrives and delay, lets time run with Play, and compares through DifferencesFor.
 * Changes made directly in arena.match skip the protocol, so a client can learn of them only from
 * later updates. Time therefore has to pass between a change and the check on it.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "protocol/events/ChatEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/Brawl.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using Packet = NetworkedArena::Packet;

// Collects the three kinds of failure: a client that knows something wrong, a client that noted a
// breach of the protocol in its faults, and an error in the common log. It lets 0.1 seconds pass
// only if somebody still lacks something, so a difference that outlasts the next updates is still
// reported.
void ExpectEverybodyKnowsAll(NetworkedArena& arena) {
    const auto knowsAll = [&](const auto& entry) { return arena.DifferencesFor(*entry.second).empty(); };
    // Who has just risen is told so by the next update.
    if (!std::all_of(arena.clients.begin(), arena.clients.end(), knowsAll)) arena.Play(0.1);
    for (const auto& [id, client] : arena.clients) {
        EXPECT_EQ(arena.DifferencesFor(*client), "") << "for player " << id;
        // The message is built only when the expectation fails, so front() is not reached with an
        // empty list. The same holds for the search for ERROR below, where substr would throw if
        // nothing were found.
        EXPECT_TRUE(client->faults.empty()) << "for player " << id << ": " << client->faults.front();
    }
    EXPECT_FALSE(arena.log.Contains("ERROR")) << arena.log.Text().substr(arena.log.Text().find("ERROR"), 300);
}

// Runs the same brawl over four kinds of line. Packets are counted for each player and direction,
// so a rule on the number hits each line at the same places.
TEST(ReplicationTest, LostAndLatePacketsOnlyDelayWhatPlayersKnow) {
    const struct {
        const char* name;
        std::function<bool(const Packet&)> arrives;
        std::function<int(const Packet&)> delay = {};
    } lines[] = {
        {"all arrive", {}},
        {"every third is lost", [](const Packet& packet) { return packet.number % 3 != 0; }},
        {"fifty in a row are lost", [](const Packet& packet) { return packet.number / 50 % 3 != 1; }},
        {"they overtake each other", {}, [](const Packet& packet) { return packet.number * 7 % 5; }},
    };
    for (const auto& line : lines) {
        SCOPED_TRACE(line.name);
        Brawl arena(10);
        arena.arrives = line.arrives;
        arena.delay = line.delay;
        arena.Play(40);
        EXPECT_EQ(arena.CurrentState(), NetworkGameState::PLAYING);
        // The comparison needs a world that has come to rest, since a client on a slow line is
        // behind while things still move.
        arena.Rest();
        ExpectEverybodyKnowsAll(arena);
    }
}

// Fifty players in one view, some of whom talk as much as they may.
TEST(ReplicationTest, UpdatesStaySmallInACrowd) {
    Brawl arena(50);
    // A copy, because act is replaced next; a reference would make the new function call itself
    // without end.
    const auto fight = arena.act;
    arena.act = [&](TestClient& client) {
        fight(client);
        // Ten of the fifty add a message of 512 letters in each step to whatever they do in the
        // fight. Updates that grow too large are noted by TestClient::Receive as faults, which the
        // final check reports.
        if (client.actorNumber <= 10)
            client.Say(ChatEvent{.serverObjectID = 1, .freeChatMessage = std::string(512, 'a')});
    };
    arena.Play(20);
    arena.Rest();
    ExpectEverybodyKnowsAll(arena);
}

// Each case brings a client into a state where it has missed part of the story, then gives the
// match three seconds of rest to make up for it.
TEST(ReplicationTest, WhoeverComesLateOrReturnsLearnsTheWholeWorld) {
    // It is constexpr so that the lambdas can name it without a capture; with a capture they would
    // not convert to the plain function pointer in the table.
    constexpr int NEWCOMER = 20;
    const struct {
        const char* name;
        NetworkRoomMode mode;
        void (*happens)(Brawl& arena);
    } cases[] = {
        {"starts with gold that it did not have while it waited", NetworkRoomMode::GOLD_TRAINING,
         [](Brawl& arena) { arena.Play(25); }},
        {"joins in the waiting area", NetworkRoomMode::ROYALE_MODE,
         [](Brawl& arena) {
             arena.Play(25);
             arena.Enter(NEWCOMER);
         }},
        {"joins while others play", NetworkRoomMode::HOLD_THE_GOLD,
         [](Brawl& arena) {
             arena.Play(60);
             arena.Enter(NEWCOMER);
         }},
        {"watches a match that has begun", NetworkRoomMode::ROYALE_MODE,
         [](Brawl& arena) {
             arena.Play(33);
             arena.Enter(NEWCOMER, true);
         }},
        {"hears nothing while the map changes", NetworkRoomMode::ROYALE_MODE,
         [](Brawl& arena) {
             arena.Play(25);
             // The rule looks at the player's number and not at the direction, so player 1 is
             // neither heard nor told anything for these 15 seconds, while the others play on.
             arena.arrives = [](const Packet& packet) { return packet.actorNumber != 1; };
             arena.Play(15);
         }},
        {"leaves and comes back under its number", NetworkRoomMode::HOLD_THE_GOLD,
         [](Brawl& arena) {
             arena.Play(50);
             arena.Disconnect(1);
             // The match goes on for five seconds without player 1, so the program that returns
             // has missed events and starts with an empty picture.
             arena.Play(5);
             arena.Enter(1);
         }},
    };
    for (const auto& example : cases) {
        SCOPED_TRACE(example.name);
        Brawl arena(6, example.mode);
        example.happens(arena);
        arena.Rest(3);
        ExpectEverybodyKnowsAll(arena);
    }
}

// Follows one player out of another's view and back. What changes out of sight must stay unknown,
// and must be made good on return.
TEST(ReplicationTest, WhoGoesOutOfSightIsHiddenAndReturnsAsItIs) {
    NetworkedArena arena;
    // The waiting area and the match get the same large field, so there is room to stand 35 away
    // from the watcher in either.
    arena.maps["Small"] = arena.maps["Waiting"] = Arena::Field(81, 81);
    arena.Start();
    arena.log.Clear();
    TestClient& watcher = arena.Connect(1);
    arena.Connect(2);
    arena.Play(10);
    // Moves a player on the server and lets 0.2 seconds of updates go out, so that the
    // expectations that follow see the effect. The handler it returns gives access to that
    // player's statistics on the server.
    const auto place = [&](int id, KessVec2 position) {
        PlayerComponent& player = *arena.match->GetPlayerComponent(id);
        player.physicsComponent->SetTransform(position, 0);
        arena.Play(0.2);
        return player.objectNetworkHandler->sharedAbilityHandler.get();
    };
    place(1, {0, 0});
    place(2, {3, 0});
    EXPECT_EQ(watcher.objects.at(2).updatesWithoutState, 0);

    SharedAbilityHandler* numbers = place(2, {35, 0});
    // The counter starts again at 0 with each update that contains the object's state, so 2 or
    // more means that several updates in a row left player 2 out.
    EXPECT_GE(watcher.objects.at(2).updatesWithoutState, 2);
    numbers->SetStatisticValue(StatisticType::WOOD, 13);
    arena.Play(1);
    EXPECT_NE(watcher.objects.at(2).statistics.at(StatisticType::WOOD), 13) << "nobody learns of what is far away";

    place(2, {2, 2});
    EXPECT_EQ(watcher.objects.at(2).updatesWithoutState, 0);
    EXPECT_EQ(watcher.objects.at(2).place, KessVec2(2, 2));
    // The value was set while player 2 was hidden and is not set again, so it can only have come
    // with the return.
    EXPECT_EQ(watcher.objects.at(2).statistics.at(StatisticType::WOOD), 13);
    ExpectEverybodyKnowsAll(arena);
}

// As long as it is as the map says, nobody needs to be told of it.
TEST(ReplicationTest, WhatTheMapPlacedIsNewsOnceItChanges) {
    // The client builds the map itself and so has the wall and the chest without a creation event
    // from the server. What has to travel is the change in their health.
    NetworkedArena arena;
    CastleTemplate map = Arena::Field();
    map.castleObjects.push_back(Arena::MapEntry(2, 0, ObjectType::WALL));
    map.castleObjects.push_back(Arena::MapEntry(4, 0, ObjectType::INGAME_CHEST_COMMON));
    arena.maps["Small"] = arena.maps["Waiting"] = map;
    arena.clock.Advance(60);  // whose bots let the chest stand
    arena.Start();
    arena.log.Clear();
    const TestClient& watcher = arena.Connect(1);
    arena.Play(10);
    // Brings the player close to both objects, so that being out of view cannot explain a missing
    // update.
    arena.match->GetPlayerComponent(1)->physicsComponent->SetTransform({0, 2}, 0);
    arena.Play(1);

    // Hits the first object of the type on the server and returns the health that the client then
    // believes it has. The result is -1 if the match has no such object, a value that neither
    // expectation accepts.
    const auto strike = [&](ObjectType type) {
        for (const auto& [id, object] : arena.match->serverObjects) {
            if (object->objectType != type) continue;
            arena.match->damageManager->DoDamageIfNecessary(*object->physics->body, {.changeInHealth = -100});
            arena.Play(0.1);
            return watcher.objects.at(id).statistics.at(StatisticType::HEALTH);
        }
        return -1.0F;
    };
    EXPECT_EQ(strike(ObjectType::WALL), 200);
    EXPECT_EQ(strike(ObjectType::INGAME_CHEST_COMMON), 0) << "its body is another one now";
    arena.Play(1);
    ExpectEverybodyKnowsAll(arena);
}

// A mark is created and removed before time moves on. The client must not end up with a creation
// whose deletion it never hears of.
TEST(ReplicationTest, WhatVanishesAtOnceIsNotLeftWithThePlayers) {
    NetworkedArena arena;
    arena.Start();
    arena.log.Clear();
    const TestClient& client = arena.Connect(1);
    arena.Play(10);
    // Everybody hears of a mark, wherever it is.
    for (int tick = 0; tick < 5; ++tick) {
        ZandrelObject* mark = arena.match->objectManager->CreateObject(ObjectType::MARK, 1, 0, {1, 1}, 1);
        arena.match->objectManager->RemoveObjectFromScene(*mark);
        arena.Run(0.01);
    }
    arena.Play(1);
    // Any mark that stayed behind would show up here as an object the match does not have.
    EXPECT_EQ(arena.DifferencesFor(client), "");
}

// Gives a rock a statistic after its creation, at a moment when nothing gets through. The first
// update that could tell of it is lost, so the value must be sent again once the line is open.
TEST(ReplicationTest, WhatAThingDidNotHaveAtFirstSurvivesALostPacket) {
    NetworkedArena arena;
    CastleTemplate field = Arena::Field();
    field.castleObjects.push_back(Arena::MapEntry(0, 0, ObjectType::ROCK));
    arena.maps["Small"] = arena.maps["Waiting"] = field;
    arena.Start();
    const TestClient& client = arena.Connect(1);
    arena.Play(10);
    arena.match->GetPlayerComponent(1)->physicsComponent->SetTransform({2, 0}, 0);
    arena.Play(1);
    const auto rock = std::find_if(client.objects.begin(), client.objects.end(),
                                   [](const auto& object) { return object.second.type == ObjectType::ROCK; });
    ASSERT_NE(rock, client.objects.end());
    // Cuts both directions before the value is set, so no update with it can slip through.
    arena.arrives = [](const Packet&) { return false; };
    arena.match->GetServerObject(rock->first)
        ->networkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::POISON_TIME_REMAINING, 3);
    arena.Play(0.5);
    arena.arrives = {};
    arena.Play(0.5);
    // at() throws if the client never got the statistic, so a missing value fails the test just as
    // a wrong one does.
    EXPECT_EQ(rock->second.statistics.at(StatisticType::POISON_TIME_REMAINING), 3);
}

// Own events and commands are counted afresh for a new character. With every third packet lost,
// remains of the old count must not keep the new character from moving.
TEST(ReplicationTest, ANewCharacterObeysAtOnceOnBadLines) {
    NetworkedArena arena;
    arena.Start();
    arena.log.Clear();
    TestClient& client = arena.Connect(1);
    const TestClient& witness = arena.Connect(2);
    arena.arrives = [](const Packet& packet) { return packet.number % 3 != 0; };
    // Walks one way for twenty event numbers and back for the next twenty, so the player stays
    // near its place while a steady stream of commands is under way.
    arena.act = [](TestClient& walker) { walker.Walk({walker.LastEvent() % 40 < 20 ? 1.0F : -1.0F, 0}); };
    arena.Play(20);
    arena.match->KillPlayer(*arena.match->GetPlayerComponent(1), nullptr, true, AbilityType::UNINITIALIZED);
    const MetaID warrior = arena.match->sharedGameManager->configurationManager->GetMetaID(ObjectType::WARRIOR);
    // The warrior is put into the player's inventory on the server before the client asks to go on
    // as one.
    arena.match->GetPlayerComponent(1)->sharedPlayerComponent->sharedPlayerData.metagameInventory.push_back(
        {.metaID = warrior, .spent = 0});
    client.Say(ContinuePlayEvent{ObjectType::WARRIOR});
    arena.Play(6);
    EXPECT_EQ(client.objects.at(1).type, ObjectType::WARRIOR);
    EXPECT_EQ(witness.objects.at(1).type, ObjectType::WARRIOR);

    // Speed 1 for two seconds should give a way of 2. The tolerance of 0.3 equals six commands of
    // 50 ms at that speed, which leaves room for commands still under way but not for a character
    // that ignores them.
    const KessVec2 before = client.Place();
    arena.act = [](TestClient& walker) { walker.Walk({0, 1}); };
    arena.Play(2);
    EXPECT_NEAR(client.Place().y - before.y, 2, 0.3);
    // Stops the walk and opens the line before the comparison, so that nothing is still moving or
    // missing.
    arena.act = {};
    arena.arrives = {};
    arena.Play(1);
    ExpectEverybodyKnowsAll(arena);
}

// Each command is one step; one that was taken twice or left out would show in the place.
TEST(ReplicationTest, LostPacketsDoNotChangeAWalk) {
    // Walks the same commands over the given line and returns where the client ends up. Each call
    // has an arena of its own, so the runs share nothing but the rule for the commands.
    const auto walk = [](const std::function<bool(const Packet&)>& arrives) {
        NetworkedArena arena;
        arena.Start();
        TestClient& client = arena.Connect(1);
        arena.Play(10);
        arena.match->GetPlayerComponent(1)->physicsComponent->SetTransform({-10, -10}, 0);
        arena.arrives = arrives;
        int steps = 0;
        arena.act = [&](TestClient& walker) {
            ++steps;
            // The two speeds change with periods of 7 and 5 steps, so the pattern repeats only
            // after 35. Step 1 walks with (3, 2.5) and step 3 with (1, 0.5); losing or doubling
            // either would shift the end.
            walker.Walk({steps % 7 < 3 ? 3.0F : 1.0F, steps % 5 < 2 ? 2.5F : 0.5F});
        };
        arena.Play(5);
        arena.act = {};
        // Gives the commands that are still unacknowledged time to be sent again and taken.
        arena.Play(1);
        return client.Place();
    };
    const KessVec2 end = walk({});
    // Without this, three walks that never left -10 would agree as well. The average speed in x is
    // 13 / 7, so five seconds lead to about -0.7.
    EXPECT_GT(end.x, -5);
    EXPECT_EQ(walk([](const Packet& packet) { return packet.number % 3 != 0; }), end);
    // Numbers 4 to 7, 12 to 15 and so on are lost, four packets in a row each time.
    EXPECT_EQ(walk([](const Packet& packet) { return packet.number % 8 < 4; }), end);
}

}  // namespace
}  // namespace zandrel
