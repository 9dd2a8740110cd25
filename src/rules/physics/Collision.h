#pragma once

#include <vector>

#include "rules/math/KessVec2.h"

namespace zandrel {

class KessShape;

/// How two shapes overlap.
struct Contact {
    KessVec2 normal;        // from shape A toward shape B
    float penetration = 0;  // negative when they overlap
};

/// The contacts of one pair of shapes, which are all alike.
struct Manifold {
    const KessShape* shapeA = nullptr;
    Contact contact;
    int numContacts = 1;
};

/// The exact test of two shapes.
namespace Collision {

/// Appends the pair's contacts, if it has any. Either may be shape A.
void Collide(const KessShape& a, const KessShape& b, std::vector<Manifold>& manifolds);

}  // namespace Collision

}  // namespace zandrel
