/*
 * Keeps two grids of the same size, one with the server ID of whatever stands on a cell and one
 * with the terrain, along with the walls around the map and the spawn positions of each team.
 * Objects enter and leave the first grid by their footprint, so both calls need the same type and
 * position. Spawn checks combine the two grids, and the search for a free position leaves the test
 * to its caller.
 */
#include "rules/map/GridManager.h"

#include <algorithm>
#include <array>

#include "core/LoggerBase.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"

namespace zandrel {

GridManager::GridManager(SharedGameManager& shared, int width, int height)
    : currentGrid(shared), terrainGrid(shared), sharedGameManager(shared), unSyncedRNG(shared.NewSeedFromClock()) {
    InitializeGrids(width, height);
}

void GridManager::InitializeGrids(int width, int height) {
    gameGridWidth = width;
    gameGridHeight = height;
    currentGrid.InitializeWithSize(width, height, gridSizeInUnits);
    terrainGrid.InitializeWithSize(width, height, gridSizeInUnits);
    // The centre of the outermost cell, not its edge: 5 cells of size 1 give a boundary of 2.
    xBoundary = gridSizeInUnits * (static_cast<float>(width - 1) * 0.5F);
    yBoundary = gridSizeInUnits * (static_cast<float>(height - 1) * 0.5F);
}

// Walls and spawn positions stay as they are. Walls are placed by the grid size, so after a change
// of size they have to be created again.
void GridManager::ResetWorldStateWithSize(int width, int height) {
    isLoadingTemplate = false;
    ClearGridStructures();
    if (width != gameGridWidth || height != gameGridHeight) InitializeGrids(width, height);
}

void GridManager::ClearGridStructures() {
    currentGrid.Clear();
    terrainGrid.Clear();
}

// Four cells thick, with their inner faces half a cell beyond the outermost cells.
void GridManager::CreateBoundaryWalls() {
    // Lets the walls be created repeatedly without leaving the earlier bodies in the world.
    ClearBoundaryWalls();
    const float half = 2 * gridSizeInUnits;
    const float y = gridSizeInUnits * (static_cast<float>(gameGridHeight / 2) + 2.5F);
    // With 5 cells of size 1 this is 4.5. The wall reaches 2 to either side, from 2.5 to 6.5, and
    // so begins at the edge of the outermost cell, whose centre is at 2.
    const float x = gridSizeInUnits * (static_cast<float>(gameGridWidth / 2) + 2.5F);
    // Corners are relative to the position of the wall. Each wall is lengthened by its half
    // thickness at both ends, so that neighbouring walls overlap and leave no gap at the corners.
    const std::array<KessVec2, 4> upright{{{-half, half + y}, {half, half + y}, {half, -y - half}, {-half, -y - half}}};
    const std::array<KessVec2, 4> flat{{{-x - half, half}, {half + x, half}, {half + x, -half}, {-x - half, -half}}};
    const auto add = [this](const std::array<KessVec2, 4>& corners, KessVec2 position) {
        boundaryWallBodies.push_back(
            sharedGameManager.kessamarManager->AddStaticRectangleToWorld(corners, position, 0, nullptr));
    };
    add(upright, {-x, 0});
    add(upright, {x, 0});
    add(flat, {0, y});
    add(flat, {0, -y});
}

void GridManager::ClearBoundaryWalls() {
    for (const Ref<KessBody>& wall : boundaryWallBodies)
        sharedGameManager.kessamarManager->RemoveBody(wall.Get());
    boundaryWallBodies.clear();
}

void GridManager::CleanUp() {
    ClearBoundaryWalls();
    teamSpawnPositions.clear();
}

KessVec2 GridManager::ClampPointToBoundaries(KessVec2 point) const {
    return {std::min(std::max(point.x, -xBoundary), xBoundary), std::min(std::max(point.y, -yBoundary), yBoundary)};
}

KessVec2 GridManager::SnapPointToGrid(KessVec2 point) const {
    // Only NaN differs from itself. It would pass through the clamping unchanged and has no cell
    // to round to, whereas infinite values are simply clamped to the boundary.
    if (point.x != point.x || point.y != point.y) {
        sharedGameManager.Log().Error("GridManager exception in SnapPointToGrid");
        return {};
    }
    return Vector2i::ToKessVec2(Vector2i::Round(ClampPointToBoundaries(point)));
}

// Goes by the cell, not by the clamping limits: with 5 cells of size 1 an x of 2.4 is inside,
// though clamping would move it to 2.
bool GridManager::IsWithinBoundary(KessVec2 point) const {
    return currentGrid.IsWithinGrid(point);
}

// A point outside the map is first moved to its edge, so it reports what stands there.
int GridManager::GetServerIDAtSnappedPosition(KessVec2 point) const {
    return GetValueAtPosition(SnapPointToGrid(point));
}

// The cell of the position comes first, which removal relies on, and larger objects extend towards
// higher x and y. A 2x2 object at 3, 4 covers 3, 4 and 4, 4 and 3, 5 and 4, 5.
std::vector<Vector2i> GridManager::FootprintOf(ObjectType type, KessVec2 position) const {
    const Vector2i cell = currentGrid.GetXYCoordinateFromWorldPosition(position);
    std::vector<Vector2i> cells{cell};
    if (type == ObjectType::DECORATION_TILE_BLOCKER_2X1) {
        cells.push_back(cell + Vector2i{1, 0});
    } else if (sharedGameManager.gameData->Is2x2GridObjectType(type)) {
        cells.insert(cells.end(), {cell + Vector2i{1, 0}, cell + Vector2i{0, 1}, cell + Vector2i{1, 1}});
    }
    return cells;
}

// Overwrites whatever the cells held before; cells outside the grid are skipped.
void GridManager::AddObjectPositionToGrid(std::uint16_t serverID, ObjectType type, KessVec2 position) {
    for (const Vector2i cell : FootprintOf(type, position))
        currentGrid.SetValueUsingXYCoordinate(cell, serverID);
}

// Cells that another object has since taken over keep their new ID. The result speaks only for the
// first cell, even when others were cleared.
bool GridManager::RemoveObjectPositionFromGrid(std::uint16_t serverID, ObjectType type, KessVec2 position) {
    const std::vector<Vector2i> cells = FootprintOf(type, position);
    const bool removed = currentGrid.Remove(cells.front(), serverID);
    for (std::size_t i = 1; i < cells.size(); ++i)
        currentGrid.Remove(cells[i], serverID);
    return removed;
}

void GridManager::AddTeamSpawnPosition(std::uint16_t teamID, KessVec2 position) {
    teamSpawnPositions[teamID].push_back(position);
}

std::optional<KessVec2> GridManager::GetSpawnPositionForTeamID(std::uint16_t teamID) {
    // Looked up with find, because indexing would add an empty entry for an unknown team.
    const auto positions = teamSpawnPositions.find(teamID);
    if (positions == teamSpawnPositions.end() || positions->second.empty()) return std::nullopt;
    return unSyncedRNG.Pick(positions->second);
}

bool GridManager::CanPlayerSpawnAt(KessVec2 position) const {
    // The boundary has to be checked first: terrain outside the grid reads as 0, which is
    // UNINITIALIZED and would be allowed below.
    if (!IsWithinBoundary(position) || GetServerIDAtSnappedPosition(position) >= 1) return false;
    // Only the low byte is the terrain type, so a value of 0x0307 counts as TALL_GRASS.
    switch (static_cast<TerrainType>(terrainGrid.Get(position) & 0xFFU)) {
        case TerrainType::UNINITIALIZED:
        case TerrainType::CASTLE_FLOOR:
        case TerrainType::TALL_GRASS:
        case TerrainType::REGULAR_GRASS:
        case TerrainType::ROAD:
            return true;
        default:
            return false;
    }
}

// Ring after ring of points at the same number of steps from the centre.
bool GridManager::FindAvailablePositionNear(KessVec2& center, int maxDistance,
                                            const std::function<bool(KessVec2)>& accepts) const {
    // On success `center` becomes the accepted point, and on failure it keeps its value.
    if (accepts(center)) return true;
    const KessVec2 from = center;
    const auto isFoundAt = [&](int x, int y) {
        const KessVec2 point = from + KessVec2{static_cast<float>(x), static_cast<float>(y)};
        if (!accepts(point)) return false;
        center = point;
        return true;
    };
    // The limit itself is not searched: a maxDistance of 3 tries rings 1 and 2, and 1 tries the
    // centre alone.
    for (int distance = 1; distance < maxDistance; ++distance) {
        // Two opposite sides of the diamond, corners included. For distance 2 these are -2, 0 and
        // 2, 0, then -1, -1 and 1, 1, then 0, -2 and 0, 2.
        for (int k = 0; k <= distance; ++k) {
            if (isFoundAt(k - distance, -k) || isFoundAt(distance - k, k)) return true;
        }
        // The other two sides without their corners, which have been tried already. For distance 2
        // that leaves -1, 1 and 1, -1.
        for (int i = 1; i < distance; ++i) {
            if (isFoundAt(-i, distance - i) || isFoundAt(i, i - distance)) return true;
        }
    }
    return false;
}

}  // namespace zandrel
