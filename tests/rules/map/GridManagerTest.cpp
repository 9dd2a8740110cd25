/*
 * Exercises the map rules around GridManager: turning world positions into cells, recording which
 * object covers which cell, searching for a free place, and deciding where players spawn and
 * objects may be built. Many cases go through SharedGameManager, which combines the terrain and
 * object grids with its own bookkeeping and passes obstacles on to the PathManager. The later
 * tests place whole castle templates and check mirrored areas, team spawns and the choice of
 * template. World coordinates have their origin in the middle of the map, so a 9x9 grid runs from
 * -4 to 4.
 */
#include <gtest/gtest.h>
#include <limits>
#include <vector>

#include "Side.h"
#include "protocol/CastleTemplate.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();

// Inherits Side, so tests use shared, log and maps directly. As a base it is built before grids is
// bound to its manager.
struct GridManagerTest : testing::Test, Side {
    GridManager& grids = *shared.gridManager;
};

TEST_F(GridManagerTest, PositionsBecomeCells) {
    // Halves round to the even neighbour: 0.5 becomes 0 and 1.5 becomes 2. Snapping also clamps,
    // -99 to -50 for size 101, so a snapped cell does not prove that the position was inside. With
    // the even size 100, cell 50 belongs to the map but -50 does not. One coordinate that is not a
    // number sends both to 0, even though y is 3.
    const struct {
        int size;
        KessVec2 position;
        KessVec2 cell;
        bool isInside;
    } cases[] = {
        {101, {0.5F, 1.5F}, {0, 2}, true},   {101, {50.4F, -99}, {50, -50}, false},   {100, {49.6F, 0}, {50, 0}, true},
        {100, {-49.6F, 0}, {-50, 0}, false}, {101, {NOT_A_NUMBER, 3}, {0, 0}, false},
    };
    for (const auto& [size, position, cell, isInside] : cases) {
        grids.ResetWorldStateWithSize(size, size);
        EXPECT_EQ(grids.SnapPointToGrid(position), cell) << position.ToString();
        EXPECT_EQ(grids.IsWithinBoundary(position), isInside) << position.ToString();
    }
    // 1e20 does not fit into an int, so the result falls back to the zero cell and the overflow is
    // logged.
    EXPECT_EQ(grids.currentGrid.GetArrayPositionFromWorldPosition({1e20F, 0}), Vector2i{});
    EXPECT_TRUE(log.Contains("overflowexception"));
}

TEST_F(GridManagerTest, LargeThingsCoverSeveralCells) {
    grids.ResetWorldStateWithSize(9, 9);
    const struct {
        ObjectType type;
        int numCells;
    } cases[] = {
        {ObjectType::WALL, 1},
        {ObjectType::DECORATION_TILE_BLOCKER_2X1, 2},
        {ObjectType::GOLDMINE, 4},
        {ObjectType::MAIN_TOWER, 4},
    };
    for (const auto& [type, numCells] : cases) {
        grids.AddObjectPositionToGrid(7, type, {1, 2});
        EXPECT_EQ(grids.currentGrid.Count(), numCells);
        // Object 8 takes over one cell of object 7. Removing 7 then returns false and clears just
        // the cells that still hold 7, so the four of a gold mine shrink to the one held by 8.
        grids.currentGrid.Set({1, 2}, 8);
        EXPECT_FALSE(grids.RemoveObjectPositionFromGrid(7, type, {1, 2}));
        EXPECT_EQ(grids.currentGrid.Count(), 1) << "what another object covers now stays";
        grids.currentGrid.Clear();
    }
    // {4, 4} is the corner of the map, so three of the tower's four cells fall outside and are
    // dropped.
    grids.AddObjectPositionToGrid(7, ObjectType::MAIN_TOWER, {4, 4});
    EXPECT_EQ(grids.currentGrid.Count(), 1) << "the rest lies outside";
}

TEST_F(GridManagerTest, LooksForAPlaceRingByRing) {
    // Candidates go by the sum of their x and y distances: one at 0, four at 1, eight at 2. The
    // limit of 3 is itself excluded. Changing this order changes where things end up.
    const std::vector<KessVec2> order{{0, 0},   {-1, 0}, {1, 0},  {0, -1}, {0, 1},  {-2, 0}, {2, 0},
                                      {-1, -1}, {1, 1},  {0, -2}, {0, 2},  {-1, 1}, {1, -1}};
    std::vector<KessVec2> tried;
    KessVec2 place{};
    // Refusing every candidate makes the search run to its end, which records the full order and
    // shows that a failed search leaves place at its initial value.
    EXPECT_FALSE(grids.FindAvailablePositionNear(place, 3, [&](KessVec2 position) {
        tried.push_back(position);
        return false;
    }));
    EXPECT_EQ(tried, order);
    EXPECT_EQ(place, KessVec2{});
    // The first candidate with a positive y is the fifth in the order, {0, 1}.
    EXPECT_TRUE(grids.FindAvailablePositionNear(place, 3, [](KessVec2 position) { return position.y > 0; }));
    EXPECT_EQ(place, (KessVec2{0, 1}));
}

TEST_F(GridManagerTest, TheGroundDecidesWhatMayStandOnIt) {
    grids.ResetWorldStateWithSize(9, 9);
    // The columns are independent: tall grass takes a player and a turret but no wall or floor,
    // while TILE_3 refuses the player and accepts all three buildings.
    const struct {
        TerrainType terrain;
        bool player;
        bool wall;
        bool turret;
        bool floor;
    } cases[] = {
        {TerrainType::UNINITIALIZED, true, true, true, true},
        {TerrainType::REGULAR_GRASS, true, true, true, true},
        {TerrainType::ROAD, true, true, true, true},
        {TerrainType::CASTLE_FLOOR, true, true, true, false},
        {TerrainType::TALL_GRASS, true, false, true, false},
        {TerrainType::WATER, false, false, false, false},
        {TerrainType::NO_BUILD_BLUE, false, false, false, false},
        {TerrainType::NO_BUILD_RED, false, false, false, false},
        {TerrainType::TILE_3, false, true, true, true},
    };
    const auto expect = [&](const char* name, bool player, bool wall, bool turret, bool floor) {
        EXPECT_EQ(grids.CanPlayerSpawnAt({1, 1}), player) << name;
        EXPECT_EQ(shared.IsValidBuildPosition({1, 1}, ObjectType::WALL), wall) << name;
        EXPECT_EQ(shared.IsValidBuildPosition({1, 1}, ObjectType::TURRET), turret) << name;
        EXPECT_EQ(shared.IsValidBuildPosition({1, 1}, ObjectType::CASTLE_FLOOR), floor) << name;
    };
    for (const auto& [terrain, player, wall, turret, floor] : cases) {
        grids.terrainGrid.Set({1, 1}, static_cast<std::uint16_t>(terrain));
        expect(std::to_string(static_cast<int>(terrain)).c_str(), player, wall, turret, floor);
    }
    // Removes the last terrain of the table, which would refuse the player, so that the answers
    // below depend on objects alone.
    grids.terrainGrid.Clear();
    grids.currentGrid.Set({1, 2}, 7);
    // The door blocker stands on the neighbouring cell {1, 2}. It forbids a wall at {1, 1}, but
    // not a turret, a floor or a player.
    shared.NotifyOfObjectCreation(7, {1, 2}, ObjectType::DOOR_BLOCKER);
    expect("beside a door", true, false, true, true);
    // With the cell itself taken, only a castle floor may still be laid.
    grids.currentGrid.Set({1, 1}, 8);
    expect("where something stands", false, false, false, true);
    EXPECT_FALSE(shared.IsValidBuildPosition({5, 0}, ObjectType::TURRET)) << "outside";
}

TEST_F(GridManagerTest, ObstaclesBlockTheWayWhileTheyStand) {
    grids.ResetWorldStateWithSize(9, 9);
    // The node array has to match the grid size, since numBlocked walks all 81 nodes by cell
    // index.
    shared.pathManager->InitializeNodeArray2D(9, 9);
    const auto numBlocked = [&] {
        int blocked = 0;
        for (int cell = 0; cell < 81; ++cell)
            blocked += shared.pathManager->GetNode(cell % 9, cell / 9)->isBlocked ? 1 : 0;
        return blocked;
    };
    for (const auto& [type, numCells] : {std::pair{ObjectType::TREE, 1}, {ObjectType::MAIN_TOWER, 4}}) {
        shared.NotifyOfObjectCreation(7, {1, 2}, type);
        EXPECT_EQ(numBlocked(), numCells);
        // Deletion names the same id, position and type as creation, and must free all the nodes
        // that were blocked, four for the main tower.
        shared.NotifyOfObjectDeletion(7, {1, 2}, type);
        EXPECT_EQ(numBlocked(), 0);
    }
}

CastleTemplate Map(std::vector<SimpleObjectState> entries) {
    CastleTemplate map;
    map.width = map.height = 41;
    map.castleObjects = std::move(entries);
    return map;
}

// Both sides get the same areas, mirrored.
TEST_F(GridManagerTest, MapsWithTwoSidesMirrorTheirAreas) {
    shared.SetCurrentGameMode(NetworkGameMode::RED_VS_BLUE_MODE);
    // Puts the single tree of successive areas at x = 1, 2, 3, 0 and so on, so its position tells
    // which area was placed.
    int distance = 1;
    for (const std::string& area : shared.gameData->mineAreaTemplateFileNames)
        maps[area].castleObjects = {MapEntry(distance++ % 4, 3, ObjectType::TREE)};
    std::vector<SimpleObjectState> entries;
    // The places are 10 apart and the search below covers offsets 0 to 3, so no tree is counted
    // for two places.
    const std::vector<int> places{-15, -5, 5, 15};
    for (const int x : places)
        entries.push_back(MapEntry(x, 0, ObjectType::TEMPLATE_PLACEMENT));
    shared.PlacePrimaryCastleTemplate(Map(entries), 4);

    // Holds positions relative to their placement, in the order of places. Index 0 and 2 must show
    // the same area upright, with y = 3, and 1 and 3 the same area flipped, with y = -3.
    std::vector<Vector2i> trees;
    for (const int place : places) {
        for (int x = 0; x < 4; ++x) {
            for (const int y : {-3, 3}) {
                if (grids.currentGrid.GetValueUsingXYCoordinate({place + x, y}) != 0) trees.push_back({x, y});
            }
        }
    }
    // Stops the test here on a wrong count, because the lines below index all four entries.
    ASSERT_EQ(trees.size(), 4U);
    EXPECT_EQ(trees[0], trees[2]);
    EXPECT_EQ(trees[1], trees[3]);
    EXPECT_EQ(trees[0].y, 3);
    EXPECT_EQ(trees[1].y, -3);
}

TEST_F(GridManagerTest, TeamsSpawnWhereTheCurrentMapSays) {
    constexpr std::uint16_t BLUE = SharedGameManager::LUMA_TEAM_ID;
    shared.PlacePrimaryCastleTemplate(Map({MapEntry(3, -9, ObjectType::BLUE_TEAM_SPAWN)}), 1);
    EXPECT_EQ(grids.GetSpawnPositionForTeamID(BLUE), (KessVec2{3, -9}));
    // A team without a spawn entry on the map gets no position at all.
    EXPECT_FALSE(grids.GetSpawnPositionForTeamID(SharedGameManager::SOLA_TEAM_ID));
    shared.PlacePrimaryCastleTemplate(Map({MapEntry(-4, -8, ObjectType::BLUE_TEAM_SPAWN)}), 1);
    // Asks repeatedly, so that a position left over from the first map would likely turn up if the
    // answer is picked among several.
    for (int drawn = 0; drawn < 20; ++drawn)
        EXPECT_EQ(grids.GetSpawnPositionForTeamID(BLUE), (KessVec2{-4, -8})) << "not that of the map before";
}

TEST_F(GridManagerTest, ModeStateAndPlayersChooseTheMap) {
    using Mode = NetworkGameMode;
    using State = NetworkGameState;
    GameData& data = *shared.gameData;
    // The gold stealing rows sit on the limits: up to 4 players get the micro map, 5 to 9 the
    // small one, 10 the medium one. WAITING_KILLS uses a playing map even while it waits for
    // players.
    const struct {
        Mode mode;
        State state;
        int numPlayers;
        std::string map;
    } cases[] = {
        {Mode::WAITING_KILLS, State::WAITING_FOR_PLAYERS, 9, data.royaleMicroPlayingTemplateFileName},
        {Mode::ROYALE_MODE, State::WAITING_FOR_PLAYERS, 9, data.waitingTemplateFileName},
        {Mode::HOLD_THE_GOLD, State::PLAYING, 9, data.royaleMicroPlayingTemplateFileName},
        {Mode::ROUND_GOLD_STEALING, State::PLAYING, 4, data.goldStealMicroPlayingTemplateFileName},
        {Mode::ROUND_GOLD_STEALING, State::PLAYING, 5, data.goldStealSmallPlayingTemplateFileName},
        {Mode::ROUND_GOLD_STEALING, State::PLAYING, 9, data.goldStealSmallPlayingTemplateFileName},
        {Mode::ROUND_GOLD_STEALING, State::PLAYING, 10, data.goldStealMediumPlayingTemplateFileName},
        {Mode::ROYALE_MODE, State::PLAYING, 9, "Small"},
    };
    for (const auto& [mode, state, numPlayers, map] : cases) {
        shared.SetCurrentGameMode(mode);
        shared.SetCurrentGameState(state);
        EXPECT_EQ(shared.ChooseCastleTemplateFileName(numPlayers), map)
            << static_cast<int>(mode) << " for " << numPlayers;
    }
    // A forced name wins over mode, state and player count; the same nine players got "Small" just
    // before.
    shared.ForceCastleTemplate("Mine");
    EXPECT_EQ(shared.ChooseCastleTemplateFileName(9), "Mine");
}

}  // namespace
}  // namespace zandrel
