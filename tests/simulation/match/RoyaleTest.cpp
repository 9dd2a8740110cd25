/*
 * Plays matches in a simulated arena and checks how teams drop out, which results are handed in,
 * whom the dead watch and how the safe zone shrinks. Royale starts the arena with a team size; the
 * tests then join people, run the clock until play begins and cause deaths or departures directly
 * through the match. The outcome is read from the match's own state, from arena.results and from
 * the events that a client has received. Simulated time has to pass before such events can be
 * looked up, so the order of runs and checks matters.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/PlayerKilledEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Arena.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using State = NetworkGameState;

struct Royale : Arena {
    explicit Royale(int teamSize = 1) {
        RoomProperties room;
        room.teamSize = static_cast<std::uint8_t>(teamSize);
        // Cleared before the start, so a test that searches the log also sees what the start
        // itself wrote.
        log.Clear();
        Start(room);
    }

    // People have to join before this call, because it runs through the waiting time, at most 70
    // seconds, and then through the landing.
    void StartPlaying() {
        RunUntil(State::PLAYING, 70);
        Run(20);  // everybody has landed
    }
    void RemoveBots() {
        // The ids are collected first because removing a player while the loop walks
        // playerComponents could invalidate its iterator.
        std::vector<int> bots;
        for (const auto& [id, player] : match->playerComponents) {
            if (player->isServerAIPlayer) bots.push_back(id);
        }
        for (const int id : bots)
            match->objectManager->RemovePlayerObject(id, true);
    }
    void Kill(PlayerComponent& victim, PlayerComponent& killer) {
        match->KillPlayer(victim, killer.objectNetworkHandler, true, AbilityType::BULLET_FIRE);
    }
    // The first survivor gets the credit for these kills, so the list must not be empty.
    void KillAllBut(const std::vector<PlayerComponent*>& survivors) {
        for (const auto& [id, player] : match->playerComponents) {
            if (std::find(survivors.begin(), survivors.end(), player) == survivors.end()) Kill(*player, *survivors[0]);
        }
    }
    /// Two players who do nothing, and whom the poison does not harm.
    void StartPeacefulMatch() {
        // With the default team size of 1 the two are opponents, so two teams stay alive and the
        // match goes on for as long as a test needs.
        PlayerComponent& first = Join(1);
        PlayerComponent& second = Join(2);
        StartPlaying();
        KillAllBut({&first, &second});
        match->sharedGameManager->gameData->mapPoisonDamagePerTick = 0;
    }
};

TEST(RoyaleTest, LastTeamStandingWinsWithItsDead) {
    // In teams of two the first two people share a team and the third lands in another. The tests
    // below rely on this, and most of them assert it before they go on.
    Royale arena(2);
    PlayerComponent& first = arena.Join(1, ObjectType::WIZARD, "ann");
    PlayerComponent& second = arena.Join(2, ObjectType::WARRIOR, "ben");
    PlayerComponent& loser = arena.Join(3, ObjectType::ROGUE, "cid");
    arena.StartPlaying();
    ASSERT_EQ(first.gameObject->teamID, second.gameObject->teamID);
    ASSERT_NE(first.gameObject->teamID, loser.gameObject->teamID);

    arena.Kill(second, loser);
    EXPECT_TRUE(arena.results.empty()) << "its team still plays";
    // The loser is spared here so that its death in the next step is the one that decides the
    // match. The second player is dead already and is listed so that it is not killed twice.
    arena.KillAllBut({&first, &second, &loser});
    arena.Kill(loser, first);
    const SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
    // The score compared here is a place, not a number of kills: the dead second player shares
    // place 1 with its living mate, and the loser has 2.
    EXPECT_EQ(board.GetScore(1).score, 1);
    EXPECT_EQ(board.GetScore(2).score, 1);
    EXPECT_EQ(board.GetScore(3).score, 2);
    ASSERT_EQ(arena.results.size(), 3U);
    // Damage that would otherwise be deadly comes after the decision and must leave the winner
    // alive.
    arena.match->damageManager->DoDamageIfNecessary(*first.physicsComponent->body, {.changeInHealth = -10'000});
    EXPECT_EQ(first.sharedPlayerComponent->playerState, PlayerState::ALIVE) << "nobody takes the victory away";

    // The end waits for the account service.
    arena.Run(10);
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    // All three people need an answer, the dead ones too. Once the last has come, the ending
    // screen must follow within 2 seconds, although 10 seconds without answers had changed
    // nothing.
    for (const int id : {1, 2, 3})
        arena.match->GetPlayerComponent(id)->NotifyOfPlayerMatchResult(true, "{}");
    arena.RunUntil(State::ENDING_SCREEN, 2);
    EXPECT_EQ(arena.match->GetCountOfAIPlayers(), 0);
    EXPECT_EQ(arena.match->GetCountOfHumanPlayers(), 3);
    // The ending screen runs out in this time. Afterwards the match must have stopped and must
    // hold no objects.
    arena.Run(32);
    EXPECT_FALSE(arena.IsRunning());
    EXPECT_EQ(arena.match->serverObjects.Size(), 0U);

    std::vector<State> told;
    for (const auto& change : arena.Received<SetGameModeAndGameStateEvent>(1)) {
        // Merges neighbours that are equal, so waiting, waiting, playing becomes waiting, playing.
        // A state that came back later would still show up as an extra entry and fail the
        // comparison.
        if (told.empty() || told.back() != change.networkGameState) told.push_back(change.networkGameState);
    }
    EXPECT_EQ(told, (std::vector{State::WAITING_FOR_PLAYERS, State::PLAYING, State::ENDING_SCREEN}));
    EXPECT_FALSE(arena.log.Contains("ERROR")) << arena.log.Text();
}

TEST(RoyaleTest, ATeamIsOutWhenItsLastLivingMemberLeaves) {
    Royale arena(2);
    PlayerComponent& dead = arena.Join(1, ObjectType::WIZARD, "ann");
    PlayerComponent& leaver = arena.Join(2, ObjectType::WARRIOR, "ben");
    PlayerComponent& other = arena.Join(3, ObjectType::ROGUE, "cid");
    arena.StartPlaying();
    ASSERT_EQ(dead.gameObject->teamID, leaver.gameObject->teamID);
    arena.Kill(dead, other);
    // Counted before the departure, while the team still has a living member. If 10 teams are
    // alive now, this one included, the team falls to place 10, which is the rank expected for the
    // dead member.
    const int numTeams = arena.match->sharedGameManager->GetNumberOfAliveTeams();
    arena.match->objectManager->RemovePlayerObject(2, true);
    EXPECT_EQ(dead.sharedPlayerComponent->playerState, PlayerState::FOLLOW_PLAYER);
    // One departure yields two results: first that of the leaver, then that of its dead mate,
    // whose result had to wait until the whole team was out.
    ASSERT_EQ(arena.results.size(), 2U);
    EXPECT_EQ(arena.results[0].rank, arena.results[0].numPlayers) << "whoever leaves alive is the last";
    EXPECT_EQ(arena.results[0].leftMatchEarly, 1);
    EXPECT_EQ(arena.results[1].serverObjectID, 1);
    EXPECT_EQ(arena.results[1].rank, numTeams);
    EXPECT_EQ(arena.results[1].leftMatchEarly, 0);
    // Gives the dead player time to turn from its own body to somebody who still exists.
    arena.Run(4);
    EXPECT_NE(dead.followPlayerID, 1);
    EXPECT_TRUE(arena.match->GetPlayerComponent(dead.followPlayerID));
}

TEST(RoyaleTest, TheDeadLeaveWithThePlaceThatTheirTeamHasNow) {
    Royale arena(2);
    arena.Join(1, ObjectType::WIZARD, "ann");
    PlayerComponent& dead = arena.Join(2, ObjectType::WARRIOR, "ben");
    PlayerComponent& other = arena.Join(3, ObjectType::ROGUE, "cid");
    arena.StartPlaying();
    arena.Kill(dead, other);
    const int numTeams = arena.match->sharedGameManager->GetNumberOfAliveTeams();
    // The one who leaves is dead, so this does not count as leaving early. Its mate plays on,
    // hence a single result, with the place that the team would get if it fell now.
    arena.match->objectManager->RemovePlayerObject(2, true);
    ASSERT_EQ(arena.results.size(), 1U);
    EXPECT_EQ(arena.results[0].displayRank, numTeams);
    EXPECT_EQ(arena.results[0].leftMatchEarly, 0);
}

TEST(RoyaleTest, WhoNeverHeardOfTheBeginningHasNoResult) {
    Royale arena;
    arena.Join(1, ObjectType::WIZARD, "ann");
    arena.Join(2, ObjectType::WIZARD, "ben");
    // Has to be set before play begins, since it is the missing answer to the beginning that
    // matters. With answers, the same removal does produce a result, as the tests above show.
    arena.playersAnswer = false;  // their lines are broken
    arena.StartPlaying();
    arena.match->objectManager->RemovePlayerObject(1, true);
    EXPECT_TRUE(arena.results.empty());
}

TEST(RoyaleTest, ATeamThatFallsAtOnceWatchesOthersSoon) {
    for (const int numPeople : {1, 2}) {
        SCOPED_TRACE(numPeople == 1 ? "with a bot" : "both people");
        Royale arena(2);
        for (int id = 1; id <= numPeople; ++id)
            arena.Join(id);
        arena.StartPlaying();
        PlayerComponent& last = *arena.match->GetPlayerComponent(1);
        PlayerComponent* mate = nullptr;
        PlayerComponent* killer = nullptr;
        // Finds the one teammate, whether person or bot, and an opponent. The conditional picks
        // which of the two pointers is assigned; as later opponents overwrite earlier ones, the
        // last in the map becomes the killer.
        for (const auto& [id, player] : arena.match->playerComponents) {
            if (player != &last) (player->gameObject->teamID == last.gameObject->teamID ? mate : killer) = player;
        }
        ASSERT_TRUE(mate && killer);
        ASSERT_EQ(mate->isServerAIPlayer, numPeople == 1);
        // The deaths are one second apart, so the mate may still be looking at its own body when
        // the team falls. Both must move on to others soon, which the checks below cover for 4
        // seconds after the second death.
        arena.Kill(*mate, *killer);
        arena.Run(1);
        arena.Kill(last, *killer);
        arena.Run(1);
        EXPECT_EQ(last.followPlayerID, 1) << "it sees its own body";
        arena.Run(3);
        for (int id = 1; id <= numPeople; ++id)
            EXPECT_GT(arena.match->GetPlayerComponent(id)->followPlayerID, 2);
    }
}

TEST(RoyaleTest, ResultsThatNeverReturnDelayTheEndOnlyForAWhile) {
    Royale arena;
    PlayerComponent& winner = arena.Join(1, ObjectType::WIZARD, "ann");
    arena.Join(2, ObjectType::WIZARD, "ben");
    arena.StartPlaying();
    arena.KillAllBut({&winner});
    // RunUntil returns the seconds that it took. Nobody calls NotifyOfPlayerMatchResult here, so
    // the end comes after about 20 seconds, accepted from 18.5 to 21.5; the limit of 30 leaves
    // room to notice a longer delay.
    EXPECT_NEAR(arena.RunUntil(State::ENDING_SCREEN, 30), 3 + 17, 1.5);
    EXPECT_TRUE(arena.log.Contains("allPlayerMatchResultsReturned set to: false"));
}

TEST(RoyaleTest, AWeaponNamesItsOwnerWhoIsOutAlready) {
    Royale arena;
    PlayerComponent& victim = arena.Join(1);
    PlayerComponent& last = arena.Join(2);
    arena.StartPlaying();
    PlayerComponent* bot = nullptr;
    for (const auto& [id, player] : arena.match->playerComponents) {
        if (player->isServerAIPlayer) bot = player;
    }
    ASSERT_TRUE(bot);
    // Copied before the kill, because a dead bot can no longer be looked up by its id, as the
    // assertion below confirms.
    const std::uint16_t thrower = bot->gameObject->serverObjectID;
    arena.Kill(*bot, last);
    ASSERT_FALSE(arena.match->GetPlayerComponent(thrower));
    // One unit beside the victim. The turret is created with the id of the absent owner, as if it
    // had outlived the one who built it.
    const KessVec2 place = victim.physicsComponent->GetPosition() + KessVec2{1, 0};
    const ZandrelObject* weapon = arena.match->objectManager->CreateObject(ObjectType::TURRET, thrower, 0, place, 1);
    ASSERT_TRUE(weapon);

    Hit hit;
    hit.attacker = weapon->GetComponent<PhysicsComponent>()->body;
    hit.ownerID = thrower;
    hit.changeInHealth = -100'000;
    arena.match->damageManager->DoDamageIfNecessary(*victim.physicsComponent->body, hit);
    arena.Run(0.1);
    const auto kills = arena.Received<PlayerKilledEvent>(1);
    ASSERT_FALSE(kills.empty());
    // The latest kill is the one wanted, since the list may also hold the death of the bot and
    // earlier ones.
    EXPECT_EQ(kills.back().serverObjectID, 1);
    EXPECT_EQ(kills.back().killerObjectID, thrower);
    EXPECT_NE(victim.followPlayerID, thrower) << "who is out cannot be watched";
}

TEST(RoyaleTest, TheDeadWatchWhoeverKilledThem) {
    Royale arena;
    for (const int id : {1, 2, 3, 4})
        arena.Join(id);
    // StartPlaying is not used here, because the bots have to go before the 20 seconds of landing
    // and not after them.
    arena.RunUntil(State::PLAYING, 70);
    arena.RemoveBots();  // they would join in
    arena.Run(20);
    // Serves as an index: if 3 kills were reported before, entry 3 is the first that this test
    // causes.
    const std::size_t numKilledBefore = arena.Received<PlayerKilledEvent>(1).size();  // in the waiting area
    const auto player = [&](int id) -> PlayerComponent& { return *arena.match->GetPlayerComponent(id); };
    const ZandrelObject* turret = arena.match->objectManager->CreateObject(ObjectType::TURRET, 2, 0, {0, 0}, 1);
    // The killer is given as the turret's own handler, yet both the watched player and the
    // reported killer must be its owner, player 2.
    arena.match->KillPlayer(player(4), turret->networkHandler, true, AbilityType::TURRET);
    arena.Run(4);
    EXPECT_EQ(player(4).followPlayerID, 2) << "the turret's owner has killed it";
    const auto killed = arena.Received<PlayerKilledEvent>(1);
    ASSERT_GT(killed.size(), numKilledBefore);
    EXPECT_EQ(killed[numKilledBefore].serverObjectID, 4);
    EXPECT_EQ(killed[numKilledBefore].killerObjectID, 2);

    arena.Kill(player(2), player(3));
    // Whoever watches 2 passes on to the killer of 2 at once, without any time being run.
    EXPECT_EQ(player(4).followPlayerID, 3);
    // Here killer and victim are the same, so there is no killer to pass on to. With 2, 3 and 4
    // dead and the bots removed, a living player has to be found instead.
    arena.Kill(player(3), player(3));  // by its own bomb
    const PlayerComponent* next = arena.match->GetPlayerComponent(player(4).followPlayerID);
    ASSERT_TRUE(next);
    EXPECT_EQ(next->sharedPlayerComponent->playerState, PlayerState::ALIVE);
}

TEST(RoyaleTest, TheFirstCountdownEndsWithTheAnnouncementOfTheZone) {
    Royale arena;
    arena.Join(1);
    arena.RunUntil(State::PLAYING, 70);
    const MapPoisonManager& zone = *arena.match->sharedGameManager->mapPoisonManager;
    float left = 0;
    // The call also fills in the remaining seconds. With 30 left at time 62, the promised time is
    // 92, and the announcement may come from 90.8 to 93.2.
    ASSERT_EQ(zone.GetCurrentStateInfo(left), MapPoisonManager::WAITING);
    const float promised = arena.match->serverTime + left;
    // The second condition keeps the loop from running forever if the match ends without an
    // announcement.
    while (!zone.GetNextSafeBounds() && arena.IsRunning())
        arena.Run(0.1);
    EXPECT_NEAR(arena.match->serverTime, promised, 1.2);
}

TEST(RoyaleTest, ZoneShrinksToNothingAsAnnounced) {
    Royale arena;
    arena.StartPeacefulMatch();
    const MapPoisonManager& zone = *arena.match->sharedGameManager->mapPoisonManager;
    const auto lastAnnounced = [&] { return arena.Received<SetMapPoisonExtentsEvent>(1).back(); };
    float lastHalfSize = zone.GetSafeBounds().halfSize.x;
    int numStages = 0;
    // The limit of 20 stages ends the loop if the zone never finishes; the check after the loop
    // then fails.
    for (; !zone.IsDoneShrinking() && numStages < 20; ++numStages) {
        while (!zone.GetNextSafeBounds() && arena.IsRunning())
            arena.Run(0.1);
        // Lets the announcement reach the client, whose latest event is read next.
        arena.Run(0.1);
        const SetMapPoisonExtentsEvent next = lastAnnounced();
        ASSERT_LT(next.halfSizeX, lastHalfSize);
        lastHalfSize = next.halfSizeX;

        // A place that will be lost, and one at the edge of what remains.
        const MapPoisonManager::Bounds before = zone.GetSafeBounds();
        // Picks the side away from which the zone moves. If the centre goes from 0 to 10 and the
        // half size from 100 to 50, the lost place is at -99, while the kept one is at 57.5, just
        // inside the new edge at 60.
        const float farSide = next.centerX > before.center.x ? -0.99F : 0.99F;
        const KessVec2 lost{before.center.x + farSide * before.halfSize.x, before.center.y};
        const KessVec2 kept{next.centerX + 0.95F * next.halfSizeX, next.centerY + 0.95F * next.halfSizeY};
        // Stops 0.1 seconds before the change, when the lost place must still be free of poison.
        arena.Run(next.changeTime - arena.match->serverTime - 0.1);
        EXPECT_FALSE(zone.IsInPoisonArea(lost)) << "stage " << numStages;
        // Ends 0.1 seconds before the shrinking does. The margins of 0.99 and 0.95 let both places
        // be judged at that moment.
        arena.Run(next.changeLength);
        EXPECT_TRUE(zone.IsInPoisonArea(lost)) << "stage " << numStages;
        EXPECT_FALSE(zone.IsInPoisonArea(kept)) << "stage " << numStages;
        // Carries the clock past the end of this change before the next announcement is awaited.
        arena.Run(0.5);
    }
    EXPECT_GE(numStages, 3);
    EXPECT_TRUE(zone.IsDoneShrinking());
}

TEST(RoyaleTest, AirdropFallsOnFreeGroundOfTheAnnouncedZone) {
    Royale arena;
    arena.StartPeacefulMatch();
    const MapPoisonManager& zone = *arena.match->sharedGameManager->mapPoisonManager;
    while (!zone.GetNextSafeBounds() && arena.IsRunning())
        arena.Run(0.1);
    const auto chests = arena.All(ObjectType::INGAME_CHEST_AIRDROP);
    // The chest has to be there as soon as the next zone is known, so no further time is run.
    ASSERT_EQ(chests.size(), 1U);
    const KessVec2 place = chests[0]->transform.position;
    EXPECT_TRUE(zone.GetNextSafeBounds()->Contains(place));
    EXPECT_GE(KessVec2::Distance(place, arena.match->GetPlayerComponent(1)->gameObject->transform.position), 4);
}

TEST(RoyaleTest, WhoeverWatchesFromLateOnKnowsWhoHasLeft) {
    Royale arena(2);
    arena.Join(1);
    arena.Join(2);
    arena.StartPlaying();
    // Noted while player 1 is still in the match, since its component may not be used after the
    // removal.
    const std::uint16_t team = arena.match->GetPlayerComponent(1)->objectNetworkHandler->teamID;
    arena.match->objectManager->RemovePlayerObject(1, true);
    arena.Run(1);
    // Joins a second after the departure, so what this client knows of player 1 was sent to it
    // afterwards and not at the time.
    ASSERT_TRUE(arena.Admit({.actorNumber = 3, .forceSpectateMode = true}));
    arena.Run(1);
    const auto told = arena.Received<SharedPlayerDataEvent>(3);
    const auto left = std::ranges::find(told, 1, &SharedPlayerDataEvent::serverObjectID);
    ASSERT_NE(left, told.end());
    EXPECT_EQ(left->chosenName, "Player1");
    EXPECT_EQ(left->teamID, team);
    const auto gone = arena.Received<DeleteObjectEvent>(3);
    // Exactly one deletion is expected: none would leave the departed player in the count.
    EXPECT_EQ(std::ranges::count(gone, 1, &DeleteObjectEvent::serverObjectID), 1) << "and counts no more";
}

}  // namespace
}  // namespace zandrel
