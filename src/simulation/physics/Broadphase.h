#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "simulation/physics/KessAABB.h"

namespace zandrel {

class KessBody;

/// Moving bodies: few, and their boxes lie side by side, so that a look at each is faster than keeping a tree of them.
class NaiveBroadphase {
public:
    void AddBody(KessBody& body);
    void RemoveBody(KessBody& body);
    void UpdateBody(KessBody& body);

    /// Visits every body whose box passes.
    template <class Test, class Visit>
    void Query(const Test& test, const Visit& visit) const {
        for (std::size_t i = 0; i < boxes.size(); ++i) {
            if (test(boxes[i])) visit(*bodies[i]);
        }
    }

private:
    std::vector<KessAABB> boxes;
    std::vector<KessBody*> bodies;
};

/// Static bodies: a balanced tree of boxes. A leaf's box is a little larger than its body's.
class TreeBroadphase {
public:
    static constexpr float AABB_EXTENSION = 0.2F;

    void AddBody(KessBody& body);
    void RemoveBody(KessBody& body);
    /// Does nothing while the body stays within its leaf.
    void UpdateBody(KessBody& body);

    /// Visits every body whose leaf passes.
    template <class Test, class Visit>
    void Query(const Test& test, const Visit& visit) const {
        if (rootId == NULL_NODE) return;
        std::array<int, MAX_HEIGHT + 1> stack;
        std::size_t count = 0;
        stack[count++] = rootId;
        while (count > 0) {
            const Node& node = nodes[static_cast<std::size_t>(stack[--count])];
            if (!test(node.aabb)) continue;
            if (node.IsLeaf()) {
                visit(*node.body);
            } else {
                stack[count++] = node.right;
                stack[count++] = node.left;
            }
        }
    }

private:
    static constexpr int NULL_NODE = -1;
    static constexpr std::size_t MAX_HEIGHT = 64;  // of a balanced tree with more leaves than memory holds

    struct Node {
        bool IsLeaf() const { return left == NULL_NODE; }

        KessAABB aabb;
        int left = NULL_NODE;
        int right = NULL_NODE;
        int parentOrNext = NULL_NODE;
        int height = 0;
        KessBody* body = nullptr;
    };

    Node& At(int id) { return nodes[static_cast<std::size_t>(id)]; }
    int AllocateNode();
    void FreeNode(int id);
    int ChooseSibling(const KessAABB& box);
    void InsertLeaf(int leaf);
    void RemoveLeaf(int leaf);
    void ReplaceChild(int parent, int oldChild, int newChild);
    void RefreshUpward(int id);
    void Refresh(int id);
    int Balance(int id);
    int Raise(int id, int child, int sibling);

    std::vector<Node> nodes;
    int rootId = NULL_NODE;
    int freeList = NULL_NODE;
};

}  // namespace zandrel
