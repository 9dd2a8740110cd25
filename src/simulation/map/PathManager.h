#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "simulation/map/Vector2i.h"
#include "simulation/physics/KessVec2.h"

namespace zandrel {

class SharedGameManager;

/// A cell as the path-finder sees it.
struct Node {
    Node() = default;
    Node(int column, int row) : x(column), y(row) {}

    int Cost() const { return g + h; }
    /// Above 0 when this node is the better one to go on from.
    int CompareTo(const Node& other) const;

    int x = 0;
    int y = 0;
    int g = 0;  // cost from the start
    int h = 0;  // estimated cost to the goal
    Node* parent = nullptr;
    std::size_t heapIndex = 0;
    bool isBlocked = false;
    bool isRoad = false;
};

/// Finds ways around obstacles, at any angle, on the cells of the map.
class PathManager {
public:
    explicit PathManager(SharedGameManager& shared) : sharedGameManager(shared) {}

    void InitializeNodeArray2D(int newWidth, int newHeight);
    /// None outside the map.
    Node* GetNode(int x, int y);
    Node* TryGetNode(KessVec2 position);
    void SetIsBlockedWorldPosition(KessVec2 position, bool blocked);
    void SetIsRoadWorldPosition(KessVec2 position, bool road);

    /// The free cells around a point.
    std::vector<KessVec2> GetOpenAdjacentCells(KessVec2 position);
    /// The places to walk to one after the other; none when there is no way or the search gave up.
    std::optional<std::vector<KessVec2>> FindPath(KessVec2 start, KessVec2 end, int maxExpansions,
                                                  bool& expansionLimitHit);
    bool CheckPathExist(KessVec2 start, KessVec2 end);
    bool CheckWorldLineOfSight(KessVec2 start, KessVec2 end);
    bool IsLineOfSight(const Node& a, const Node& b) const;
    static int PredictDistanceCost(const Node& a, const Node& b);

private:
    class Heap;

    std::vector<Node*> GetAdjacents(const Node& node, bool alwaysIncludeDiagonal);
    std::vector<Node*> GetAdjacentsIncludingBlocked(const Node& node);
    bool IsCornerLineOfSight(int x0, int y0, int x1, int y1) const;
    Node* FindUnblockedNeighbor(const Node& from, const Node& blocked);
    std::vector<KessVec2> BuildFinalPathToNode(const Node& last) const;

    SharedGameManager& sharedGameManager;
    std::vector<Node> nodes;
    int width = 0;
    int height = 0;
};

}  // namespace zandrel
