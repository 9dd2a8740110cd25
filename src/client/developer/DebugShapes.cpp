/*
 * Draws the outlines of the physics bodies as thin quads. Draw walks over the hub's physics
 * components, CornersOf turns each shape into a ring of corners, and AddEdge lays a strip between
 * neighbors. Nothing is kept from one call to the next, so the lines follow the bodies as they are
 * at that moment.
 */
#include "client/developer/DebugShapes.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "client/app/GameManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "engine/draw/QuadList.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessShape.h"

namespace zandrel {

namespace {

constexpr Color LINE = Color::Hex(0x7CFC4E);

std::vector<Vector2> CornersOf(const KessShape& shape) {
    constexpr int CORNERS_OF_CIRCLE = 20;
    std::vector<Vector2> corners;
    if (shape.Type() == KessShapeType::Polygon) {
        for (const KessVec2 corner : static_cast<const KessPolygon&>(shape).GetVertices())
            corners.push_back({corner.x, corner.y});
        return corners;
    }
    // Whatever is no polygon is taken for a circle, so a further type of shape needs a branch of
    // its own before this cast.
    const auto& circle = static_cast<const KessCircle&>(shape);
    for (int corner = 0; corner < CORNERS_OF_CIRCLE; ++corner) {
        // Twenty corners stand 18 degrees apart; corner 5 is at 90 degrees, one radius from the
        // origin along y.
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(corner) / CORNERS_OF_CIRCLE;
        corners.push_back({circle.worldSpaceOrigin.x + std::cos(angle) * circle.radius,
                           circle.worldSpaceOrigin.y + std::sin(angle) * circle.radius});
    }
    return corners;
}

void AddEdge(QuadList& quads, Vector2 from, Vector2 to) {
    constexpr float WIDTH = 0.04F;
    const Vector2 way = to - from;
    // Two corners in the same place have no direction, and the next line would divide by zero.
    if (way.Length() == 0) return;
    // Half the width, at a right angle to the edge. From (0, 0) to (2, 0) the factor is 0.04 / 2 /
    // 2 = 0.01, so `aside` is (0, 0.02) and the strip reaches from -0.02 to 0.02 in y.
    const Vector2 aside = Vector2{-way.y, way.x} * (WIDTH / 2 / way.Length());
    quads.Add({{{from - aside, {}, LINE, {}},
                {from + aside, {}, LINE, {}},
                {to + aside, {}, LINE, {}},
                {to - aside, {}, LINE, {}}}});
}

}  // namespace

DebugShapes::DebugShapes(const GameManager& hub) : gameManager(hub) {
    SetLayer("Interface");
    SetOrder(-2);  // below the names
}

Rectangle DebugShapes::Bounds() const {
    constexpr float EVERYWHERE = 1000;
    // A fixed square of 2000 around the origin, not measured from the bodies. It has to grow if a
    // match ever reaches further out.
    return {-EVERYWHERE, -EVERYWHERE, 2 * EVERYWHERE, 2 * EVERYWHERE};
}

void DebugShapes::Draw(QuadList& quads) const {
    quads.Use(nullptr);
    for (const auto& [id, component] : gameManager.clientPhysicsComponents) {
        if (!component->body) continue;
        for (const KessShape* shape : component->body->GetShapes()) {
            const std::vector<Vector2> corners = CornersOf(*shape);
            // The remainder closes the ring: of four corners, the last edge runs from 3 back to 0.
            for (std::size_t corner = 0; corner < corners.size(); ++corner)
                AddEdge(quads, corners[corner], corners[(corner + 1) % corners.size()]);
        }
    }
}

}  // namespace zandrel
