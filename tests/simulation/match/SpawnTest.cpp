/*
 * Checks where the spawn manager puts falling things, players, teams and roaming enemies. Most
 * tests use an arena with one landed player, ask the manager for a place directly and compare it
 * with the grid, with walls or with other players. Places may be chosen at random, so the tests
 * repeat the draw or check limits, and expect an exact position only where a team's camp or a
 * single free cell leaves no choice.
 */
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <optional>
#include <set>

#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/Arena.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

// An arena with player 1 on the ground at (0, 0). The mode is changed before landing, so the
// player already stands there when a test asks for places.
struct Ground : Arena {
    explicit Ground(NetworkGameMode mode = NetworkGameMode::ENDLESS_MODE) {
        Start(PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD));
        Join(1);
        ChangeTo(mode);
        Land(1, {0, 0});
    }
    KessVec2 Cell(KessVec2 place) const { return match->sharedGameManager->gridManager->SnapPointToGrid(place); }
};

TEST(SpawnTest, WhatFallsTogetherDoesNotLieOnOneCell) {
    Ground arena;
    const KessVec2 center{3, 3};
    for (const KessVec2 wall : {KessVec2{4, 3}, KessVec2{4, 4}})
        arena.match->objectManager->CreateObject(ObjectType::WALL, 0, 0, wall, 1);
    // A search for a place for a player uses the same marks.
    arena.match->serverSpawnManager->GetSpawnPositionForPlayer(1);
    // The cells of the walls count as taken from the start, so a place on a wall fails in the same
    // way as a cell given out twice.
    std::set<std::pair<float, float>> taken{{4, 3}, {4, 4}};
    for (int number = 0; number < 6; ++number) {
        // Eight whole-numbered cells lie between 1.02 and 2.02 from (3, 3): four diagonal ones at
        // 1.41 and four straight ones at 2. The wall on (4, 4) takes one, so six draws have to
        // find different cells among seven.
        const KessVec2 place = arena.match->serverSpawnManager->GetRandomGridPositionAround(center, 1.02F, 2.02F);
        EXPECT_LE(KessVec2::Distance(place, center), 2.03F);
        const KessVec2 cell = arena.Cell(place);
        EXPECT_TRUE(taken.insert({cell.x, cell.y}).second) << cell.ToString();
    }
    // From (3.3, 2.8) only two cells are within 0.75: (3, 3) at 0.36 and (4, 3) at 0.73. The
    // second has a wall, which leaves the center.
    EXPECT_EQ(arena.match->serverSpawnManager->GetRandomGridPositionAround({3.3F, 2.8F}, 0, 0.75F), center);
}

TEST(SpawnTest, PlayersBeginWhereNobodyStandsBeside) {
    Ground arena;
    KessVec2 enemy;
    // A single draw could keep its distance by luck, hence fifty. Player 1 is moved to each place
    // found, so every round has another spot to avoid.
    for (int tried = 0; tried < 50; ++tried) {
        const KessVec2 place = arena.match->serverSpawnManager->GetSpawnPositionForPlayer(2);
        ASSERT_TRUE(arena.match->sharedGameManager->gridManager->IsWithinBoundary(place));
        EXPECT_GT(KessVec2::Distance(place, enemy), 3) << place.ToString();
        enemy = place;  // the next one has to avoid this very spot
        arena.Land(1, enemy);
    }
}

// Mode and team together decide the place. The tutorial sends even RED to the blue camp, and a
// mode without sides ignores both camps.
TEST(SpawnTest, SidesBeginOnTheirOwnGround) {
    constexpr std::uint16_t RED = SharedGameManager::SOLA_TEAM_ID;
    constexpr std::uint16_t BLUE = SharedGameManager::LUMA_TEAM_ID;
    const KessVec2 red{0, 12};
    const KessVec2 blue{0, -12};
    const struct {
        NetworkGameMode mode;
        std::uint16_t team;
        std::optional<KessVec2> place;  // none: somewhere near an edge
    } cases[] = {
        {NetworkGameMode::RED_VS_BLUE_MODE, RED, red}, {NetworkGameMode::RED_VS_BLUE_MODE, BLUE, blue},
        {NetworkGameMode::WAITING_RVB, RED, red},      {NetworkGameMode::DEFENSE, BLUE, blue},
        {NetworkGameMode::TUTORIAL, RED, blue},        {NetworkGameMode::HOLD_THE_GOLD, RED, std::nullopt},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(static_cast<int>(expected.mode));
        Ground arena(expected.mode);
        arena.match->sharedGameManager->gridManager->AddTeamSpawnPosition(RED, red);
        arena.match->sharedGameManager->gridManager->AddTeamSpawnPosition(BLUE, blue);
        // Overwrites the team that joining gave the player, because the camp is looked up for the
        // team of the object.
        arena.match->GetPlayerComponent(1)->gameObject->teamID = expected.team;
        const KessVec2 place = arena.match->serverSpawnManager->GetSpawnPositionForPlayer(1);
        if (expected.place) {
            EXPECT_EQ(place, *expected.place);
        } else {
            // The larger coordinate measures how near the edge is: (-12.5, 4) gives 12.5 and
            // passes, while (9, 9) gives 9 and fails, though it is farther from the middle than
            // 12.
            EXPECT_GE(std::max(std::abs(place.x), std::abs(place.y)), 12) << place.ToString();
        }
    }
}

TEST(SpawnTest, FriendsBeginWhereTheirNamesCanBeRead) {
    for (const NetworkGameMode mode : {NetworkGameMode::DEFENSE, NetworkGameMode::RED_VS_BLUE_MODE}) {
        Arena arena;
        arena.Start(Arena::PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD));
        for (int actor = 1; actor <= 4; ++actor)
            arena.Join(actor);
        arena.ChangeTo(mode);
        const KessVec2 camp{0, -8};
        arena.match->sharedGameManager->gridManager->AddTeamSpawnPosition(SharedGameManager::LUMA_TEAM_ID, camp);
        std::vector<KessVec2> places;
        for (int actor = 1; actor <= 4; ++actor) {
            PlayerComponent& player = *arena.match->GetPlayerComponent(actor);
            player.gameObject->teamID = SharedGameManager::LUMA_TEAM_ID;
            // Players are placed one after the other, so each has to keep clear of those already
            // in the camp.
            player.SetPositionToInitialSpawnPosition();
            const KessVec2 place = player.gameObject->transform.position;
            EXPECT_LT(KessVec2::Distance(place, camp), 4);
            // Two names are readable when the players are 3 apart sideways or 0.9 apart in height.
            // (0, -8) and (2, -8) would fail, while (0, -8) and (2, -7) pass by their height.
            for (const KessVec2 other : places)
                EXPECT_TRUE(std::abs(place.x - other.x) >= 3 || std::abs(place.y - other.y) >= 0.9F)
                    << place.ToString() << other.ToString();
            places.push_back(place);
        }
    }
}

TEST(SpawnTest, AtMostTwoEnemiesRoam) {
    Ground arena(NetworkGameMode::ROUND_GOLD_STEALING);
    // Replaces the configured enemies before any time runs, so that only these two kinds can turn
    // up.
    arena.match->sharedGameManager->gameData->enemySpawns = {{1, ObjectType::RAT}, {3, ObjectType::PIKEMAN}};
    const auto roaming = [&] {
        std::vector<ObjectType> kinds;
        // Objects with an ai count as roaming. The kinds are listed in the order of serverObjects,
        // and the comparison below depends on that order.
        for (const auto& [id, object] : arena.match->serverObjects) {
            if (object->ai) kinds.push_back(object->objectType);
        }
        return kinds;
    };
    arena.Run(2);
    EXPECT_EQ(roaming(), (std::vector{ObjectType::RAT}));
    // Thirty more seconds bring the pikeman but no third enemy.
    arena.Run(30);
    EXPECT_EQ(roaming(), (std::vector{ObjectType::RAT, ObjectType::PIKEMAN}));
}

}  // namespace
}  // namespace zandrel
