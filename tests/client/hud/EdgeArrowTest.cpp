/*
 * Checks the arrows at the edge of the view that point to things outside it. A test tells the
 * targets with PointTo under an id and then calls Settle, which places the arrows as sprites below
 * one parent, where Shown finds them. Targets have to be told again before every Settle. The view
 * is 18 by 10 cells around {100, 50}, so its edges lie 9 and 5 cells from the middle.
 */
#include <gtest/gtest.h>

#include "client/app/SortingLayers.h"
#include "client/hud/CoveredByThumbs.h"
#include "client/hud/CoveredCorners.h"
#include "client/hud/EdgeArrows.h"
#include "engine/TestScene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"

namespace zandrel {
namespace {

struct EdgeArrowTest : testing::Test, TestScene {
    EdgeArrowTest() {
        SetSortingLayers(scene.layers);
        scene.screen.Resize(1800, 1000);  // 18 × 10 cells
        camera.transform.SetPosition({100, 50});
    }
    std::vector<SpriteRenderer*> Shown() const { return parent.FindAllBelow<SpriteRenderer>(); }

    SceneObject& parent = scene.Create("Arrows");
    Camera& camera = scene.Create("Camera").Add<Camera>();
    // Without gliding an arrow is at its place after one Settle, and no time has to pass. It needs
    // the parent and the camera, which are declared before it.
    EdgeArrows arrows{parent, camera, {.glides = false}};
};

TEST_F(EdgeArrowTest, PointsFromInsideTheEdgeToWhatLiesBeyond) {
    const struct {
        const char* name;
        Vector2 target;  // from the middle of the view
        Vector2 arrow;
        float degrees;
    } cases[] = {
        {"above", {0, 40}, {0, 3}, 90},
        {"to the left", {-60, 0}, {-6, 0}, 180},
        {"below", {0, -5.5F}, {0, -1.7F}, -90},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        const Vector2 middle = camera.transform.Position().Flat();
        arrows.PointTo(1, middle + each.target);
        arrows.Settle();
        ASSERT_EQ(Shown().size(), 1U);
        const Transform& arrow = Shown().front()->transform;
        EXPECT_NEAR(Distance(arrow.Position().Flat(), middle + each.arrow), 0, 1e-4);
        // The remainder makes angles equal that differ by full turns, such as -90 and 270.
        EXPECT_NEAR(std::remainder(arrow.Rotation() - each.degrees, 360), 0, 1e-3);
    }
}

TEST_F(EdgeArrowTest, GoesWhenTheThingIsSeenOrGone) {
    arrows.PointTo(1, {130, 50});
    arrows.PointTo(2, {70, 50});
    // One cell from the middle and so in view: it gets no arrow.
    arrows.PointTo(3, {101, 51});
    arrows.Settle();
    EXPECT_EQ(Shown().size(), 2U);
    // Only this target is told again, so the arrow of the first one goes.
    arrows.PointTo(2, {70, 50});
    arrows.Settle();
    ASSERT_EQ(Shown().size(), 1U);
    EXPECT_LT(Shown().front()->transform.Position().x, 100);
    arrows.Settle();
    EXPECT_TRUE(Shown().empty());
}

TEST_F(EdgeArrowTest, ThumbsSeeItAboveTheirEnergyAndThePhonesOwnBar) {
    constexpr float ENERGY = 1.6F;  // reaches so far into the view, as does half of the arrow
    scene.screen.covered.bottom = 60;
    // Says that the thumbs' controls are on the screen at this very moment.
    scene.System<CoveredByThumbs>().toldAt = scene.time.now;
    arrows.PointTo(1, camera.transform.Position().Flat() + Vector2{0, -40});
    arrows.Settle();
    ASSERT_EQ(Shown().size(), 1U);
    // 60 pixels are 0.6 cells, so the middle of the arrow lies at least 0.6 + 1.6 + 0.5 = 2.7
    // cells above the lower edge, at 47.7 or higher.
    EXPECT_GE(Shown().front()->transform.Position().y, camera.WorldArea().y + 0.6F + ENERGY + 0.5F);
}

/// However many come from one side, and whatever lies in the corner there.
TEST_F(EdgeArrowTest, ArrowsLieNeitherOnEachOtherNorBehindTheCorners) {
    constexpr Rectangle CORNER{0, 400, 300, 600};  // 3 × 6 cells at the upper left
    scene.System<CoveredCorners>().areas = {CORNER};
    const Vector2 middle = camera.transform.Position().Flat();
    for (int id = 0; id < 5; ++id)
        arrows.PointTo(id, middle + Vector2{-60, 20 + static_cast<float>(id)});
    arrows.Settle();
    std::vector<Vector2> places;
    for (const SpriteRenderer* arrow : Shown()) {
        const Vector2 place = arrow->transform.Position().Flat();
        EXPECT_FALSE(CORNER.Contains(camera.WorldToScreen(place)));
        for (const Vector2 other : places)
            EXPECT_GE(Distance(place, other), 1.69F);
        places.push_back(place);
    }
    // None may be dropped to make room for the others.
    EXPECT_EQ(places.size(), 5U);
}

}  // namespace
}  // namespace zandrel
