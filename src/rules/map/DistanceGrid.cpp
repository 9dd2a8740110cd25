#include "rules/map/DistanceGrid.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void DistanceGrid::Initialize(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    ResetGrid();
}

void DistanceGrid::ResetGrid() {
    cellCost.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), DEFAULT_CELL_COST);
    ClearPathGrid();
}

void DistanceGrid::ClearPathGrid() {
    costToGoal.assign(cellCost.size(), UNREACHABLE);
}

int DistanceGrid::GetCostFrom(int x, int y) const {
    return Contains({x, y}) ? costToGoal[Place({x, y})] : UNREACHABLE;
}
int DistanceGrid::GetCellCost(int x, int y) const {
    return Contains({x, y}) ? cellCost[Place({x, y})] : UNREACHABLE;
}

void DistanceGrid::SetPositionCost(int x, int y, int cost) {
    if (Contains({x, y})) cellCost[Place({x, y})] = cost == IMPASSABLE ? UNREACHABLE : cost;
}

void DistanceGrid::SetGoalPositions(std::vector<Vector2i> positions) {
    goalPositions = std::move(positions);
    std::erase_if(goalPositions, [this](Vector2i goal) { return !Contains(goal); });
    for (const Vector2i goal : goalPositions)
        costToGoal[Place(goal)] = 0;
}

// Cells wait in a queue until their neighbours have heard of their last change; none waits twice.
bool DistanceGrid::RefreshGrid() {
    constexpr int MOST_CELLS_PROCESSED = 3'000'000;
    ClearPathGrid();
    SetGoalPositions(std::exchange(goalPositions, {}));
    std::deque<Vector2i> waiting(goalPositions.begin(), goalPositions.end());
    std::vector<bool> isWaiting(cellCost.size(), false);
    for (int processed = 1; !waiting.empty(); ++processed) {
        const Vector2i cell = waiting.front();
        waiting.pop_front();
        isWaiting[Place(cell)] = false;
        const int cost = costToGoal[Place(cell)];
        for (const Vector2i step : {Vector2i::DOWN, Vector2i::LEFT, Vector2i::RIGHT, Vector2i::UP}) {
            const Vector2i neighbour = cell + step;
            if (!Contains(neighbour)) continue;
            const std::size_t place = Place(neighbour);
            if (cost + cellCost[place] >= costToGoal[place]) continue;
            costToGoal[place] = cost + cellCost[place];
            if (isWaiting[place]) continue;
            isWaiting[place] = true;
            waiting.push_back(neighbour);
        }
        if (processed == MOST_CELLS_PROCESSED) {
            sharedGameManager.Log().Warn("DistanceGrid RefreshGrid() Too many iterations!");
            return false;
        }
    }
    return true;
}

std::string DistanceGrid::ToString() const {
    std::string text = "size: " + std::to_string(width) + "x" + std::to_string(height) + "\n";
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            text += std::to_string(GetCostFrom(x, y)) + ",";
        text += "\n";
    }
    return text;
}

}  // namespace zandrel
