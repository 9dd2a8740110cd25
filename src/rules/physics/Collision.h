#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "rules/math/KessVec2.h"

namespace zandrel {

class KessShape;

/// Where two shapes overlap.
struct Contact {
    KessVec2 position;
    KessVec2 normal;        // from shape A toward shape B
    float penetration = 0;  // negative when they overlap
};

/// The contacts of one pair of shapes.
struct Manifold {
    static constexpr std::size_t MAX_CONTACTS = 3;

    bool Add(const Contact& contact) {
        if (used == MAX_CONTACTS) return false;
        contacts[used++] = contact;
        return true;
    }

    const KessShape* ShapeA = nullptr;
    const KessShape* ShapeB = nullptr;
    std::array<Contact, MAX_CONTACTS> contacts;
    std::size_t used = 0;
};

/// The exact test of two shapes.
namespace Collision {

/// Appends the pair's contacts, if it has any.
void Collide(const KessShape& a, const KessShape& b, std::vector<Manifold>& manifolds);

}  // namespace Collision

}  // namespace zandrel
