/*
 * Builds small interfaces on a canvas and checks what the scene paints of them: which quads, in
 * which order, where and how much they cover. Boxes are told apart by their alpha, which comes
 * back in the tint of their quads. The camera is set so that a hundred canvas units make one world
 * unit, on which the measured areas rely. Changes are followed by a frame or by painting, which
 * brings the layout up to date before it is read.
 */
#include <cmath>
#include <gmock/gmock.h>

#include "engine/draw/Camera.h"
#include "engine/draw/View.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

using testing::ElementsAre;

struct CanvasTest : InterfaceTest {
    CanvasTest() {
        // Shows 7.2 world units on 720 pixels, so one unit is 100 pixels.
        camera.halfHeight = 3.6F;
        Frames(1);
    }
    /// By their alpha, which tells them apart.
    std::vector<int> Drawn() {
        std::vector<int> alphas;
        for (const Quad& quad : scene.Paint().at(0).quads.Quads())
            alphas.push_back(quad[0].tint.a);
        return alphas;
    }
    SceneObject& AddShade(SceneObject& parent, int alpha, Vector2 middle = {}) {
        SceneObject& box = AddBox(parent, middle);
        // Divided by 255 so that the tint gives back the same whole number.
        box.Get<Image>().color.a = static_cast<float>(alpha) / 255;
        return box;
    }
    float Covered() {
        // Adds up the signed area of each quad from its edges. Quads that overlap count twice, and
        // since the sign is dropped only at the end, they must all run the same way round.
        float area = 0;
        for (const Quad& quad : scene.Paint().at(0).quads.Quads()) {
            for (std::size_t corner = 0; corner < 4; ++corner) {
                const Vector2 a = quad[corner].position;
                const Vector2 b = quad[(corner + 1) % 4].position;
                area += (b.x * a.y - a.x * b.y) / 2;
            }
        }
        return std::abs(area) * 100 * 100;  // in units of the canvas
    }
    Camera& camera = scene.Create("camera").Add<Camera>();
};

// Were it another one by a rounding in every other frame, everything below would be laid out anew all the time.
TEST_F(CanvasTest, ItsSizeStaysFromFrameToFrame) {
    scene.screen.Resize(667, 375);
    canvas.fit = Canvas::Fit::EXPAND;
    canvas.referenceSize = {985, 554};
    // The next float above 554, as small a difference as a rounding can leave. The first frame may
    // settle the size, but the second must give exactly the same.
    root.Rect().SetSizeDelta({985, std::nextafter(554.0F, 600.0F)});
    Frames(1);
    const Vector2 size = root.Rect().Size();
    Frames(1);
    EXPECT_EQ(root.Rect().Size(), size);
}

TEST_F(CanvasTest, AScreenCanvasFillsWhatItsCameraShows) {
    SceneObject& corner = AddBox(root, {0, 0}, {10, 10});
    // Anchored to the upper right, so its middle must lie on that corner of the view.
    corner.Rect().SetAnchors({1, 1});
    // A screen of 2560 by 720 is 2 and 1 times the size of the first case. EXPAND takes the
    // smaller factor and gains width, SHRINK takes the larger and loses height.
    const struct {
        Vector2 screen;
        Canvas::Fit fit;
        Vector2 size;
        float scale;
    } cases[] = {
        {{1280, 720}, Canvas::Fit::MATCH, {1280, 720}, 1},
        {{2560, 1440}, Canvas::Fit::MATCH, {1280, 720}, 2},
        {{2560, 720}, Canvas::Fit::EXPAND, {2560, 720}, 1},
        {{2560, 720}, Canvas::Fit::SHRINK, {1280, 360}, 2},
    };
    for (const auto& each : cases) {
        scene.screen.Resize(static_cast<int>(each.screen.x), static_cast<int>(each.screen.y));
        canvas.fit = each.fit;
        camera.transform.SetPosition({30, -7, -10});
        // Grows with each case, and neither size nor scale of the canvas may follow it.
        camera.halfHeight *= 1.5F;
        Frames(1);
        EXPECT_FLOAT_EQ(root.Rect().Width(), each.size.x);
        EXPECT_FLOAT_EQ(root.Rect().Height(), each.size.y);
        EXPECT_FLOAT_EQ(canvas.ScaleFactor(), each.scale);
        // Its elements lie where sprites of the world do.
        const Vector2 expected = camera.WorldArea().Max();
        EXPECT_LT(Distance(corner.transform.Position().Flat(), expected), 1e-4F);
        EXPECT_LT(Distance(PlaceOf(corner), each.screen), 0.01F);
    }
}

TEST_F(CanvasTest, ElementsAreDrawnInTheOrderOfTheHierarchy) {
    SceneObject& first = AddShade(root, 1);
    AddShade(first, 2);
    AddShade(root, 3);
    // Added last but drawn before 3, since everything below an object comes before its next
    // sibling.
    SceneObject& nested = AddShade(first, 4);
    EXPECT_THAT(Drawn(), ElementsAre(1, 2, 4, 3));
    first.MakeLastSibling();
    EXPECT_THAT(Drawn(), ElementsAre(3, 1, 2, 4));
    // A canvas of its own takes the box out of its parent's order, here beneath all others. It
    // still vanishes when its parent is switched off.
    nested.Add<Canvas>().SetOrder(-1);
    EXPECT_THAT(Drawn(), ElementsAre(4, 3, 1, 2));
    first.SetActive(false);
    EXPECT_THAT(Drawn(), ElementsAre(3));
}

TEST_F(CanvasTest, GroupsFadeAndMasksCutEverythingBelow) {
    SceneObject& outer = AddShade(root, 200);
    SceneObject& inner = AddShade(outer, 100, {50, 0});
    outer.Add<ElementGroup>().alpha = 0.5F;
    EXPECT_THAT(Drawn(), ElementsAre(100, 50));
    // Two boxes of 100 by 100. The inner one is shifted by 50, so the mask leaves half of it:
    // 10000 + 5000.
    EXPECT_NEAR(Covered(), 20000, 1);
    auto& mask = outer.Add<ElementMask>();
    EXPECT_NEAR(Covered(), 15000, 1);
    // Its own canvas must free the box neither from the mask nor from the fading.
    inner.Add<Canvas>();
    EXPECT_NEAR(Covered(), 15000, 1);
    EXPECT_THAT(Drawn(), ElementsAre(100, 50));
    mask.SetEnabled(false);
    EXPECT_NEAR(Covered(), 20000, 1);
    outer.Get<ElementGroup>().alpha = 0;
    EXPECT_TRUE(Drawn().empty());
}

TEST_F(CanvasTest, AnElementMayGoAloneJustBeforeItsObject) {
    SceneObject& box = AddBox(root, {0, 0});
    box.Add<Canvas>().Destroy();
    box.Get<Image>().Destroy();
    // The object goes at once, so whatever the calls before left for later must not reach for it
    // in the next frame.
    box.DestroyNow();
    Frames(1);
    EXPECT_TRUE(Drawn().empty());
}

TEST_F(CanvasTest, APictureIsFilledInPart) {
    Image& image = AddBox(root, {0, 0}).Get<Image>();
    // A share above 1 counts as 1. An eighth of a turn is the triangle from the middle to a
    // corner, 50 * 50 / 2 = 1250.
    const struct {
        Image::Fill fill;
        float filled;
        float covered;
    } cases[] = {
        {Image::Fill::FROM_LEFT, 0.3F, 3000},  {Image::Fill::FROM_TOP, 2, 10000},
        {Image::Fill::CLOCKWISE, 0.25F, 2500}, {Image::Fill::CLOCKWISE, 0.125F, 1250},
        {Image::Fill::CLOCKWISE, 1, 10000},    {Image::Fill::ANTICLOCKWISE, 0.875F, 8750},
        {Image::Fill::CLOCKWISE, 0, 0},
    };
    for (const auto& each : cases) {
        image.fill = each.fill;
        image.filled = each.filled;
        EXPECT_NEAR(Covered(), each.covered, 2);
    }
    image.fill = Image::Fill::CLOCKWISE;
    image.filled = 0.25F;
    for (const Quad& quad : scene.Paint().at(0).quads.Quads()) {
        // The box lies around the origin, and a clockwise filling starts at the top, so a quarter
        // covers positive x and y. The tolerance is for rounding.
        for (const Vertex& corner : quad)
            EXPECT_TRUE(corner.position.x > -1e-4F && corner.position.y > -1e-4F) << "its upper right quarter";
    }
}

TEST_F(CanvasTest, AWorldCanvasLiesWhereItIsPut) {
    auto& signs = scene.Create("signs").Add<Canvas>(Canvas::Place::WORLD);
    // A canvas unit is now 0.01 world units and so one pixel, hence the scale factor of 1. The
    // sign at (1, 2) is 100 and 200 pixels from the middle of the screen, at (740, 560).
    signs.transform.SetLocalScale(0.01F);
    SceneObject& sign = AddBox(signs.object, {0, 0});
    sign.transform.SetPosition({1, 2});
    Frames(1);
    EXPECT_EQ(sign.transform.Position(), Vector3(1, 2));
    EXPECT_LT(Distance(PlaceOf(sign), {740, 560}), 0.01F);
    EXPECT_EQ(interface.ObjectAt({740, 560}), &sign);
    EXPECT_NEAR(signs.ScaleFactor(), 1, 1e-5);
}

TEST_F(CanvasTest, LettersStandOnWholePixelsAndAreKeptUntilTheTextChanges) {
    Text& text = AddRectangle(root, "text", {400, 50}).Add<Text>("Hello", 30.0F);
    text.rect.SetAnchoredPosition({0.3F, 0.4F});
    const auto letters = [&] {
        std::vector<Vector2> corners;
        for (const Quad& quad : scene.Paint().at(0).quads.Quads()) {
            const Vector2 pixel = camera.WorldToScreen(quad[0].position);
            EXPECT_NEAR(pixel.x, std::round(pixel.x), 0.01F);
            EXPECT_NEAR(pixel.y, std::round(pixel.y), 0.01F);
            // Texture coordinates tell which picture in the atlas a letter uses. They stay the
            // same when the text moves if its letters are kept.
            corners.push_back(quad[0].texture);
        }
        return corners;
    };
    const auto before = letters();
    EXPECT_EQ(before.size(), 5U);
    text.rect.SetAnchoredPosition({17.7F, 20});
    EXPECT_EQ(letters(), before);
    text.SetText("Hell");
    EXPECT_EQ(letters().size(), 4U);
    // An outline adds one more quad for each letter.
    text.outline = 2;
    EXPECT_EQ(letters().size(), 8U);
}

TEST_F(CanvasTest, LinksInATextCanBeClicked) {
    Text& text = AddRectangle(root, "text", {400, 50}).Add<Text>();
    // Without this the text would not be hit by the pointer.
    text.catchesPointer = true;
    text.SetMarkedText("<link=rules>Rules</link> and more");
    std::string clicked;
    text.LinkClicked.Add([&](const std::string& link) { clicked += link; });
    // The places to click are worked out while the script is written, so the layout has to exist
    // by then. The first click falls beside the words and must add nothing.
    Frames(1);
    script.Click(PlaceOf(text.object, {0.9F, 0.5F})).Click(PlaceOf(text.object, {0.05F, 0.5F}));
    Play();
    EXPECT_EQ(clicked, "rules");
}

}  // namespace
}  // namespace zandrel
