/*
 * Searches the current map for rooms of castle floor and returns those that have a strong wall and
 * no ordinary one. The survey walks the terrain row by row and floods outwards from each floor
 * cell not yet seen; the shared set of seen cells keeps two rooms from claiming the same one. A
 * finished room is then tested against the objects on and around it. In defense mode the answer is
 * empty.
 */
#include "client/arena/Building.h"

#include <algorithm>
#include <set>

#include "client/app/GameManager.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

class Surveyor {
public:
    explicit Surveyor(const GameManager& hub) : gameManager(hub), grids(*hub.sharedGameManager->gridManager) {}

    std::vector<Building> Survey() {
        std::vector<Building> found;
        const GameGrid& terrain = grids.terrainGrid;
        for (int y = 0; y < terrain.Height(); ++y) {
            for (int x = 0; x < terrain.Width(); ++x) {
                const Vector2i cell = terrain.GetXYCoordinateFromArrayPosition({x, y});
                if (!IsFloor(cell) || seen.contains({cell.x, cell.y})) continue;
                Building building = FollowFloor(cell);
                if (IsWalledIn(building)) found.push_back(std::move(building));
            }
        }
        return found;
    }

private:
    bool IsFloor(Vector2i cell) const {
        const auto type = static_cast<TerrainType>(grids.terrainGrid.GetValueUsingXYCoordinate(cell) & 0xFFU);
        // Only the low byte is the type: 0x0103 & 0xFF is 3, whatever the bits above hold.
        return type == TerrainType::CASTLE_FLOOR;
    }
    ObjectType ThingAt(Vector2i cell) const {
        const std::uint16_t id = grids.currentGrid.GetValueUsingXYCoordinate(cell);
        // Id 0 is an empty cell; an id without a known type also ends as UNINITIALIZED.
        const ObjectType* type = id == 0 ? nullptr : gameManager.allGameObjectTypes.Find(id);
        return type ? *type : ObjectType::UNINITIALIZED;
    }

    /// From one cell to all that lie side by side with it.
    Building FollowFloor(Vector2i start) {
        Building building;
        seen.insert({start.x, start.y});
        building.cells.push_back(start);
        // The list is its own queue and grows while it is walked, so it is indexed and the cell
        // copied: push_back may move the elements.
        for (std::size_t next = 0; next < building.cells.size(); ++next) {
            const Vector2i cell = building.cells[next];
            const ObjectType thing = ThingAt(cell);
            // Walls and doors stand on floor too. The flood runs on through them, so they stay in
            // the cells but not in the floor.
            if (thing != ObjectType::STRONG_WALL && thing != ObjectType::DOOR_BLOCKER) building.floor.push_back(cell);
            for (const Vector2i beside : {Vector2i{cell.x + 1, cell.y}, Vector2i{cell.x - 1, cell.y},
                                          Vector2i{cell.x, cell.y + 1}, Vector2i{cell.x, cell.y - 1}}) {
                if (IsFloor(beside) && seen.insert({beside.x, beside.y}).second) building.cells.push_back(beside);
            }
        }
        return building;
    }

    bool IsWalledIn(const Building& building) const {
        bool hasStrongWall = false;
        // Looks at the diagonal neighbours too, so a wall touching only by a corner counts. One
        // ordinary wall settles it at once.
        for (const Vector2i cell : building.cells) {
            for (int x = cell.x - 1; x <= cell.x + 1; ++x) {
                for (int y = cell.y - 1; y <= cell.y + 1; ++y) {
                    const ObjectType thing = ThingAt({x, y});
                    if (thing == ObjectType::WALL) return false;
                    hasStrongWall |= thing == ObjectType::STRONG_WALL;
                }
            }
        }
        return hasStrongWall;
    }

    const GameManager& gameManager;
    const GridManager& grids;
    std::set<std::pair<int, int>> seen;
};

}  // namespace

Rectangle Building::Bounds() const {
    // Needs at least one cell; FollowFloor puts its start in first.
    Rectangle bounds = Rectangle::Around({static_cast<float>(cells[0].x), static_cast<float>(cells[0].y)}, {1, 1});
    for (const Vector2i cell : cells) {
        bounds = bounds.Union(Rectangle::Around({static_cast<float>(cell.x), static_cast<float>(cell.y)}, {1, 1}));
    }
    return bounds;
}

std::vector<Building> FindBuildings(const GameManager& hub) {
    if (hub.sharedGameManager->IsDefenseMode()) return {};  // all shall see what comes
    return Surveyor(hub).Survey();
}

}  // namespace zandrel
