#pragma once

#include <functional>
#include <vector>

#include "rules/math/Vector2i.h"
#include "schema/Types.h"

namespace zandrel {

class GameGrid;

/// A house of the map: floor that hangs together, with the strong walls and doors around it. All are cells relative to
/// the middle of the map.
struct BuildingGroup {
    std::vector<Vector2i> floorPositions;
    std::vector<Vector2i> objectPositions;
};

/// Which kind of object stands in a cell, UNINITIALIZED for none.
using ObjectAtCell = std::function<ObjectType(Vector2i)>;

/// Floor beside a wall that can be torn down is no house, nor is floor without any wall.
std::vector<BuildingGroup> GenerateBuildingGroups(const GameGrid& terrain, const ObjectAtCell& objectAt);

}  // namespace zandrel
