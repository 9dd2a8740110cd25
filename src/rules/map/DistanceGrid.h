#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "rules/math/Vector2i.h"

namespace zandrel {

class SharedGameManager;

/// For each cell of the map the cost of the cheapest way to the nearest goal. Creatures walk downhill on it.
class DistanceGrid {
public:
    static constexpr int UNREACHABLE = 0x3FFFFFFF;
    static constexpr int DEFAULT_CELL_COST = 10;
    static constexpr int IMPASSABLE = -1;  // for `SetPositionCost`

    explicit DistanceGrid(SharedGameManager& shared) : sharedGameManager(shared) {}

    void Initialize(int newWidth, int newHeight);
    void ResetGrid();
    void ClearPathGrid();
    /// Both read as unreachable outside the map.
    int GetCostFrom(int x, int y) const;
    int GetCellCost(int x, int y) const;
    /// Call `RefreshGrid` after the last change.
    void SetPositionCost(int x, int y, int cost);
    /// Goals outside the map are left out.
    void SetGoalPositions(std::vector<Vector2i> positions);
    /// False when it gave up.
    bool RefreshGrid();
    std::string ToString() const;

private:
    bool Contains(Vector2i cell) const { return cell.x >= 0 && cell.x < width && cell.y >= 0 && cell.y < height; }
    std::size_t Place(Vector2i cell) const {
        return static_cast<std::size_t>(cell.y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(cell.x);
    }

    SharedGameManager& sharedGameManager;
    std::vector<int> costToGoal;
    std::vector<int> cellCost;
    int width = 0;
    int height = 0;
    std::vector<Vector2i> goalPositions;
};

}  // namespace zandrel
