/*
 * Plays whole matches of the defence mode on a small map made for it and checks phases, results,
 * latecomers and the cost of walls. Defense builds the map, starts a private room with the chosen
 * stage, lets the players join and then switches to the mode. From there a test either drives the
 * match with DefendUntil, which kills the creeps as they come, or just runs the clock and lets
 * them through. The phases go from PREPARATION over BATTLE to RESULTS and round again, until
 * VICTORY or DESTROYED.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "protocol/events/DefenseModeStatusEvent.h"
#include "protocol/events/SetDefenseModeStateEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Arena.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using Phase = DefenseModeState;

/// A crystal in the south, and in the north a spawner for each part of a wave.
struct Defense : Arena {
    explicit Defense(const std::string& stage, int numPlayers = 1) {
        CastleTemplate field = Field();
        const auto place = [&](int x, int y, ObjectType type) { field.castleObjects.push_back(MapEntry(x, y, type)); };
        place(0, -12, ObjectType::DEFENSE_CRYSTAL);
        for (const int x : {-6, -2, 2, 6})
            place(x, 4, ObjectType::DEFENSE_SPAWNER);
        place(15, -15, ObjectType::BLUE_TEAM_SPAWN);
        // The same field goes in under both names, so either one leads to this layout. It has to
        // be there before Start.
        maps["TileMap_Defense_Small2_Set1"] = maps["TileMap_Defense_Small2_Set1_Test"] = field;
        log.Clear();
        RoomProperties room = PrivateRoom(NetworkRoomMode::DEFENSE);
        room.stageID = stage;
        Start(room);
        // The players join before the mode begins, as the strength of the creeps depends on their
        // number.
        for (int id = 1; id <= numPlayers; ++id)
            Join(id);
        ChangeTo(NetworkGameMode::DEFENSE);
    }

    Phase CurrentPhase() const { return match->defenseModeManager->GetState(); }
    int NumCreeps() const {
        int count = 0;
        for (const auto& [id, object] : match->serverObjects)
            count += object->ai ? 1 : 0;
        return count;
    }
    void KillCreeps() {
        for (const auto& [id, object] : match->serverObjects) {
            // Objects marked for deletion are still in the list; they are passed over so that no
            // creep is killed twice.
            if (!object->ai || object->markedForDeletion) continue;
            match->damageManager->DoDamageIfNecessary(*object->physics->body, {.ownerID = 1, .changeInHealth = -10000});
        }
    }
    /// The number of the last event of this kind that the player was sent.
    template <class Event>
    std::uint32_t LastNumber(int actorNumber) const {
        // Stays 0 if no such event was sent, so a comparison with it also fails when the awaited
        // event is missing.
        std::uint32_t number = 0;
        for (const ServerUpdate& update : UpdatesOf(actorNumber)) {
            for (const UpdateEvent& event : update.updateEvents) {
                if (event.As<Event>()) number = std::max(number, event.eventID);
            }
        }
        return number;
    }
    /// Seconds until the phase begins, while the players strike down whatever comes.
    double DefendUntil(Phase phase) {
        double seconds = 0;
        // Goes in steps of half a second, so the result may be up to one step late, which is why
        // callers allow 0.6. A phase that has already begun gives 0. The limit of 200 seconds ends
        // a match that is stuck, and the check below then reports it.
        for (; CurrentPhase() != phase && seconds < 200; seconds += 0.5) {
            Run(0.5);
            KillCreeps();
        }
        EXPECT_EQ(CurrentPhase(), phase);
        return seconds;
    }
};

TEST(DefenseTest, WavesThatAreFoughtOffEndInVictory) {
    Defense arena("easy");
    for (int wave = 0; wave < 2; ++wave) {
        EXPECT_NEAR(arena.DefendUntil(Phase::BATTLE), 10, 0.6);
        arena.DefendUntil(Phase::RESULTS);
        EXPECT_NEAR(arena.DefendUntil(Phase::PREPARATION), 8, 0.6);
    }
    const auto phases = arena.Received<SetDefenseModeStateEvent>(1);
    // One event for the first PREPARATION and three for each of the two waves, BATTLE, RESULTS and
    // PREPARATION, make 7.
    ASSERT_EQ(phases.size(), 7U);
    EXPECT_EQ(phases.back().waveNumber, 2);
    EXPECT_GT(phases.back().score, phases.front().score);
    EXPECT_FALSE(arena.log.Contains("ERROR")) << arena.log.Text();
}

TEST(DefenseTest, TheLastWaveClosesTheRoomAndEndsTheMatch) {
    Defense arena("trivial");
    arena.DefendUntil(Phase::BATTLE);
    EXPECT_TRUE(arena.match->matchRoom->IsClosed());
    arena.DefendUntil(Phase::VICTORY);
    arena.Run(6);
    EXPECT_EQ(arena.CurrentState(), NetworkGameState::ENDING_SCREEN);
    ASSERT_EQ(arena.results.size(), 1U);
    EXPECT_EQ(arena.results.back().endRoundCompletion, 1);
}

TEST(DefenseTest, CreepsThatReachTheCrystalTakePartOfItAlong) {
    Defense arena("trivial");
    // During the preparation no creep has arrived yet, so this call must take nothing from the
    // crystal.
    arena.match->defenseModeManager->DamageCrystals();
    EXPECT_FLOAT_EQ(arena.match->defenseModeManager->CrystalHealth(), 1);
    double seconds = 0;
    // Nobody strikes the creeps here, so they reach the crystal; the limit of 60 seconds keeps a
    // failure from running on.
    for (; arena.CurrentPhase() != Phase::DESTROYED && seconds < 60; ++seconds)
        arena.Run(1);
    EXPECT_EQ(arena.CurrentPhase(), Phase::DESTROYED);
    EXPECT_GT(seconds, 10 + 4) << "there is a way to go, and a fuse";
    arena.Run(6);
    EXPECT_EQ(arena.CurrentState(), NetworkGameState::ENDING_SCREEN);
    ASSERT_EQ(arena.results.size(), 1U);
    EXPECT_LT(arena.results.back().endRoundCompletion, 1) << "it is lost, although no creep is left";
}

TEST(DefenseTest, MorePlayersMeetMoreAndStrongerCreeps) {
    const struct {
        int numPlayers;
        std::vector<int> toSpawn;
        // The lists to spawn are equal for one and for four players; what tells the cases apart is
        // this level, 2 against 6.
        int level;  // of the rats
    } cases[] = {{1, {3, 0, 6, 3}, 2}, {4, {3, 0, 6, 3}, 6}};
    for (const auto& expected : cases) {
        Defense arena("easy", expected.numPlayers);
        arena.Run(1);
        EXPECT_EQ(arena.Received<DefenseModeStatusEvent>(1).back().creepsToSpawn, expected.toSpawn);
        // Waits until three creeps are out, but for 20 seconds at most, since they come one after
        // another and not with the start of the mode.
        for (int second = 0; second < 20 && arena.NumCreeps() < 3; ++second)
            arena.Run(1);
        const auto rats = arena.All(ObjectType::RAT);
        EXPECT_FALSE(rats.empty());
        for (const ZandrelObject* rat : rats)
            EXPECT_EQ(rat->networkHandler->GetMetaLevel(), expected.level);
    }
}

TEST(DefenseTest, LatecomersCatchUpOnce) {
    Defense arena("easy");
    arena.DefendUntil(Phase::RESULTS);
    const auto goldOf = [](const PlayerComponent& player) {
        return player.objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::GOLD, 0);
    };
    // Who joins after a wave gets 5 gold to catch up. It is tied to the user and not to the actor
    // number: when ben comes back as player 3 he gets nothing.
    EXPECT_EQ(goldOf(arena.Join(2, ObjectType::WIZARD, "ben")), 5);
    arena.Run(0.2);
    EXPECT_EQ(arena.Received<SetDefenseModeStateEvent>(2).back().defenseModeState, Phase::RESULTS);
    EXPECT_GT(arena.LastNumber<SetDefenseModeStateEvent>(2), arena.LastNumber<SetGameModeAndGameStateEvent>(2))
        << "or the client would forget it at once";
    arena.match->objectManager->RemovePlayerObject(2, true);
    arena.Run(0.2);
    EXPECT_EQ(goldOf(arena.Join(3, ObjectType::WIZARD, "ben")), 0);
    EXPECT_EQ(goldOf(arena.Join(4)), 5) << "somebody without an account";
}

TEST(DefenseTest, WallsCostCreepsTimeUntilTheyFall) {
    Defense arena("trivial");
    DistanceGrid& costs = arena.match->defenseModeManager->distanceGrid;
    const Vector2i cell{20, 20};  // the middle of the map
    const int open = costs.GetCellCost(cell.x, cell.y);
    EXPECT_EQ(open, 100);
    ZandrelObject* wall =
        arena.match->objectManager->CreateObject(ObjectType::WALL, 1, SharedGameManager::LUMA_TEAM_ID, {0, 0}, 1);
    ASSERT_TRUE(wall);
    // The wall counts at once, with no time run in between: crossing the cell now costs 500
    // instead of 100.
    EXPECT_EQ(costs.GetCellCost(cell.x, cell.y), 500);
    arena.match->objectManager->RemoveObjectFromScene(*wall);
    // The cost is compared after a short run, in which the match can finish the removal.
    arena.Run(0.1);
    EXPECT_EQ(costs.GetCellCost(cell.x, cell.y), open);
}

TEST(DefenseTest, AnUnknownStageIsPlayedAsTheFirst) {
    // No stage has this name, so the mode must fall back and tell the clients the stage it really
    // plays.
    Defense arena("../secret");
    arena.Run(1);
    EXPECT_EQ(arena.Received<SetDefenseModeStateEvent>(1).back().stageId, "easy");
}

}  // namespace
}  // namespace zandrel
