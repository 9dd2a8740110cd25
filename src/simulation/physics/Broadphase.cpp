/*
 * Stores bounding boxes so that a query can pass over bodies that are out of reach. One kind keeps
 * them in parallel arrays, the other in the leaves of a binary tree whose inner boxes enclose both
 * children. In each, proxyId is the body's place in the store, so a body can be in only one at a
 * time and must be added before it is updated or removed.
 */
#include "simulation/physics/Broadphase.h"

#include <algorithm>

#include "simulation/physics/KessBody.h"

namespace zandrel {

void NaiveBroadphase::AddBody(KessBody& body) {
    body.proxyId = static_cast<int>(bodies.size());
    bodies.push_back(&body);
    boxes.push_back(body.AABB());
}

void NaiveBroadphase::RemoveBody(KessBody& body) {
    const auto place = static_cast<std::size_t>(body.proxyId);
    // The last entry fills the gap, so nothing has to shift. Removing A from A, B, C puts C at 0,
    // and its proxyId must follow.
    bodies[place] = bodies.back();
    boxes[place] = boxes.back();
    bodies[place]->proxyId = body.proxyId;
    bodies.pop_back();
    boxes.pop_back();
    // Comes last, because the removed body may itself be the last entry, whose proxyId was written
    // just above.
    body.proxyId = -1;
}

void NaiveBroadphase::UpdateBody(KessBody& body) {
    boxes[static_cast<std::size_t>(body.proxyId)] = body.AABB();
}

void TreeBroadphase::AddBody(KessBody& body) {
    const int leaf = AllocateNode();
    // The margin lets a body move a little without any change to the tree.
    At(leaf).aabb = KessAABB::CreateExpanded(body.AABB(), AABB_EXTENSION);
    At(leaf).body = &body;
    body.proxyId = leaf;
    InsertLeaf(leaf);
}

void TreeBroadphase::RemoveBody(KessBody& body) {
    // Must precede FreeNode, which overwrites the parent link that this reads.
    RemoveLeaf(body.proxyId);
    FreeNode(body.proxyId);
    body.proxyId = -1;
}

void TreeBroadphase::UpdateBody(KessBody& body) {
    if (At(body.proxyId).aabb.Contains(body.AABB())) return;
    RemoveBody(body);
    AddBody(body);
}

int TreeBroadphase::AllocateNode() {
    if (freeList == NULL_NODE) {
        // Growth may move all nodes, so a Node reference must not be kept across AllocateNode.
        nodes.emplace_back();
        return static_cast<int>(nodes.size()) - 1;
    }
    const int id = freeList;
    // Free nodes are chained through parentOrNext, which has to be read before the node is
    // cleared.
    freeList = At(id).parentOrNext;
    At(id) = {};
    return id;
}

void TreeBroadphase::FreeNode(int id) {
    At(id) = {};
    At(id).parentOrNext = freeList;
    freeList = id;
}

// Goes down to the node beside which the box makes the boxes above grow least.
int TreeBroadphase::ChooseSibling(const KessAABB& box) {
    int id = rootId;
    while (!At(id).IsLeaf()) {
        const Node& node = At(id);
        const float merged = KessAABB::CreateMerged(node.aabb, box).Perimeter();
        const float costHere = 2 * merged;
        // What this box would grow by is charged to both ways down. With a perimeter of 12 and 16
        // merged, stopping costs 32 and going down starts at 8. A leaf child with a merged
        // perimeter of 10 then costs 18, an inner child growing from 8 to 10 only 10, so the inner
        // one is taken.
        const float inherited = 2 * (merged - node.aabb.Perimeter());
        const auto costBelow = [&](int child) {
            const float grown = KessAABB::CreateMerged(At(child).aabb, box).Perimeter();
            return inherited + (At(child).IsLeaf() ? grown : grown - At(child).aabb.Perimeter());
        };
        const float left = costBelow(node.left);
        const float right = costBelow(node.right);
        if (costHere < left && costHere < right) break;
        id = left < right ? node.left : node.right;
    }
    return id;
}

void TreeBroadphase::InsertLeaf(int leaf) {
    if (rootId == NULL_NODE) {
        rootId = leaf;
        At(leaf).parentOrNext = NULL_NODE;
        return;
    }
    const int sibling = ChooseSibling(At(leaf).aabb);
    // Read before ReplaceChild and the lines after it change the links.
    const int oldParent = At(sibling).parentOrNext;
    const int newParent = AllocateNode();
    At(newParent).left = sibling;
    At(newParent).right = leaf;
    ReplaceChild(oldParent, sibling, newParent);
    At(sibling).parentOrNext = newParent;
    At(leaf).parentOrNext = newParent;
    RefreshUpward(newParent);
}

void TreeBroadphase::RemoveLeaf(int leaf) {
    if (leaf == rootId) {
        rootId = NULL_NODE;
        return;
    }
    const int parent = At(leaf).parentOrNext;
    const int sibling = At(parent).left == leaf ? At(parent).right : At(parent).left;
    const int grandParent = At(parent).parentOrNext;
    // A parent with one child has no use, so the sibling moves up into its place.
    ReplaceChild(grandParent, parent, sibling);
    FreeNode(parent);
    RefreshUpward(grandParent);
}

void TreeBroadphase::ReplaceChild(int parent, int oldChild, int newChild) {
    At(newChild).parentOrNext = parent;
    if (parent == NULL_NODE) {
        rootId = newChild;
    } else if (At(parent).left == oldChild) {
        At(parent).left = newChild;
    } else {
        At(parent).right = newChild;
    }
}

void TreeBroadphase::RefreshUpward(int id) {
    while (id != NULL_NODE) {
        Refresh(id);
        // A rotation may put another node here; the climb goes on from that one. Refresh comes
        // first, so that heights below are right when the next parent is compared.
        id = Balance(id);
        id = At(id).parentOrNext;
    }
}

void TreeBroadphase::Refresh(int id) {
    Node& node = At(id);
    node.aabb = KessAABB::CreateMerged(At(node.left).aabb, At(node.right).aabb);
    node.height = 1 + std::max(At(node.left).height, At(node.right).height);
}

/// Gives the node that stands at this place afterwards.
int TreeBroadphase::Balance(int id) {
    const Node& node = At(id);
    const int difference = At(node.right).height - At(node.left).height;
    if (difference > 1) return Raise(id, node.right, node.left);
    if (difference < -1) return Raise(id, node.left, node.right);
    return id;
}

// The taller child takes its parent's place and keeps its own taller child; the other one goes to the parent.
int TreeBroadphase::Raise(int id, int child, int sibling) {
    // The child is at least two levels higher than its sibling, so it is no leaf and both of these
    // exist.
    const int a = At(child).left;
    const int b = At(child).right;
    const int taller = At(a).height > At(b).height ? a : b;
    const int shorter = taller == a ? b : a;
    ReplaceChild(At(id).parentOrNext, id, child);
    At(child).left = id;
    At(child).right = taller;
    At(id).parentOrNext = child;
    At(id).left = sibling;
    At(id).right = shorter;
    At(shorter).parentOrNext = id;
    // The lowered node comes first, since the child's box and height are built from it. With a
    // sibling of height 0 and grandchildren of 1 and 0, it gets height 1 and the child 2, where 3
    // stood before.
    Refresh(id);
    Refresh(child);
    return child;
}

}  // namespace zandrel
