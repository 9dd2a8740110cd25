/*
 * Checks that paths, landings, pushes and buildings respect what already fills a cell. Each test
 * lays out its own obstacles or terrain in a fresh Duel and then either asks the path, grid or
 * building rules directly, or moves a player or creature and looks where it ends up. The landing
 * tests set the player's state by hand and share EndAppearing, which finishes an appearance
 * without waiting for it.
 */
#include <gtest/gtest.h>

#include "GameContent.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/Duel.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

TEST(FreeGroundTest, WayFromAnEmptiedChestBeginsBesideIt) {
    Duel arena(GameConfiguration());
    arena.Put(ObjectType::INGAME_CHEST_COMMON, {0, 0});
    // The walls close every side of the chest but the south, so the way has to leave through {0,
    // -1}. The start cell, filled by the chest, must not be part of the path.
    for (const KessVec2 wall : {KessVec2{1, 1}, KessVec2{1, 0}, KessVec2{0, 1}, KessVec2{-1, 1}, KessVec2{-1, 0}})
        arena.Put(ObjectType::STRONG_WALL, wall);
    bool expansionLimitHit = false;
    const auto way = arena.match->sharedGameManager->pathManager->FindPath({0, 0}, {4, -1}, 1200, expansionLimitHit);
    ASSERT_TRUE(way);
    EXPECT_EQ(*way, (std::vector<KessVec2>{{0, -1}, {4, -1}}));
}

TEST(FreeGroundTest, NobodyLandsInALake) {
    Duel arena;
    for (int x = -8; x <= 8; ++x) {
        for (int y = -8; y <= 8; ++y)
            arena.Put(ObjectType::WATER, {static_cast<float>(x), static_cast<float>(y)});
    }
    ZandrelObject& player = arena.Fighter(1, {0, 0});
    // The player is put back to choosing a place in the middle of 17 by 17 cells of water, so the
    // check must find it ground elsewhere.
    player.player->sharedPlayerComponent->playerState = PlayerState::CHOOSING_SPAWN;
    player.player->CheckForSpawnUpdates(true);
    EXPECT_TRUE(arena.match->sharedGameManager->gridManager->CanPlayerSpawnAt(arena.PlaceOf(player)))
        << arena.PlaceOf(player).ToString();
}

// Sets the end of the appearance to 0 and the match clock to 1, so the time is already up when the
// check runs. This overwrites the clock of the match, so it belongs at the end of a test.
void EndAppearing(const Duel& arena, PlayerComponent& player) {
    player.sharedPlayerComponent->playerState = PlayerState::SPAWNING;
    player.sharedPlayerComponent->timeWhenWillSpawn = 0;
    arena.match->serverTime = 1;
    player.CheckForSpawnUpdates(false);
}

TEST(FreeGroundTest, WhoStandsWhereTheMapLetsOneStartStaysThere) {
    constexpr KessVec2 START{4, 4};
    for (const bool isStart : {true, false}) {
        Duel arena;
        GridManager& grids = *arena.match->sharedGameManager->gridManager;
        grids.terrainGrid.Set(START, static_cast<std::uint16_t>(TerrainType::NO_BUILD_BLUE));
        // The place is a little off the centre of its cell, so that even a move to the centre of
        // the same cell would be noticed.
        const KessVec2 place = START + KessVec2{0.2F, -0.1F};
        ZandrelObject& player = arena.Fighter(1, place);
        if (isStart) {
            arena.match->sharedGameManager->currentGameMode = NetworkGameMode::DEFENSE;
            grids.AddTeamSpawnPosition(SharedGameManager::LUMA_TEAM_ID, START);
            player.player->SetPositionToInitialSpawnPosition();
            // Taking the start position moves the player, so the landing comes after it and puts
            // the player back on the uneven place.
            arena.Land(1, place);
        }
        EndAppearing(arena, *player.player);
        EXPECT_EQ(player.player->sharedPlayerComponent->playerState, PlayerState::ALIVE);
        EXPECT_EQ(arena.PlaceOf(player) == place, isStart);
    }
}

TEST(FreeGroundTest, WhoWalksAboutInTheOwnBaseStaysThere) {
    constexpr KessVec2 START{4, 4};
    constexpr KessVec2 WALKED{5.2F, 4};
    for (const bool isBuiltOver : {false, true}) {
        Duel arena(GameConfiguration());
        // The wall fills the cell {5, 4}, in which WALKED lies, so there the player can't stay and
        // must be moved.
        if (isBuiltOver) arena.Put(ObjectType::STRONG_WALL, START + KessVec2{1, 0});
        SharedGameManager& shared = *arena.match->sharedGameManager;
        for (int cell = 0; cell < 25; ++cell) {
            // Marks 5 by 5 cells around START: cell 0 gives {2, 2}, cell 24 gives {6, 6}. WALKED
            // is inside them, though not on the start cell itself.
            const KessVec2 place = START + KessVec2{static_cast<float>(cell % 5 - 2), static_cast<float>(cell / 5 - 2)};
            shared.gridManager->terrainGrid.Set(place, static_cast<std::uint16_t>(TerrainType::NO_BUILD_BLUE));
        }
        ZandrelObject& player = arena.Fighter(1, START);
        shared.currentGameMode = NetworkGameMode::DEFENSE;
        shared.gridManager->AddTeamSpawnPosition(SharedGameManager::LUMA_TEAM_ID, START);
        player.player->SetPositionToInitialSpawnPosition();
        arena.Land(1, WALKED);
        EndAppearing(arena, *player.player);
        EXPECT_EQ(arena.PlaceOf(player) == WALKED, !isBuiltOver) << arena.PlaceOf(player).ToString();
    }
}

TEST(FreeGroundTest, NothingIsPushedIntoALakeOrAHouse) {
    for (const ObjectType obstacle : {ObjectType::WATER, ObjectType::STRONG_WALL}) {
        Duel arena(GameConfiguration());
        // The block covers x 2 to 6 and y -2 to 2, cell 7 for instance being {4, -1}. Its near
        // face is at x 1.5, which the centre of the pushed creature must not cross.
        for (int cell = 0; cell < 25; ++cell)
            arena.Put(obstacle, {static_cast<float>(2 + cell % 5), static_cast<float>(cell / 5 - 2)});
        ZandrelObject& creature = arena.Put(ObjectType::PIKEMAN, {0.9F, -0.7F});
        creature.ai->HandlePushOverTime({22, 13.8F}, 0.08F);
        arena.Run(0.15);
        EXPECT_LT(arena.PlaceOf(creature).x, 1.5F);
    }
}

TEST(FreeGroundTest, NobodyBuildsIntoAWideThing) {
    Duel arena(GameConfiguration());
    const SharedGameManager& shared = *arena.match->sharedGameManager;
    ZandrelObject& fountain = arena.Put(ObjectType::DECORATION_TILE_BLOCKER_2X2, {3, 3});
    const KessVec2 cells[] = {{3, 3}, {4, 3}, {3, 4}, {4, 4}};
    // The object placed at {3, 3} takes up two cells each way. Asking about all four, and about
    // the free neighbour at {5, 4}, pins down its exact extent, and removing it must free each of
    // them.
    for (const KessVec2 cell : cells)
        EXPECT_FALSE(shared.IsValidBuildPosition(cell, ObjectType::TURRET)) << cell.ToString();
    EXPECT_TRUE(shared.IsValidBuildPosition({5, 4}, ObjectType::TURRET));
    arena.Remove(fountain);
    for (const KessVec2 cell : cells)
        EXPECT_TRUE(shared.IsValidBuildPosition(cell, ObjectType::TURRET)) << cell.ToString();
}

}  // namespace
}  // namespace zandrel
