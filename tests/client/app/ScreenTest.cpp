/*
 * Resizes a simulated screen and checks how the camera, the canvas and the safe area follow.
 * ScreenManager notices changes while frames run, so each new size needs a few frames before
 * anything is compared. It then announces the size, chooses how much of the world is seen, limits
 * the area that is played in and scales the canvas to match.
 */
#include <gtest/gtest.h>

#include "client/app/SafeArea.h"
#include "client/app/ScreenManager.h"
#include "engine/draw/Camera.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/Style.h"

namespace zandrel {

namespace {

struct ScreenTest : InterfaceTest {
    Camera& camera = scene.Create("camera").Add<Camera>();
    ScreenManager& screen = scene.Create("screen").Add<ScreenManager>();
};

TEST_F(ScreenTest, ANewSizeIsAnnouncedOnce) {
    std::vector<std::pair<int, int>> sizes;
    screen.ScreenResolutionChangedEvent.Add([&](int width, int height) { sizes.emplace_back(width, height); });
    Frames(2);
    // The starting size counts as a change too, but only in the first of the two frames.
    EXPECT_EQ(sizes, (std::vector<std::pair<int, int>>{{1280, 720}}));
    EXPECT_TRUE(screen.GetResolutionMessageRequired());
    // Cleared here so that the check after the resize shows a message that is newly required.
    screen.ResetResolutionMessageRequired();

    scene.screen.Resize(800, 600);
    Frames(3);
    EXPECT_EQ(sizes.size(), 2U);
    EXPECT_TRUE(screen.GetResolutionMessageRequired());
}

TEST_F(ScreenTest, AboutFourteenCellsFitAcrossEveryScreen) {
    // The number is the world's extent along the shorter side. At 1280 × 720 it is 10, or 72
    // pixels to a unit; at 1920 × 1080 it is 11.25, or 96 pixels. The two largest screens both
    // come to 240.
    const struct {
        int width;
        int height;
        float cells;
    } cases[] = {{1280, 720, 10}, {720, 1280, 12}, {1920, 1080, 11.25F}, {6400, 3360, 14}, {7680, 4320, 18}};
    for (const auto& [width, height, cells] : cases) {
        scene.screen.Resize(width, height);
        Frames(2);
        const Rectangle seen = camera.WorldArea();
        EXPECT_FLOAT_EQ(std::min(seen.width, seen.height), cells) << width << " × " << height;
        // The extents are half sizes, measured from the middle of the view.
        EXPECT_NEAR(screen.screenExtents.x, seen.width / 2, 0.01) << width << " × " << height;
        EXPECT_NEAR(screen.screenExtents.y, seen.height / 2, 0.01) << width << " × " << height;
    }
    const float half = camera.halfHeight;
    screen.SetZoomLevel(1);
    EXPECT_EQ(camera.halfHeight, half / 2);
    screen.SetZoomLevel(-1);
    // Levels don't add up: after level 1 has halved the view, level -1 gives twice the original
    // height, not the original again.
    EXPECT_EQ(camera.halfHeight, half * 2);
}

TEST_F(ScreenTest, AnUprightWindowShowsTheSameGameSmall) {
    screen.SetMainCanvas(canvas);
    // An upright window plays in a band across its middle. At 375 × 667 the band is 211 high and
    // starts at (667 − 211) / 2 = 228. Its canvas still measures 985 × 554 units, as in the same
    // window on its side, so the layout is the same but smaller.
    const struct {
        int width;
        int height;
        Rectangle played;
        Vector2 units;
    } cases[] = {
        {667, 375, {0, 0, 667, 375}, {985, 554}},       // the narrowest phone
        {375, 667, {0, 228, 375, 211}, {985, 554}},     // upright
        {1024, 768, {0, 0, 1024, 768}, {1280, 960}},    // a tablet
        {768, 1024, {0, 204, 768, 615}, {1280, 1025}},  // upright
    };
    for (const auto& [width, height, played, units] : cases) {
        scene.screen.Resize(width, height);
        Frames(3);
        EXPECT_EQ(screen.PlayedArea(), played) << width << " × " << height;
        EXPECT_FLOAT_EQ(camera.PixelArea().height, played.height) << width << " × " << height;
        const Vector2 size = canvas.object.Rect().Size();
        EXPECT_NEAR(size.x, units.x, 1) << width << " × " << height;
        EXPECT_NEAR(size.y, units.y, 1) << width << " × " << height;
    }
}

TEST_F(ScreenTest, TheInterfaceStaysClearOfWhatIsCovered) {
    SceneObject& box = AddBox(root, {0, 0});
    box.Add<SafeArea>(screen);
    screen.SetMainCanvas(canvas);
    EXPECT_EQ(canvas.referenceSize.y, 720);
    int changes = 0;
    screen.SafeAreaChangedEvent.Add([&] { ++changes; });

    // Covers a tenth of the width on the left and a tenth of the height at the top of a 1280 × 720
    // screen.
    scene.screen.covered = {.left = 128, .top = 72};
    Frames(3);
    EXPECT_EQ(changes, 1);
    // What keeps the usual margin there ends beside the camera.
    EXPECT_FLOAT_EQ(box.Rect().AnchorMin().x * 1280 + style::MARGIN * canvas.ScaleFactor(), 128);
    EXPECT_EQ(box.Rect().AnchorMin().y, 0);
    // The top anchor is 1 − 72 / 720 = 0.9; unlike on the left, no margin is taken off here.
    EXPECT_EQ(box.Rect().AnchorMax(), (Vector2{1, 0.9F}));
    // The reference height grows to 720 / 0.9 = 800, so the part that stays free still holds 720
    // units.
    EXPECT_FLOAT_EQ(canvas.referenceSize.y, 800);

    scene.screen.covered = {};
    Frames(1);
    EXPECT_FLOAT_EQ(canvas.referenceSize.y, 720);
}

}  // namespace

}  // namespace zandrel
