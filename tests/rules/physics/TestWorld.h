/*
 * Spares physics tests the two steps that a body needs: a helper creates the shape in the world's
 * space, then hands it to a static or a dynamic body at the wanted place.
 */
#pragma once

#include <array>
#include <gtest/gtest.h>

#include "PrintKessVec2.h"
#include "rules/physics/KessWorld.h"

namespace zandrel {

/// A physics world that tests furnish in a few words.
class TestWorld : public KessWorld {
public:
    using KessWorld::KessWorld;

    KessShape& Cell() {
        // The corners run half a unit out from the origin on both axes, so the square has sides of
        // 1 and turns about its centre.
        constexpr std::array<KessVec2, 4> CORNERS{{{0.5F, 0.5F}, {0.5F, -0.5F}, {-0.5F, -0.5F}, {-0.5F, 0.5F}}};
        return CreatePolygonBodySpace(CORNERS);
    }
    KessBody& Wall(KessVec2 position, float radians = 0) {
        KessShape* shape = &Cell();
        return CreateStaticBody(position, radians, {&shape, 1});
    }
    KessBody& Pillar(KessVec2 position, float radius) {
        KessShape* shape = &CreateCircleBodySpace({}, radius);
        return CreateStaticBody(position, 0, {&shape, 1});
    }
    KessBody& Walker(KessVec2 position, float radius = 0.5F) {
        KessShape* shape = &CreateCircleBodySpace({}, radius);
        return CreateDynamicBody(position, 0, {&shape, 1});
    }
    KessBody& Crate(KessVec2 position) {
        KessShape* shape = &Cell();
        return CreateDynamicBody(position, 0, {&shape, 1});
    }
    // The velocity is set before the update, so leaving it out stops the body rather than letting
    // it keep its earlier speed.
    void Step(KessBody& body, KessVec2 velocity = {}) {
        body.SetLinearVelocity(velocity);
        Update(body);
    }
};

/// Alike but for the last digits.
inline void ExpectNear(KessVec2 actual, KessVec2 expected, const char* name) {
    // Holds for x and y separately, not for the distance between the points.
    constexpr float TOLERANCE = 0.0001F;
    EXPECT_NEAR(actual.x, expected.x, TOLERANCE) << name;
    EXPECT_NEAR(actual.y, expected.y, TOLERANCE) << name;
}

}  // namespace zandrel
