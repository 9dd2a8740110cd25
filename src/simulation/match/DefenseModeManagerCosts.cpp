// What each cell costs a creep on its way to the crystals.

#include "rules/configuration/GameData.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/ObjectKinds.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// One cell of open ground weighs as much as 100 road cells, and a wall as much as five cells of
// open ground. Walls and obstacles are dear but finite, so a way may still lead through them.
constexpr int ROAD = 1;
constexpr int OPEN_GROUND = 100;
constexpr int WALL = 500;
constexpr int OBSTACLE = 600;

// These types close a cell altogether, because CalculateCost turns them into IMPASSABLE. A type
// missing here falls to the default and keeps a finite cost.
bool IsUnbreakable(ObjectType type) {
    switch (type) {
        case ObjectType::TREE:
        case ObjectType::ROCK:
        case ObjectType::STRONG_WALL:
        case ObjectType::DECORATION_TILE_BLOCKER:
        case ObjectType::DECORATION_TILE_BLOCKER_2X1:
        case ObjectType::DECORATION_TILE_BLOCKER_2X2:
            return true;
        default:
            return false;
    }
}

}  // namespace

void DefenseModeManager::InitializeCosts() {
    const GridManager& grids = *Shared().gridManager;
    // The size must be set before the loop, since UpdateCellCost reads and writes the grid by
    // cell.
    distanceGrid.Initialize(grids.GetGridWidth(), grids.GetGridHeight());
    for (int y = 0; y < grids.GetGridHeight(); ++y) {
        for (int x = 0; x < grids.GetGridWidth(); ++x)
            UpdateCellCost({x, y});
    }
}

Vector2i DefenseModeManager::ArrayPositionOf(KessVec2 position) const {
    return Shared().gridManager->currentGrid.GetArrayPositionFromWorldPosition(position);
}

ObjectType DefenseModeManager::GetObjectTypeAt(Vector2i cell) const {
    const std::uint16_t id = Shared().gridManager->currentGrid.GetValueUsingArrayPosition(cell.x, cell.y);
    // Id 0 means an empty cell. An object marked for deletion counts as gone, so the cost can be
    // recalculated while the object can still be looked up.
    const ZandrelObject* object = id == 0 ? nullptr : zandrelManager.GetServerObject(id);
    return object && !object->markedForDeletion ? object->objectType : ObjectType::UNINITIALIZED;
}

// Also what stands on a neighbouring cell and reaches over here.
ObjectType DefenseModeManager::GetObjectTypeOccupying(Vector2i cell) const {
    // An object is found at one cell and reaches from there towards greater x and y. For cell (5,
    // 3) the loop looks at (4, 3), (4, 2) and (5, 2). A type 2 wide and 1 high at (4, 3) passes
    // with 1 < 2 and 0 < 1; a 1x1 type there fails. Such a neighbour takes precedence over the
    // cell's own object.
    for (const Vector2i offset : {Vector2i{1, 0}, Vector2i{1, 1}, Vector2i{0, 1}}) {
        const ObjectType type = GetObjectTypeAt({cell.x - offset.x, cell.y - offset.y});
        const CellSize covered = CellsCovered(type);
        if (offset.x < covered.width && offset.y < covered.height) return type;
    }
    return GetObjectTypeAt(cell);
}

int DefenseModeManager::CalculateCost(Vector2i cell) const {
    // Only the low byte of the stored value is the terrain type, so higher bits must be masked off
    // before the cast.
    const auto terrain =
        static_cast<TerrainType>(Shared().gridManager->terrainGrid.GetValueUsingArrayPosition(cell.x, cell.y) & 0xFFU);
    const ObjectType type = GetObjectTypeOccupying(cell);
    // The order of the checks decides. Water stays impassable whatever stands on it, a spawner
    // counts as road even if its type is configured as an obstacle, and a wall on a road costs
    // 500, not 1.
    if (terrain == TerrainType::WATER || IsUnbreakable(type)) return DistanceGrid::IMPASSABLE;
    if (type == ObjectType::WALL) return WALL;
    if (type == ObjectType::DEFENSE_SPAWNER) return ROAD;
    if (type != ObjectType::UNINITIALIZED && Data().IsPathObstacleType(type)) return OBSTACLE;
    return terrain == TerrainType::ROAD || terrain == TerrainType::CASTLE_FLOOR ? ROAD : OPEN_GROUND;
}

bool DefenseModeManager::UpdateCellCost(Vector2i cell) {
    const int cost = CalculateCost(cell);
    // The grid reports an impassable cell as UNREACHABLE, so the new cost is translated before
    // comparing. Otherwise such a cell would look changed on each call.
    const int stored = cost == DistanceGrid::IMPASSABLE ? DistanceGrid::UNREACHABLE : cost;
    if (distanceGrid.GetCellCost(cell.x, cell.y) == stored) return false;
    distanceGrid.SetPositionCost(cell.x, cell.y, cost);
    return true;
}

void DefenseModeManager::RefreshCellCost(KessVec2 position, bool refreshImmediately) {
    if (!Shared().IsDefenseMode() || Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS) return;
    // The update stands first in the condition so that the cost is stored even when no refresh is
    // wanted.
    if (UpdateCellCost(ArrayPositionOf(position)) && refreshImmediately) distanceGrid.RefreshGrid();
}

}  // namespace zandrel
