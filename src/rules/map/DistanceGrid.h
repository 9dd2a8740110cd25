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
    /// Reached cells that cost the same to enter, the nearest to a goal first.
    struct Front {
        int cellCost = 0;
        std::vector<std::size_t> cells;
        std::size_t next = 0;
    };

    bool Contains(Vector2i cell) const { return cell.x >= 0 && cell.x < width && cell.y >= 0 && cell.y < height; }
    /// Impassable cells surround the map, so that each of its cells has four neighbours.
    std::size_t RowLength() const { return static_cast<std::size_t>(width) + 2; }
    std::size_t Place(Vector2i cell) const {
        return static_cast<std::size_t>(cell.y + 1) * RowLength() + static_cast<std::size_t>(cell.x + 1);
    }
    Front& FrontOf(int cost);
    Front* FindNearestFront();
    void ReachNeighbours(std::size_t place);

    SharedGameManager& sharedGameManager;
    std::vector<int> costToGoal;
    std::vector<int> cellCost;
    int width = 0;
    int height = 0;
    std::vector<Vector2i> goalPositions;
    std::vector<Front> fronts;  // kept from refresh to refresh for their memory
};

}  // namespace zandrel
