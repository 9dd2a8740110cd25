/*
 * Draws small maps as text, places them on the grid of a client and checks which buildings are
 * found. Survey turns each sign into floor and walls and then runs FindBuildings over the whole
 * grid. The test compares the number of floor cells in each building, with the buildings in order
 * from the south.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/arena/Building.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// "_" is floor, "%" a strong wall and "#" an ordinary one on it, "." is grass.
std::vector<Building> Survey(GameManager& hub, const std::vector<std::string>& map) {
    GridManager& grids = *hub.sharedGameManager->gridManager;
    grids.ResetWorldStateWithSize(21, 21);
    std::uint16_t id = 500;
    for (std::size_t row = 0; row < map.size(); ++row) {
        for (std::size_t column = 0; column < map[row].size(); ++column) {
            const char sign = map[row][column];
            // Rows go down the page, so the row is negated to make later rows lie further south.
            const Vector2i cell{static_cast<int>(column), -static_cast<int>(row)};
            if (sign == '.') continue;
            // Floor is laid under walls as well, before the wall itself is placed.
            grids.terrainGrid.SetValueUsingXYCoordinate(cell, static_cast<std::uint16_t>(TerrainType::CASTLE_FLOOR));
            if (sign == '_') continue;
            grids.currentGrid.SetValueUsingXYCoordinate(cell, ++id);
            // The grid holds only ids, so the type has to be stored under the same id for a wall
            // to be told from a strong one.
            hub.allGameObjectTypes.Set(id, sign == '%' ? ObjectType::STRONG_WALL : ObjectType::WALL);
        }
    }
    return FindBuildings(hub);
}

TEST(BuildingTest, IsWhateverHangsTogetherWithinStrongWalls) {
    // Only floor without a wall on it is counted: the court has 2 + 2 + 3 = 7 cells. In the map
    // with the pillar, the middle column touches no other floor but joins through the strong
    // walls, so 5 + 2 + 3 + 3 = 13. Touching at a corner doesn't join, and a single ordinary wall
    // is enough to leave no building.
    const struct {
        const char* name;
        std::vector<std::string> map;
        std::vector<std::size_t> floors;  // of each building, from the south
    } cases[] = {
        {"a house", {"%%%", "%_%", "%_%"}, {2}},
        {"two that touch at a corner", {"%_..", "..%_"}, {1, 1}},
        {"a court that closes in the last row", {"%_%_%", "%_%_%", "%___%"}, {7}},
        {"a pillar that joins late", {"%_____%", "%_%%%_%", "%_%_%_%", "%_%_%_%"}, {13}},
        {"an open place", {"___", "___"}, {}},
        {"what players have walled", {"%_#", "%_%"}, {}},
    };
    TestClient client;
    for (const auto& each : cases) {
        std::vector<std::size_t> floors;
        // Survey resets the grid each time, so one client can serve all the cases.
        for (const Building& building : Survey(*client.hub, each.map))
            floors.push_back(building.floor.size());
        EXPECT_EQ(floors, each.floors) << each.name;
    }
}

}  // namespace
}  // namespace zandrel
