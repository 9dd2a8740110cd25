#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "rules/math/KessVec2.h"
#include "rules/math/Point4.h"

namespace zandrel {

class SharedGameManager;

/// A cell as the path-finder sees it.
struct Node {
    Node() = default;
    Node(int column, int row) : x(column), y(row) {}

    int Cost() const { return g + h; }
    Point4 GetContainingPoints() const { return Point4({x, y}); }
    /// Above 0 when this node is the better one to go on from.
    int CompareTo(const Node& other) const;
    std::string PrintNode() const;

    int x = 0;
    int y = 0;
    int g = 0;  // cost from the start
    int h = 0;  // estimated cost to the goal
    Node* parent = nullptr;
    std::size_t heapIndex = 0;
    bool isBlocked = false;
    bool isRoad = false;  // the search takes no notice

    enum class Progress { UNSEEN, OPEN, CLOSED };
    Progress progress = Progress::UNSEEN;
    std::uint32_t search = 0;  // the one that the progress belongs to
};

/// Finds ways around obstacles, at any angle, on the cells of the map. A search goes on from the cell that promises
/// the shortest way, and tests only then whether that cell is really in sight of the corner it was reached from.
class PathManager {
public:
    explicit PathManager(SharedGameManager& shared) : sharedGameManager(shared) {}

    void InitializeNodeArray2D(int newWidth, int newHeight);
    /// None outside the map.
    Node* GetNode(int x, int y);
    Node* TryGetNode(KessVec2 position);
    void SetIsBlockedWorldPosition(KessVec2 position, bool blocked);
    void SetIsRoadWorldPosition(KessVec2 position, bool isRoad);

    /// The free cells around a point.
    std::vector<KessVec2> GetOpenAdjacentCells(KessVec2 position);
    /// The places to walk to one after the other: empty when there is no way, none when start or end has no free cell.
    /// A search that reaches its limit gives the way to the place nearest to the end.
    std::optional<std::vector<KessVec2>> FindPath(KessVec2 start, KessVec2 end, int maxExpansions,
                                                  bool& expansionLimitHit);
    /// Only a short way is looked for.
    bool CheckPathExist(KessVec2 start, KessVec2 end);
    /// Leaves out the nodes that can be passed by in sight of the next one.
    void SmoothingPath(std::vector<const Node*>& path) const;
    bool CheckWorldLineOfSight(KessVec2 start, KessVec2 end);
    bool IsLineOfSight(const Node& a, const Node& b) const;
    static int PredictDistanceCost(const Node& a, const Node& b);

private:
    class NodeHeap;
    /// Up to eight, in a fixed order.
    struct Neighbours {
        Node* const* begin() const { return nodes.data(); }
        Node* const* end() const { return nodes.data() + count; }
        std::array<Node*, 8> nodes;
        std::size_t count = 0;
    };

    Neighbours GetAdjacents(const Node& node, bool alwaysIncludeDiagonal = false);
    Neighbours GetAdjacentsIncludingBlocked(const Node& node);
    bool IsBlocked(int x, int y) const;
    void Mark(KessVec2 position, bool Node::*mark, bool value, const char* name);
    bool IsCornerLineOfSight(Point start, Point end) const;
    Node* FindUnblockedNeighbor(const Node& from, Node& blocked);
    Node::Progress ProgressOf(const Node& node) const {
        return node.search == currentSearch ? node.progress : Node::Progress::UNSEEN;
    }
    void SetProgress(Node& node, Node::Progress progress) const {
        node.search = currentSearch;
        node.progress = progress;
    }
    void ChooseVisibleParent(Node& node);
    void Expand(Node& node, const Node& goal, NodeHeap& open);
    std::vector<KessVec2> BuildFinalPathToNode(const Node& last) const;

    SharedGameManager& sharedGameManager;
    std::vector<Node> nodes;
    std::vector<Node*> openNodes;  // kept for its memory
    std::uint32_t currentSearch = 0;
    int width = 0;
    int height = 0;
};

}  // namespace zandrel
