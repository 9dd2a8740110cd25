/*
 * Gathers a map's open floor into houses and hands walls and doors to a house beside them. A first
 * pass floods the floor, giving each region a number that is both its index in the list of groups
 * and its mark in the grid. Only when all floor is numbered can the second pass look around each
 * wall or door for a group to join. Groups without a strong wall, with a weak one or without floor
 * are dropped at the end.
 */
#include "client/arena/BuildingGroup.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <utility>

#include "rules/configuration/TerrainType.h"
#include "rules/map/GameGrid.h"

namespace zandrel {

namespace {

bool IsWall(ObjectType type) {
    return type == ObjectType::WALL || type == ObjectType::STRONG_WALL;
}

/// Finds all houses of one map.
class Surveyor {
public:
    Surveyor(const GameGrid& terrainGrid, const ObjectAtCell& objects)
        : terrain(terrainGrid),
          objectAt(objects),
          groupOfCell(static_cast<std::size_t>(terrain.Width()) * static_cast<std::size_t>(terrain.Height()), NONE) {}

    std::vector<BuildingGroup> Survey() {
        ForEachCell([this](Vector2i cell) {
            if (IsOpenFloor(cell)) Explore(cell);
        });
        ForEachCell([this](Vector2i cell) { AddWallOrDoor(cell, objectAt(cell)); });
        // Erasing shifts the groups, so the numbers in the grid no longer fit them. Nothing may
        // look them up after this.
        std::erase_if(groups, [](const Group& group) {
            return !group.hasStrongWall || group.hasWeakWall || group.house.floorPositions.empty();
        });
        std::vector<BuildingGroup> houses;
        for (Group& group : groups)
            houses.push_back(std::move(group.house));
        return houses;
    }

private:
    struct Group {
        BuildingGroup house;
        bool hasStrongWall = false;
        bool hasWeakWall = false;
    };
    static constexpr int NONE = -1;

    template <class Visit>
    void ForEachCell(Visit visit) const {
        for (int y = 0; y < terrain.Height(); ++y) {
            for (int x = 0; x < terrain.Width(); ++x)
                visit(terrain.GetXYCoordinateFromArrayPosition({x, y}));
        }
    }

    int& GroupOf(Vector2i cell) {
        const Vector2i place = terrain.GetArrayPositionFromXYCoordinate(cell);
        // Row by row: in a grid 10 wide, place (3, 2) is entry 23. The cell must lie within the
        // grid.
        return groupOfCell[static_cast<std::size_t>(place.y) * static_cast<std::size_t>(terrain.Width()) +
                           static_cast<std::size_t>(place.x)];
    }

    // Walls stand on floor as well, and would join what they part.
    bool IsOpenFloor(Vector2i cell) const {
        const auto type = static_cast<TerrainType>(terrain.GetValueUsingXYCoordinate(cell) & 0xFFU);
        const bool isFloor = type == TerrainType::CASTLE_FLOOR || type == TerrainType::NO_BUILD_BLUE ||
                             type == TerrainType::NO_BUILD_RED;
        return isFloor && !IsWall(objectAt(cell));
    }

    void Explore(Vector2i start) {
        constexpr std::array<Vector2i, 4> WAYS{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
        if (GroupOf(start) != NONE) return;
        const int number = static_cast<int>(groups.size());
        // This reference holds only as long as no group is added, which the loop below does not
        // do.
        std::vector<Vector2i>& floor = groups.emplace_back().house.floorPositions;
        GroupOf(start) = number;
        floor.push_back(start);
        for (std::size_t next = 0; next < floor.size(); ++next) {
            for (const Vector2i way : WAYS) {
                const Vector2i cell{floor[next].x + way.x, floor[next].y + way.y};
                // The bounds come first, as the other two tests look the cell up.
                if (!terrain.IsWithinGrid(cell) || !IsOpenFloor(cell) || GroupOf(cell) != NONE) continue;
                GroupOf(cell) = number;
                floor.push_back(cell);
            }
        }
    }

    void AddWallOrDoor(Vector2i cell, ObjectType type) {
        if (!IsWall(type) && type != ObjectType::DOOR_BLOCKER) return;
        const int number = FirstGroupAround(cell);
        if (number == NONE) return;
        Group& group = groups[static_cast<std::size_t>(number)];
        group.hasStrongWall |= type == ObjectType::STRONG_WALL;
        group.hasWeakWall |= type == ObjectType::WALL;
        // The flood took doors for floor, so a door's cell moves from one list to the other. For
        // walls there is nothing to erase.
        std::erase(group.house.floorPositions, cell);
        group.house.objectPositions.push_back(cell);
    }

    /// What is no house any more takes no further walls.
    int FirstGroupAround(Vector2i cell) {
        int first = NONE;
        for (int y = cell.y - 1; y <= cell.y + 1; ++y) {
            for (int x = cell.x - 1; x <= cell.x + 1; ++x) {
                const int number = terrain.IsWithinGrid(Vector2i{x, y}) ? GroupOf({x, y}) : NONE;
                // The lowest number wins: between groups 2 and 5 the wall goes to 2, or to 5 once
                // 2 has a weak wall.
                if (number == NONE || groups[static_cast<std::size_t>(number)].hasWeakWall) continue;
                if (first == NONE || number < first) first = number;
            }
        }
        return first;
    }

    const GameGrid& terrain;
    const ObjectAtCell& objectAt;
    // Indices into groups, or NONE. Sized from terrain, which must therefore be declared above it.
    std::vector<int> groupOfCell;
    std::vector<Group> groups;
};

}  // namespace

std::vector<BuildingGroup> GenerateBuildingGroups(const GameGrid& terrain, const ObjectAtCell& objectAt) {
    return Surveyor(terrain, objectAt).Survey();
}

}  // namespace zandrel
