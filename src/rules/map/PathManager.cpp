/*
 * Finds ways over the cells of the map and answers whether one cell sees another. The search is an
 * A* in the manner of Lazy Theta*: a node may have a distant parent that it is assumed to see, and
 * the assumption is checked when the node leaves the heap. Paths therefore consist of turning
 * points rather than of every cell. The nodes live as long as the map and hold both its blocked
 * marks and the values of the running search, and the heap borrows one shared buffer, so two
 * searches must not overlap.
 */
#include "rules/map/PathManager.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/SharedMathExtensions.h"

namespace zandrel {

namespace {

// Whole numbers in place of 1 and the square root of 2, so costs add up without rounding and
// compare exactly.
constexpr int STRAIGHT_COST = 10;
constexpr int DIAGONAL_COST = 14;
constexpr int UNKNOWN_COST = std::numeric_limits<int>::max();

int ManhattanDistance(const Node& a, const Node& b) {
    return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}

/// The later one when two are equally near.
template <class Nodes>
Node* NearestTo(const Node& from, const Nodes& nodes) {
    // Stays null for an empty list, which FindUnblockedNeighbor passes on to its caller.
    Node* nearest = nullptr;
    for (Node* node : nodes) {
        if (!nearest || ManhattanDistance(*node, from) <= ManhattanDistance(*nearest, from)) nearest = node;
    }
    return nearest;
}

}  // namespace

// Positive when this node is the better one: a cost of 40 against 50 gives 10. At equal cost the
// node with the smaller estimate to the goal wins.
int Node::CompareTo(const Node& other) const {
    return Cost() != other.Cost() ? other.Cost() - Cost() : other.h - h;
}

std::string Node::PrintNode() const {
    const std::string from = parent ? Format(" parent x: {0} parent.y: {1}", parent->x, parent->y) : " parent null";
    return Format("Node PrintNode x: {0} y: {1} g: {2} h: {3}lastHeapIndex: {4}{5} isBlocked: {6}", x, y, g, h,
                  heapIndex, from, isBlocked ? "True" : "False");
}

/// A binary heap with the best node at its root. Each node knows its place.
class PathManager::NodeHeap {
public:
    // The vector belongs to the manager. Clearing it keeps its capacity, so later searches rarely
    // need to allocate.
    explicit NodeHeap(std::vector<Node*>& memory) : items(memory) { items.clear(); }

    bool IsEmpty() const { return items.empty(); }

    void Add(Node& node) {
        items.push_back(&node);
        // SortUp starts from the stored index, so it must be set first.
        node.heapIndex = items.size() - 1;
        SortUp(node);
    }

    // The heap must not be empty. The last node takes the root's slot and sinks from there. The
    // returned reference is to the node and not to the slot, so it stays valid.
    Node& Pop() {
        Node& root = *items.front();
        Put(*items.back(), 0);
        items.pop_back();
        if (!items.empty()) SortDown(*items.front());
        return root;
    }

    // Also called from outside after an open node has become cheaper. The parent of slot 4 is slot
    // 1, and the node climbs only while it is strictly better.
    void SortUp(Node& node) {
        while (node.heapIndex > 0) {
            const std::size_t parent = (node.heapIndex - 1) / 2;
            if (node.CompareTo(*items[parent]) <= 0) return;
            Swap(node.heapIndex, parent);
        }
    }

private:
    void SortDown(Node& node) {
        for (;;) {
            std::size_t child = 2 * node.heapIndex + 1;
            if (child >= items.size()) return;
            // Takes the better of the two children, which for slot 1 are the slots 3 and 4. Moving
            // up the worse one would place it above its better sibling.
            if (child + 1 < items.size() && items[child]->CompareTo(*items[child + 1]) < 0) ++child;
            if (items[child]->CompareTo(node) <= 0) return;
            Swap(node.heapIndex, child);
        }
    }

    void Swap(std::size_t a, std::size_t b) {
        // Keeps hold of the node in the first slot before that slot is overwritten.
        Node& first = *items[a];
        Put(*items[b], a);
        Put(first, b);
    }

    // Slot and index change together. Writing to a slot elsewhere without the index would make
    // SortUp start from the wrong place.
    void Put(Node& node, std::size_t place) {
        items[place] = &node;
        node.heapIndex = place;
    }

    std::vector<Node*>& items;
};

// Rebuilds the nodes row by row, in the order that GetNode relies on. Pointers to earlier nodes
// become invalid, and blocked and road marks have to be set again.
void PathManager::InitializeNodeArray2D(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    nodes.clear();
    nodes.reserve(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            nodes.emplace_back(x, y);
    }
    currentSearch = 0;
}

Node* PathManager::GetNode(int x, int y) {
    // Both axes are tested, because an x beyond the width would otherwise land in the next row. In
    // a map 20 wide the cell (3, 2) has index 43.
    if (x < 0 || x >= width || y < 0 || y >= height) return nullptr;
    return &nodes[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
}

Node* PathManager::TryGetNode(KessVec2 position) {
    const Vector2i cell = sharedGameManager.gridManager->currentGrid.GetArrayPositionFromWorldPosition(position);
    return GetNode(cell.x, cell.y);
}

// One routine for both marks; the member pointer selects which one is set. A position outside the
// map is logged and changes nothing.
void PathManager::Mark(KessVec2 position, bool Node::*mark, bool value, const char* name) {
    if (Node* node = TryGetNode(position)) {
        node->*mark = value;
    } else {
        sharedGameManager.Log().Warn("PathManager trying to set {0} an invalid world position: {1}", name,
                                     position.ToString());
    }
}

void PathManager::SetIsBlockedWorldPosition(KessVec2 position, bool blocked) {
    Mark(position, &Node::isBlocked, blocked, "blocked");
}

void PathManager::SetIsRoadWorldPosition(KessVec2 position, bool isRoad) {
    Mark(position, &Node::isRoad, isRoad, "road");
}

bool PathManager::IsBlocked(int x, int y) const {
    const Node* node = const_cast<PathManager*>(this)->GetNode(x, y);
    // Cells outside the map count as not blocked. The cast above is only needed to reach GetNode,
    // and nothing is modified through it.
    return node && node->isBlocked;
}

PathManager::Neighbours PathManager::GetAdjacentsIncludingBlocked(const Node& node) {
    Neighbours found;
    // The order of this walk is part of the result: NearestTo takes the later of two equally near
    // nodes, so another order could choose another cell.
    for (int i = -1; i <= 1; ++i) {
        for (int j = -1; j <= 1; ++j) {
            if (i == 0 && j == 0) continue;
            if (Node* neighbour = GetNode(node.x + i, node.y + j)) found.nodes[found.count++] = neighbour;
        }
    }
    return found;
}

// A diagonal step must not cut a blocked corner.
PathManager::Neighbours PathManager::GetAdjacents(const Node& node, bool alwaysIncludeDiagonal) {
    Neighbours found;
    for (Node* neighbour : GetAdjacentsIncludingBlocked(node)) {
        if (neighbour->isBlocked) continue;
        // Going from (2, 2) to (3, 3) requires both (2, 3) and (3, 2) to be free, unless the
        // caller accepts diagonals in any case.
        if (!alwaysIncludeDiagonal && neighbour->x != node.x && neighbour->y != node.y &&
            (IsBlocked(node.x, neighbour->y) || IsBlocked(neighbour->x, node.y))) {
            continue;
        }
        found.nodes[found.count++] = neighbour;
    }
    return found;
}

std::vector<KessVec2> PathManager::GetOpenAdjacentCells(KessVec2 position) {
    const GameGrid& grid = sharedGameManager.gridManager->currentGrid;
    const KessVec2 center = sharedGameManager.gridManager->SnapPointToGrid(position);
    std::vector<KessVec2> cells;
    const Node* node = TryGetNode(center);
    if (!node) {
        sharedGameManager.Log().Error(
            "PathManager GetOpenAdjacentCells bad LOS check. startWorldPosition: {0} startArrayPosition: {1}",
            center.ToString(), grid.GetArrayPositionFromWorldPosition(center).ToString());
        return cells;
    }
    // Diagonal cells are listed here even past a blocked corner, unlike in the search.
    for (const Node* neighbour : GetAdjacents(*node, true)) {
        cells.push_back(grid.GetWorldPositionFromArrayPosition({neighbour->x, neighbour->y}));
    }
    return cells;
}

int PathManager::PredictDistanceCost(const Node& a, const Node& b) {
    const int dx = std::abs(a.x - b.x);
    const int dy = std::abs(a.y - b.y);
    // As many diagonal steps as the shorter distance allows, and straight ones for the rest.
    // Distances of 5 and 2 cost 2 * 14 + 3 * 10 = 58.
    return DIAGONAL_COST * std::min(dx, dy) + STRAIGHT_COST * std::abs(dx - dy);
}

// --- Line of sight -------------------------------------------------------------------------------------------------

bool PathManager::IsLineOfSight(const Node& a, const Node& b) const {
    if (a.x == b.x) {
        const int step = b.y > a.y ? 1 : -1;
        // Tests the first cell but not the last, so a blocked start hides everything else in its
        // row or column while a blocked end does not. A cell sees itself, as the loop then does
        // not run.
        for (int y = a.y; y != b.y; y += step) {
            if (IsBlocked(a.x, y)) return false;
        }
        return true;
    }
    if (a.y == b.y) {
        const int step = b.x > a.x ? 1 : -1;
        for (int x = a.x; x != b.x; x += step) {
            if (IsBlocked(x, a.y)) return false;
        }
        return true;
    }
    // The four lines between the corners cover what a whole cell sweeps over.
    const Point4 from = a.GetContainingPoints();
    const Point4 to = b.GetContainingPoints();
    for (std::size_t corner = 0; corner < 4; ++corner) {
        if (!IsCornerLineOfSight(from[corner], to[corner])) return false;
    }
    return true;
}

// Walks along the longer axis, cell by cell, and looks at the one or two cells that the line crosses on the other.
bool PathManager::IsCornerLineOfSight(Point start, Point end) const {
    // For steep lines x and y trade places, so the walk below can treat x as the longer axis.
    // isBlockedAt trades them back before it asks for a cell.
    const bool isFlat = std::abs(end.y - start.y) < std::abs(end.x - start.x);
    if (!isFlat) {
        std::swap(start.x, start.y);
        std::swap(end.x, end.y);
    }
    const int dx = end.x - start.x;
    const int dy = end.y - start.y;
    const int step = dx > 0 ? 1 : -1;
    // Computes each height from the start instead of adding up a slope, so rounding errors do not
    // grow along the line. From (0, 0) to (4, 2) the first edge lies at 0.5.
    const auto heightAt = [&](int edge) {
        return static_cast<float>(start.y) + static_cast<float>(edge * dy * step) / static_cast<float>(dx);
    };
    const auto isBlockedAt = [&](int along, int across) {
        return isFlat ? IsBlocked(along, across) : IsBlocked(across, along);
    };

    float previous = static_cast<float>(start.y);
    int edge = 1;
    for (int x = start.x; x != end.x - step; x += step, ++edge) {
        const float next = heightAt(edge);
        // The points are corners, so x is an edge between cells. Going right from edge 5 crosses
        // cell 5, going left from it crosses cell 4.
        const int along = step > 0 ? x : x - 1;
        const int from = static_cast<int>(previous);
        const int to = static_cast<int>(next);
        if (isBlockedAt(along, std::min(from, to))) return false;
        // The line rises by at most one cell per column, so it meets two cells at most. From 0.75
        // to 1.25 it passes through cells 0 and 1; from 0.5 to 1.0 it merely touches the edge, and
        // cell 0 alone is tested.
        const bool crossesEdge =
            from != to && !SharedMathExtensions::IsInt(previous) && !SharedMathExtensions::IsInt(next);
        if (crossesEdge && isBlockedAt(along, std::max(from, to))) return false;
        previous = next;
    }
    return true;
}

// Drops a point when its two neighbours see each other. After a removal the index stays, because
// the next point has moved into the place and must be tested against the same predecessor. The
// first and last points remain.
void PathManager::SmoothingPath(std::vector<const Node*>& path) const {
    for (std::size_t i = 1; i + 1 < path.size();) {
        if (IsLineOfSight(*path[i - 1], *path[i + 1])) {
            path.erase(path.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            ++i;
        }
    }
}

bool PathManager::CheckWorldLineOfSight(KessVec2 start, KessVec2 end) {
    constexpr float FARTHEST = 2e9F;
    for (const float coordinate : {start.x, start.y, end.x, end.y}) {
        // Written as a negation so that NaN is rejected as well, since any comparison with it is
        // false. The limit lies just below the largest int, which array positions have to fit
        // into.
        if (!(std::abs(coordinate) <= FARTHEST)) return false;
    }
    const GridManager& grids = *sharedGameManager.gridManager;
    const KessVec2 from = grids.SnapPointToGrid(start);
    const KessVec2 to = grids.SnapPointToGrid(end);
    const Node* a = TryGetNode(from);
    const Node* b = TryGetNode(to);
    if (a && b) return IsLineOfSight(*a, *b);
    sharedGameManager.Log().Error(
        "PathManager CheckWorldLineOfSight bad LOS check. startWorldPosition: {0} endWorldPosition: {1} "
        "startArrayPosition: {2} endArrayPosition: {3}",
        from.ToString(), to.ToString(), grids.currentGrid.GetArrayPositionFromWorldPosition(from).ToString(),
        grids.currentGrid.GetArrayPositionFromWorldPosition(to).ToString());
    // If either end has no node, the error is logged and the line counts as free.
    return true;
}

// --- The search ----------------------------------------------------------------------------------------------------

Node* PathManager::FindUnblockedNeighbor(const Node& from, Node& blocked) {
    constexpr int ROUNDS = 2;
    if (&from == &blocked) return nullptr;
    Node* center = &blocked;
    Neighbours free;
    for (int round = 0; round < ROUNDS && center; ++round) {
        free = GetAdjacents(*center);
        if (free.count > 0) break;
        center = NearestTo(from, GetAdjacentsIncludingBlocked(*center));
    }
    return NearestTo(from, free);
}

// A node was reached on the assumption that its parent sees it. Where that is wrong, the way leads over a neighbour.
void PathManager::ChooseVisibleParent(Node& node) {
    if (!node.parent || IsLineOfSight(*node.parent, node)) return;
    // A placeholder that any real cost undercuts. The node that opened this one was closed before
    // and is a free neighbour, so at least one candidate replaces it.
    node.g = UNKNOWN_COST;
    for (Node* neighbour : GetAdjacents(node)) {
        // Only closed neighbours have a checked parent and a cost that no longer changes.
        if (ProgressOf(*neighbour) != Node::Progress::CLOSED) continue;
        const int cost = neighbour->g + PredictDistanceCost(node, *neighbour);
        if (cost >= node.g) continue;
        node.parent = neighbour;
        node.g = cost;
    }
}

void PathManager::Expand(Node& node, const Node& goal, NodeHeap& open) {
    // Neighbours are attached to the parent of this node rather than to the node itself, which is
    // what lets a path cut across cells. The start has no parent and stands in for its own.
    // Whether the parent really sees the neighbour is left to ChooseVisibleParent.
    Node& parent = node.parent ? *node.parent : node;
    for (Node* neighbour : GetAdjacents(node)) {
        const Node::Progress progress = ProgressOf(*neighbour);
        if (progress == Node::Progress::CLOSED) continue;
        const int cost = parent.g + PredictDistanceCost(parent, *neighbour);
        const bool isOpen = progress == Node::Progress::OPEN;
        if (isOpen && cost >= neighbour->g) continue;
        neighbour->parent = &parent;
        neighbour->g = cost;
        if (isOpen) {
            // The cost has only fallen, so the node can only move towards the root.
            open.SortUp(*neighbour);
            continue;
        }
        // The estimate does not depend on the way taken, so it is set once, on opening. It must be
        // there before Add, which compares nodes by it.
        neighbour->h = PredictDistanceCost(*neighbour, goal);
        SetProgress(*neighbour, Node::Progress::OPEN);
        open.Add(*neighbour);
    }
}

// Gives no value when an end lies off the map or is walled in, and an empty path when the goal
// cannot be reached. When the limit is hit, the path leads to the nearest node seen so far. The
// starting cell is left out, except where both ends fall on one cell. A blocked goal is replaced
// by a free cell beside it.
std::optional<std::vector<KessVec2>> PathManager::FindPath(KessVec2 startPosition, KessVec2 endPosition,
                                                           int maxExpansions, bool& expansionLimitHit) {
    expansionLimitHit = false;
    const GridManager& grids = *sharedGameManager.gridManager;
    Node* start = TryGetNode(grids.SnapPointToGrid(startPosition));
    Node* goal = TryGetNode(grids.SnapPointToGrid(endPosition));
    if (!start || !goal) return std::nullopt;
    if (goal->isBlocked) {
        goal = FindUnblockedNeighbor(*start, *goal);
        if (!goal || goal == start) return std::nullopt;
    }
    const bool isOnObstacle = start->isBlocked;  // such as a chest that was emptied
    // The search then begins on the free neighbour nearest to the goal.
    if (isOnObstacle) start = FindUnblockedNeighbor(*goal, *start);
    if (!start) return std::nullopt;
    const KessVec2 firstCell = grids.currentGrid.GetWorldPositionFromArrayPosition({start->x, start->y});
    if (start == goal) return std::vector{firstCell};

    ++currentSearch;
    NodeHeap open(openNodes);
    start->g = 0;
    start->h = PredictDistanceCost(*start, *goal);
    start->parent = nullptr;
    // Nodes keep their parents from earlier searches. An old one left on the goal would make an
    // unreachable goal look reached.
    goal->parent = nullptr;
    SetProgress(*start, Node::Progress::OPEN);
    open.Add(*start);
    const Node* nearest = start;
    // Counting starts at 1, so a limit of 100 expands 99 nodes and stops at the hundredth, even if
    // that one is the goal.
    for (int expansions = 1; !open.IsEmpty(); ++expansions) {
        Node& node = open.Pop();
        if (expansions >= maxExpansions) {
            expansionLimitHit = true;
            break;
        }
        ChooseVisibleParent(node);
        // Closed before Expand, so the node does not take itself up again through its neighbours
        // and can serve them as a parent.
        SetProgress(node, Node::Progress::CLOSED);
        if (&node == goal) break;
        // Remembers the closed node with the smallest estimate, the later one on a tie, as the end
        // of a path that is cut short.
        if (node.h <= nearest->h) nearest = &node;
        Expand(node, *goal, open);
    }
    std::vector<KessVec2> path = BuildFinalPathToNode(expansionLimitHit ? *nearest : *goal);
    // The walker still stands on the obstacle, so the free cell where the search began has to be
    // its first step.
    if (isOnObstacle && !path.empty()) path.insert(path.begin(), firstCell);
    return path;
}

// The limit keeps the question cheap. A search that is cut off answers by the part it found, so
// true does not promise that the end itself was reached.
bool PathManager::CheckPathExist(KessVec2 start, KessVec2 end) {
    constexpr int MAX_EXPANSIONS = 100;
    bool expansionLimitHit = false;
    const auto path = FindPath(start, end, MAX_EXPANSIONS, expansionLimitHit);
    return path && !path->empty();
}

std::vector<KessVec2> PathManager::BuildFinalPathToNode(const Node& last) const {
    const GameGrid& grid = sharedGameManager.gridManager->currentGrid;
    std::vector<KessVec2> path;
    // Follows the parents back and stops at the start, the one without a parent, whose cell is
    // therefore not part of the path. If the given node has no parent the path is empty.
    for (const Node* node = &last; node->parent; node = node->parent) {
        path.push_back(grid.GetWorldPositionFromArrayPosition({node->x, node->y}));
    }
    std::reverse(path.begin(), path.end());
    return path;
}

}  // namespace zandrel
