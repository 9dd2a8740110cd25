/*
 * Draws small house plans as text, has them grouped into buildings and compares the number of
 * floor cells found, then plays a real match to see a roof open and close. The plans go through
 * the terrain grid of a stage for the floor and through a callback for the walls and doors. The
 * match moves the player under a roof and recomputes their light before the roofs are asked again.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "client/arena/BuildingGroup.h"
#include "client/arena/Roof.h"
#include "client/arena/TileMapManager.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/Stage.h"
#include "client/player/PlayerHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {
namespace {

struct RoofTest : testing::Test {
    /// `.` meadow, `_` floor, `%` a strong wall and `#` a weak one, both on floor, `+` a door.
    std::vector<BuildingGroup> HousesOf(const std::vector<std::string>& rows) {
        // This grid belongs to the stage, so what one plan writes is still there when the next one
        // is laid.
        GameGrid& terrain = stage.hub->sharedGameManager->gridManager->terrainGrid;
        // Rows are written from the top down while y grows upwards: with three rows top is 2, so
        // the first row is y = 2 and the last is y = 0.
        const int top = static_cast<int>(rows.size()) - 1;
        // Cells off the plan count as meadow, because the grouping may ask about neighbours beyond
        // the edge. The width is taken from the first row, so all rows must be as long as that
        // one.
        const auto symbolAt = [&](Vector2i cell) {
            const bool isOnPlan =
                cell.x >= 0 && cell.y >= 0 && cell.y <= top && cell.x < static_cast<int>(rows.front().size());
            return isOnPlan ? rows[static_cast<std::size_t>(top - cell.y)][static_cast<std::size_t>(cell.x)] : '.';
        };
        for (int y = 0; y <= top; ++y) {
            for (int x = 0; x < static_cast<int>(rows.front().size()); ++x) {
                // Walls and doors get floor as their terrain, too; only the callback below tells
                // them apart from a bare floor.
                const bool isMeadow = symbolAt({x, y}) == '.';
                const TerrainType type = isMeadow ? TerrainType::REGULAR_GRASS : TerrainType::CASTLE_FLOOR;
                terrain.SetValueUsingXYCoordinate({x, y}, static_cast<std::uint16_t>(type));
            }
        }
        return GenerateBuildingGroups(terrain, [&](Vector2i cell) {
            switch (symbolAt(cell)) {
                case '%':
                    return ObjectType::STRONG_WALL;
                case '#':
                    return ObjectType::WALL;
                case '+':
                    return ObjectType::DOOR_BLOCKER;
                default:
                    return ObjectType::UNINITIALIZED;
            }
        });
    }
    Stage stage;
};

TEST_F(RoofTest, HousesAreFloorWithinStrongWalls) {
    struct Case {
        const char* what;
        std::vector<std::string> plan;
        std::vector<std::size_t> floors;
    };
    // Each number is the count of `_` cells in one house, and an empty list means that no house
    // was found. Doors join rooms without being counted: `%_+_%` gives one house of 2, while a
    // strong wall in the place of the door gives two houses of 1.
    const Case cases[] = {
        {"a house with its door", {"%%%%", "%__%", "%%+%"}, {2}},
        {"a wall that can be torn down", {"%%%%", "%__#", "%%+%"}, {}},
        {"a square without walls", {"....", ".__.", "...."}, {}},
        {"two rooms of one house", {"%%%%%", "%_+_%", "%%%%%"}, {2}},
        {"two houses that share a wall", {"%%%%%", "%_%_%", "%%%%%"}, {1, 1}},
        {"a square behind a weak wall of a ruin", {"%%%%%", "%___%", "##%%%", "%_#..", "%%%.."}, {}},
        {"around a yard", {"%%%%%%", "%____%", "%_%%_%", "%_%%_%", "%%%%%%"}, {8}},
    };
    for (const Case& house : cases) {
        SCOPED_TRACE(house.what);
        std::vector<std::size_t> floors;
        for (const BuildingGroup& found : HousesOf(house.plan))
            floors.push_back(found.floorPositions.size());
        EXPECT_EQ(floors, house.floors);
        // Lays meadow of the same size over the plan. Otherwise the floor of a wide plan would
        // stick out beside a smaller one that follows.
        HousesOf(std::vector<std::string>(house.plan.size(), std::string(house.plan.front().size(), '.')));
    }
}

TEST(RoofOfMatchTest, ARoofOpensForWhoeverStandsUnderIt) {
    TestClient client(TestClient::Art::LOADED);
    ASSERT_TRUE(client.Play());
    client.Run(1);
    const GameManager& hub = *client.hub;
    PlayerHandler& viewer = *hub.localPlayer;
    std::vector<Roof*> roofs;
    hub.tileMapManager->object.ForEachBelow<Roof>(SceneObject::Finding::ACTIVE,
                                                  [&](Roof& roof) { roofs.push_back(&roof); });
    ASSERT_FALSE(roofs.empty());
    // The order matters: the light is computed for the new place, and the roofs are updated after
    // that for the same viewer.
    const auto standAt = [&](Vector2 place) {
        viewer.transform.SetPosition(place);
        viewer.sharedPlayerComponent->CalculateLighting(ToKess(place),
                                                        hub.sharedGameManager->gameData->clientSideLightingRange);
        hub.tileMapManager->UpdateRoofVisibility(viewer);
    };
    const Vector2 inside = roofs.front()->Bounds().Centre() - Vector2{0, 1};
    // Starts away from the house, so that the roof is known to be closed before the player steps
    // under it.
    standAt({0, 0});
    EXPECT_FALSE(roofs.front()->IsOpen());
    EXPECT_TRUE(hub.tileMapManager->IsUnderClosedRoof(inside));
    EXPECT_FALSE(hub.tileMapManager->IsUnderClosedRoof({0, 0}));
    standAt(inside);
    EXPECT_TRUE(roofs.front()->IsOpen());
    EXPECT_FALSE(hub.tileMapManager->IsUnderClosedRoof(inside));
}

}  // namespace
}  // namespace zandrel
