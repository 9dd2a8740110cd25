/*
 * Spreads travel costs outwards from the goals over a grid with a one-cell impassable border. Cell
 * costs and goals are set first, then RefreshGrid computes the cost of every cell it can reach.
 * Instead of a heap it keeps one queue for each entry cost, and each queue is sorted by the way it
 * is filled. Changing a cell cost leaves the computed costs stale until the next refresh.
 */
#include "rules/map/DistanceGrid.h"

#include <algorithm>
#include <utility>

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void DistanceGrid::Initialize(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    ResetGrid();
}

// Goals survive a reset, but their zero costs are wiped until the next refresh.
void DistanceGrid::ResetGrid() {
    cellCost.assign(RowLength() * (static_cast<std::size_t>(height) + 2), UNREACHABLE);
    for (int y = 0; y < height; ++y)
        std::fill_n(cellCost.begin() + static_cast<std::ptrdiff_t>(Place({0, y})), width, DEFAULT_CELL_COST);
    fronts.clear();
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

// An impassable cell is stored as UNREACHABLE, so GetCellCost returns that and not -1.
void DistanceGrid::SetPositionCost(int x, int y, int cost) {
    if (Contains({x, y})) cellCost[Place({x, y})] = cost == IMPASSABLE ? UNREACHABLE : cost;
}

void DistanceGrid::SetGoalPositions(std::vector<Vector2i> positions) {
    goalPositions = std::move(positions);
    std::erase_if(goalPositions, [this](Vector2i goal) { return !Contains(goal); });
    for (const Vector2i goal : goalPositions)
        costToGoal[Place(goal)] = 0;
}

// Goes on from the cell nearest to a goal each time: what it reaches has its final cost, and no cell is visited twice.
bool DistanceGrid::RefreshGrid() {
    constexpr int MOST_CELLS_PROCESSED = 3'000'000;
    ClearPathGrid();
    // Clearing wiped the zeros of the goals, so they are set again, and goals that a smaller map
    // no longer contains drop out.
    SetGoalPositions(std::exchange(goalPositions, {}));
    for (Front& front : fronts) {
        front.cells.clear();
        front.next = 0;
    }
    for (const Vector2i goal : goalPositions)
        FrontOf(0).cells.push_back(Place(goal));
    int processed = 0;
    while (Front* nearest = FindNearestFront()) {
        // The place is passed by value because FrontOf may add a front and move them all, which
        // leaves `nearest` dangling. It is looked up anew for the next cell.
        ReachNeighbours(nearest->cells[nearest->next++]);
        if (++processed == MOST_CELLS_PROCESSED) {
            sharedGameManager.Log().Warn("DistanceGrid RefreshGrid() Too many iterations!");
            return false;
        }
    }
    return true;
}

// A map knows only a handful of costs.
DistanceGrid::Front& DistanceGrid::FrontOf(int cost) {
    const auto known =
        std::find_if(fronts.begin(), fronts.end(), [&](const Front& front) { return front.cellCost == cost; });
    return known != fronts.end() ? *known : fronts.emplace_back(Front{.cellCost = cost});
}

// Only the heads need comparing, since each front is in ascending order. With heads at 30 in the
// front of cost 10 and at 25 in the front of cost 25, the second is taken. Null means that all
// fronts are used up.
DistanceGrid::Front* DistanceGrid::FindNearestFront() {
    Front* nearest = nullptr;
    int lowestCost = UNREACHABLE;
    for (Front& front : fronts) {
        if (front.next == front.cells.size()) continue;
        const int cost = costToGoal[front.cells[front.next]];
        if (cost >= lowestCost) continue;
        lowestCost = cost;
        nearest = &front;
    }
    return nearest;
}

void DistanceGrid::ReachNeighbours(std::size_t place) {
    for (const std::size_t neighbour : {place - RowLength(), place - 1, place + 1, place + RowLength()}) {
        // Twice UNREACHABLE still fits an int. A wall or border cell comes out at UNREACHABLE or
        // more, so the next line skips it and the search never leaves the map.
        const int cost = costToGoal[place] + cellCost[neighbour];
        if (cost >= costToGoal[neighbour]) continue;
        costToGoal[neighbour] = cost;
        FrontOf(cellCost[neighbour]).cells.push_back(neighbour);
    }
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
