#pragma once

#include <vector>

#include "engine/scene/Rectangle.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

class GameManager;

/// Rooms within strong walls that hang together. Cells are those of the arena, whose middle is (0, 0).
struct Building {
    std::vector<Vector2i> floor;
    /// With its walls and doors.
    std::vector<Vector2i> cells;

    Rectangle Bounds() const;
};

/// Of the map that lies now. A place that ordinary walls stand on or beside has been built by players, or is a ruin.
std::vector<Building> FindBuildings(const GameManager& hub);

}  // namespace zandrel
