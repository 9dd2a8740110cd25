/*
 * Checks how a scene becomes a picture, at two depths. The tests on DrawTest paint a scene on a
 * tiny screen without a window and look at the quads that come out: their order, number and
 * corners. PixelTest adds an off-screen window, saves a frame as a PNG and reads that file back,
 * so its checks see finished pixels. The PictureTest cases build larger scenes with the art of the
 * build folder, to check texture memory, the screen saver and that a scene looks the same twice.
 */
#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>
#include <vector>

#include "OffScreenTest.h"
#include "TemporaryFolder.h"
#include "TestScene.h"
#include "core/Files.h"
#include "engine/draw/AtlasBuilder.h"
#include "engine/draw/Camera.h"
#include "engine/draw/GlRenderer.h"
#include "engine/draw/Layers.h"
#include "engine/draw/Line.h"
#include "engine/draw/Particles.h"
#include "engine/draw/PngFile.h"
#include "engine/draw/ScreenLight.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TileMap.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/platform/Application.h"

namespace zandrel {
namespace {

SpritePtr MakeSprite(int width, int height, const std::vector<Pigment>& pixels,
                     Texture::Options options = {.smooth = false}) {
    auto texture = Texture::Make(width, height, options);
    texture->Write({0, 0, width, height}, pixels);
    Sprite sprite;
    sprite.texture = texture;
    sprite.pixels = {static_cast<float>(width), static_cast<float>(height)};
    sprite.pixelsPerUnit = static_cast<float>(width);
    return std::make_shared<const Sprite>(std::move(sprite));
}

const Color RED{1, 0, 0, 1};
const Color GREEN{0, 1, 0, 1};
const Color BLUE{0, 0, 1, 1};

struct DrawTest : OffScreenTest, TestScene {
    // Done in the constructor, so that the screen already has its size when the window of a
    // derived fixture is made from the scene.
    DrawTest() { scene.screen.Resize(16, 8); }

    // A world unit is one pixel, and the lower left corner of the screen is (0, 0).
    Camera& AddCamera() {
        SceneObject& object = scene.Create("camera");
        object.transform.SetPosition({8, 4, -10});
        auto& camera = object.Add<Camera>();
        // Twice 4 units on 8 pixels make one pixel to a unit, and with the centre at (8, 4) the
        // view reaches up to (16, 8).
        camera.halfHeight = 4;
        camera.background = BLACK;
        return camera;
    }
    // The position is the centre of the sprite: with size 1 at (8.5, 1.5) it fills exactly the
    // pixel (8, 1).
    SpriteRenderer& AddSprite(SpritePtr sprite, Vector2 position, float size = 1) {
        SceneObject& object = scene.Create("sprite");
        object.transform.SetPosition(position);
        auto& renderer = object.Add<SpriteRenderer>(std::move(sprite));
        renderer.size = Vector2{size, size};
        return renderer;
    }
    // Gives the first corner and the tint of each quad in painting order, so later entries lie in
    // front. That corner is on the left edge: for a sprite one unit wide, corner.x + 0.5 gives
    // back the x where it was placed, which the sorting tests use to tell sprites apart.
    std::vector<std::pair<Vector2, Pigment>> Painted() {
        std::vector<std::pair<Vector2, Pigment>> corners;
        for (const Quad& quad : scene.Paint().at(0).quads.Quads())
            corners.emplace_back(quad[0].position, quad[0].tint);
        return corners;
    }

    SpritePtr white = MakeSprite(1, 1, {WHITE});
};

TEST_F(DrawTest, LaterLayersThenHigherOrdersThenLowerPlacesLieInFront) {
    scene.layers.Set({"Ground", "Players"});
    AddCamera();
    const auto add = [&](float x, float y, const char* layer, int order) {
        SpriteRenderer& sprite = AddSprite(white, {x, y}, 0);
        sprite.size = Vector2{1, 1};
        sprite.SetLayer(layer);
        sprite.SetOrder(order);
    };
    add(1, 2, "Players", 0);
    add(2, 5, "Players", 0);
    // Covers heights from -0.9 to 0.1, so a strip of it is still on the screen and it must not be
    // left out.
    add(3, -0.4F, "Players", 0);
    add(4, 7, "Players", -1);
    add(5, 1, "Ground", 100);
    add(6, 2, "Players", 0);
    std::vector<float> order;
    for (const auto& [corner, tint] : Painted())
        order.push_back(corner.x + 0.5F);
    // Sprite 5 comes first because its layer does, in spite of its order of 100. Sprite 4 follows
    // with order -1, then the rest from the highest place to the lowest: 2 at 5, 1 and 6 at 2, and
    // 3 at -0.4. Sprites 1 and 6 are level and keep the order in which they were added.
    EXPECT_EQ(order, (std::vector<float>{5, 4, 2, 1, 6, 3}));
    EXPECT_THROW(scene.Roots().back()->Get<SpriteRenderer>().SetLayer("Sky"), std::invalid_argument);
}

// A gem at a height of 3 bears a sign; somebody stands before it, somebody behind.
TEST_F(DrawTest, WhatBelongsTogetherIsSortedAsOne) {
    AddCamera();
    SceneObject& gem = AddSprite(white, {1, 3}).object;
    SceneObject& sign = AddSprite(white, {2, 6}).object;
    sign.Get<SpriteRenderer>().SetOrder(1);
    AddSprite(white, {3, 2});
    AddSprite(white, {4, 4});
    // Writes one digit for each sprite, from back to front: 1 is the gem, 2 the sign, 3 stands
    // before them and 4 behind.
    const auto order = [this] {
        std::string places;
        for (const auto& [corner, tint] : Painted())
            places += std::to_string(static_cast<int>(corner.x + 0.5F));
        return places;
    };
    gem.Add<SortingGroup>();
    // The sign comes last here because its order is 1, although it has the highest place of the
    // four.
    EXPECT_EQ(order(), "4132") << "nothing is below it yet";
    sign.SetParent(&gem);
    // Inside the group the sign's order counts only against the gem. Both take their turn at the
    // gem's height of 3, between 4 and 2. The digit 2 also shows that the sign kept its place in
    // the world when it got a parent.
    EXPECT_EQ(order(), "4123");
    SceneObject& room = scene.Create("room");
    room.Add<SortingGroup>().order = -1;
    gem.SetParent(&room);
    // The order of -1 puts the room and all it holds behind the two sprites without a group, so
    // the gem's own height no longer matters against them.
    EXPECT_EQ(order(), "1243") << "the outermost group counts";
    // The gem becomes inactive along with its parent and has to appear again once it is taken out.
    room.SetActive(false);
    gem.SetParent(nullptr);
    EXPECT_EQ(order(), "4123");
    gem.Get<SortingGroup>().SetEnabled(false);
    EXPECT_EQ(order(), "4132");
}

TEST_F(DrawTest, OnlyWhatACameraCanSeeIsDrawn) {
    scene.layers.Set({"World", "Map"});
    Camera& camera = AddCamera();
    AddSprite(white, {2, 2});
    // Begins at x = 16.5, half a unit beyond the right edge of the view.
    SpriteRenderer& outside = AddSprite(white, {17, 2});
    SpriteRenderer& clear = AddSprite(white, {3, 3});
    clear.color.a = 0;
    SpriteRenderer& onMap = AddSprite(white, {4, 4});
    onMap.SetLayer("Map");
    AddSprite(nullptr, {5, 5});
    AddSprite(white, {6, 6}).object.SetActive(false);
    camera.SeeAllBut({"Map"});
    // Only the sprite at (2, 2) is left. Painted() comes before the questions to IsVisible(),
    // whose answers follow what the camera saw when the scene was last painted.
    EXPECT_EQ(Painted().size(), 1U);
    EXPECT_FALSE(outside.IsVisible() || clear.IsVisible() || onMap.IsVisible());
    camera.SeeOnly({"Map"});
    EXPECT_EQ(Painted().size(), 1U);
    EXPECT_TRUE(onMap.IsVisible());
}

TEST_F(DrawTest, MasksCutSpritesAtTheirEdges) {
    AddCamera();
    auto& mask = scene.Create("mask").Add<SpriteMask>(Vector2{4, 4});
    mask.transform.SetPosition({4, 4});
    // Adds up the areas of the quads by the shoelace formula, which is positive here because the
    // corners run clockwise. Summing makes the result independent of how many pieces a cut leaves.
    const auto area = [&] {
        float sum = 0;
        for (const Quad& quad : scene.Paint().at(0).quads.Quads()) {
            for (std::size_t corner = 0; corner < 4; ++corner) {
                const Vector2 a = quad[corner].position;
                const Vector2 b = quad[(corner + 1) % 4].position;
                sum += (b.x * a.y - a.x * b.y) / 2;
                // The sprite spans x from 2 to 6, so a corner at x = 3 must show the picture at
                // 0.25. A cut has to move the texture coordinate along with the corner, or the
                // picture would be squeezed.
                EXPECT_NEAR(quad[corner].texture.x, (a.x - 2) / 4, 1e-5);
            }
        }
        return sum;
    };
    // The sprite covers heights from 1 to 5 and the mask those from 2 to 6, with the same width of
    // 4. They share 4 * 3 = 12 and leave 4 * 1 = 4 outside.
    SpriteRenderer& sprite = AddSprite(white, {4, 3}, 4);
    EXPECT_NEAR(area(), 16, 1e-4);
    sprite.ShowInside(mask);
    EXPECT_NEAR(area(), 12, 1e-4);
    sprite.ShowOutside(mask);
    EXPECT_NEAR(area(), 4, 1e-4);
    // The smaller mask lies wholly within the sprite, so a hole of 4 is cut out of 16.
    mask.size = {2, 2};
    EXPECT_NEAR(area(), 12, 1e-4);
    // An inactive mask cuts nothing, even for a sprite that is still bound to it.
    mask.object.SetActive(false);
    EXPECT_NEAR(area(), 16, 1e-4);
}

TEST_F(DrawTest, CamerasTurnScreenPointsIntoWorldPointsAndBack) {
    Camera& camera = AddCamera();
    EXPECT_EQ(camera.ScreenToWorld({3, 2}), Vector2(3, 2));
    // The same 16 by 8 units now fill the upper right quarter of the screen, at half a pixel to a
    // unit. The world point (8, 4) therefore lies 4 and 2 pixels from the corner (8, 4), at (12,
    // 6).
    camera.SetPixelArea({8, 4, 8, 4});
    EXPECT_EQ(camera.ScreenToWorld({8, 4}), Vector2(0, 0));
    EXPECT_EQ(camera.WorldToScreen({8, 4}), Vector2(12, 6));
    EXPECT_EQ(camera.WorldToViewport({16, 8}), Vector2(1, 1));
    EXPECT_EQ(scene.MainCamera(), &camera);
}

TEST_F(DrawTest, PackedPicturesKeepTheirShapeAndNeverBleedIntoEachOther) {
    const auto filled = [](int width, int height, const Color& color) {
        return PicturePixels{width, height, std::vector<Pigment>(static_cast<std::size_t>(width * height), color)};
    };
    PicturePixels dot = filled(20, 10, CLEAR);
    dot.pixels[5 * 20 + 15] = GREEN;  // from the top left
    AtlasBuilder builder;
    // With two stored pixels to each pixel of the sprite, the picture of 10 by 10 counts as 5 by
    // 5.
    builder.Add({.name = "page/tile", .page = "page", .picture = filled(10, 10, RED), .pixelsPerPixel = 2});
    builder.Add({.name = "page/dot", .page = "page", .picture = dot, .pivot = {0, 0}});
    builder.Add({.name = "page/rope", .page = "page", .picture = filled(8, 4, BLUE), .repeats = true});
    const TemporaryFolder folder;
    builder.Write(folder.Path());
    scene.sprites.Load(folder.Path());

    const SpritePtr tile = scene.sprites.Find("page/tile");
    EXPECT_EQ(tile->pixels, Vector2(5, 5));
    EXPECT_EQ(tile->visible, (Rectangle{0, 0, 1, 1}));
    const std::vector<Pigment> page = tile->texture->ReadStored();
    // Looks up a pixel of the page by texture coordinates. These count from the bottom, the stored
    // rows from the top, hence 1 - y.
    const auto at = [&](float x, float y) {
        const auto column = static_cast<std::size_t>(x * static_cast<float>(tile->texture->Width()));
        const auto row = static_cast<std::size_t>((1 - y) * static_cast<float>(tile->texture->Height()));
        return page.at(row * static_cast<std::size_t>(tile->texture->Width()) + column);
    };
    // In the copy of a quarter of its size, four by four pixels become one.
    constexpr float SIDE = 4;
    const Vector2 size{static_cast<float>(tile->texture->Width()), static_cast<float>(tile->texture->Height())};
    const Vector2 low = tile->part.Min() * size / SIDE;
    const Vector2 high = tile->part.Max() * size / SIDE;
    // Rounds outwards to whole blocks of four and expects red in all of them, border included. A
    // tile from pixel 5 to 15 would be checked from 4 up to 16, since a neighbour's pixel inside a
    // shared block would tint the small copy.
    for (float y = std::floor(low.y) * SIDE; y < std::ceil(high.y) * SIDE; ++y) {
        for (float x = std::floor(low.x) * SIDE; x < std::ceil(high.x) * SIDE; ++x)
            ASSERT_EQ(at((x + 0.5F) / size.x, (y + 0.5F) / size.y), RED) << x << ' ' << y;
    }

    // Of a picture that is nearly empty, only the rest and a soft edge are kept.
    const SpritePtr green = scene.sprites.Find("page/dot");
    EXPECT_EQ(green->texture, tile->texture);
    // The dot is in column 15, and one pixel is kept around it: columns 14 to 16 of 20. Its row is
    // the fifth from the bottom, so the kept rows begin 3 above the bottom edge.
    EXPECT_FLOAT_EQ(green->visible.x, 14.0F / 20);
    EXPECT_FLOAT_EQ(green->visible.y, 3.0F / 10);
    EXPECT_FLOAT_EQ(green->visible.width, 3.0F / 20);
    EXPECT_EQ(at(green->part.Centre().x, green->part.Centre().y), GREEN);

    EXPECT_TRUE(scene.sprites.Find("page/rope")->texture->GetOptions().repeats);
    EXPECT_EQ(logger.Text(), "");
    // A missing name yields a sprite without a texture, not a null pointer, and is reported in the
    // log.
    EXPECT_FALSE(scene.sprites.Find("page/cloud")->texture);
    EXPECT_EQ(logger.Text(), "ERROR SpriteIndex: there is no picture 'page/cloud'\n");
}

/// Draws off screen, and reads the pixels.
struct PixelTest : DrawTest {
    void Draw() {
        // One frame of the scene has to pass before the picture is taken. The old pixels are
        // dropped first, so that At() cannot answer from an earlier frame if saving or reading
        // throws.
        Frames(1);
        pixels.clear();
        window.SavePng(folder / "frame.png");
        const PicturePixels picture = ReadPicture(ReadFile(folder / "frame.png"));
        pixels = picture.pixels;
        window.Present();
        EXPECT_EQ(logger.Text(), "");
    }
    /// From the bottom left.
    Pigment At(int x, int y) const { return pixels.at(static_cast<std::size_t>((7 - y) * 16 + x)); }

    TemporaryFolder folder;
    // The scene belongs to a base class, so it exists before the window and outlives it.
    Window window{scene, "Test", Window::Place::OFF_SCREEN};
    std::vector<Pigment> pixels;
};

TEST_F(PixelTest, WhatSomebodyElseHasSentIsSeenAsSoonAsItWasRead) {
    WritePng(folder / "green.png", 2, 2, std::vector<Pigment>(4, GREEN));
    std::string picture = ReadFile(folder / "green.png");
    AddCamera();
    // The texture is there at once, before its picture has been read, so the sprite gets its size
    // by hand.
    const auto show = [&](float x) {
        Sprite sprite;
        sprite.texture = MakeForeignTexture(picture);
        ASSERT_TRUE(sprite.texture);
        sprite.pixels = {2, 2};
        AddSprite(std::make_shared<const Sprite>(std::move(sprite)), {x, 2}, 2);
    };
    show(2);
    // Flips a bit in the data of the chunk, which then no longer fits its checksum. The header
    // stays whole, so a texture is still made, and the failure shows only when the picture is
    // read.
    picture[picture.find("IDAT") + 8] ^= 1;  // one that cannot be read after all
    show(6);
    Draw();
    // Reading may take several frames. The number of tries is limited, so that a picture that
    // never arrives fails the test instead of hanging it.
    for (int tries = 0; tries < 1000 && At(2, 2) != Pigment(GREEN); ++tries) {
        usleep(1000);
        Draw();
    }
    EXPECT_EQ(At(2, 2), Pigment(GREEN));
    // The broken picture leaves the background as it is, and Draw() has checked that nothing was
    // logged about it.
    EXPECT_EQ(At(6, 2), Pigment(BLACK));
}

TEST(ForeignPictureTest, OnlySmallOnesOfTwoKindsAreTaken) {
    // Builds the start of a PNG with a height of 1, taking the lower two bytes of the width. The
    // lengths are given because the strings contain zeros, at which they would otherwise end.
    const auto png = [](const std::string& width) {
        return "\x89PNG\r\n\x1a\n" + std::string("\0\0\0\rIHDR\0\0", 10) + width +
               std::string("\0\0\0\1\b\6\0\0\0", 9) + "sum.";
    };
    // Builds the start of a progressive JPEG with a width of 1: a small segment to be skipped,
    // then the frame header with the height.
    const auto jpeg = [](const std::string& height) {
        return std::string("\xFF\xD8\xFF\xE0\0\4ab\xFF\xC2\0\x11\b", 13) + height + std::string("\0\1\3", 3);
    };
    // The marker that starts a scan. A progressive JPEG may have many of them, and each costs a
    // pass over the picture, so a small file can take long to decode.
    const std::string round = "\xFF\xDA";
    std::string rounds;
    for (int number = 0; number < 100; ++number)
        rounds += round;
    const struct {
        const char* name;
        std::string bytes;
        bool isTaken;
    } cases[] = {
        {"the largest PNG", png(std::string("\4\0", 2)), true},
        {"a larger one", png("\4\1"), false},
        {"one without width", png(std::string("\0\0", 2)), false},
        {"the largest JPEG", jpeg(std::string("\4\0", 2)) + round, true},
        {"a larger one", jpeg("\4\1") + round, false},
        {"one that takes for ever", jpeg(std::string("\4\0", 2)) + rounds, false},
        {"another kind", "GIF89a\1\0\1\0", false},
        {"nothing", "", false},
    };
    for (const auto& [name, bytes, isTaken] : cases)
        EXPECT_EQ(MakeForeignTexture(bytes) != nullptr, isTaken) << name;
}

TEST_F(PixelTest, PicturesStandUprightAndMixWithWhatLiesBehind) {
    AddCamera().background = BLUE;
    AddSprite(MakeSprite(2, 2, {RED, GREEN, BLUE, WHITE}), {2, 2}, 2);
    SpriteRenderer& flipped = AddSprite(MakeSprite(2, 2, {RED, GREEN, BLUE, WHITE}), {5, 2}, 2);
    flipped.flipX = true;
    // Half red over the blue background gives about 128 red and 127 blue.
    AddSprite(white, {8.5F, 1.5F}).color = {1, 0, 0, 0.5F};
    SpriteRenderer& glowing = AddSprite(white, {9.5F, 1.5F});
    glowing.color = RED;
    // A glowing sprite is added to what lies behind it: red on blue becomes magenta.
    glowing.glows = true;
    SpriteRenderer& flashing = AddSprite(MakeSprite(1, 1, {GREEN}), {10.5F, 1.5F});
    // The flash is added to the picture's own colour, so green and magenta make white.
    flashing.flash = {1, 0, 1, 1};
    SpriteRenderer& turned = AddSprite(MakeSprite(2, 1, {RED, GREEN}), {13, 2}, 2);
    // Turns anticlockwise, so the left half, red, ends up at the bottom.
    turned.transform.SetRotation(90);
    Draw();
    EXPECT_EQ(At(1, 2), RED);
    EXPECT_EQ(At(2, 2), GREEN);
    EXPECT_EQ(At(1, 1), BLUE);
    EXPECT_EQ(At(2, 1), WHITE);
    EXPECT_EQ(At(4, 2), GREEN);
    EXPECT_EQ(At(5, 1), BLUE);
    EXPECT_NEAR(At(8, 1).r, 128, 1);
    EXPECT_NEAR(At(8, 1).b, 127, 1);
    EXPECT_EQ(At(9, 1), Color(1, 0, 1, 1));
    EXPECT_EQ(At(10, 1), WHITE);
    EXPECT_EQ(At(13, 1), RED);
    EXPECT_EQ(At(13, 2), GREEN);
    EXPECT_EQ(At(0, 7), BLUE);
}

TEST_F(PixelTest, ACameraDrawsIntoATextureThatAnotherOneShows) {
    scene.layers.Set({"World", "Stage"});
    AddCamera().SeeOnly({"World"});
    Camera& second = AddCamera();
    second.SeeOnly({"Stage"});
    // The view of 16 by 8 units falls on 4 by 2 pixels, so each pixel stands for 4 by 4 units. The
    // sprite of 8 by 8 units at the left fills two of the four columns, red above green.
    second.target = Texture::MakeTarget(4, 2);
    second.background = CLEAR;
    AddSprite(MakeSprite(1, 2, {RED, GREEN}), {4, 4}, 8).SetLayer("Stage");

    Sprite shown;
    shown.texture = second.target;
    shown.pixels = {4, 2};
    shown.pixelsPerUnit = 1;
    // Without a size of its own the sprite takes that of its picture, 4 by 2 units, and covers x
    // from 2 to 6 and y from 3 to 5. Each pixel of the target then falls on one of the screen, and
    // the third column at x = 4 is empty.
    AddSprite(std::make_shared<const Sprite>(shown), {4, 4}).size.reset();
    Draw();
    EXPECT_EQ(At(2, 4), RED);
    EXPECT_EQ(At(3, 3), GREEN);
    EXPECT_EQ(At(4, 3), BLACK);  // the stage is transparent here
}

TEST_F(PixelTest, AGameThatNobodyCouldSeeSaysSo) {
    // Without a display, SDL would go on with a driver that shows nothing.
    unsetenv("SDL_VIDEODRIVER");
    try {
        const Window unseen(scene, "Test");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "There is no display to open a window on");
    }
}

/// A corner of the game's world with everything that can be drawn, after two seconds.
PicturePixels DrawVillage(const std::filesystem::path& file) {
    // A scene of its own for each call, so that nothing carries over from one picture to the next.
    TestScene test;
    Scene& scene = test.scene;
    scene.screen.Resize(640, 360);
    scene.layers.Set({"Ground", "Things", "Above"});
    scene.sprites.Load(std::filesystem::path(BUILD_FOLDER) / "data/Resources/Art");
    auto& camera = scene.Create("camera").Add<Camera>();
    // 360 pixels for 6 units make 60 to a unit, so the view is 640 / 60, or about 10.7 units,
    // wide.
    camera.halfHeight = 3;

    PlainTile grass(scene.sprites.Find("world/grass"));
    auto& ground = scene.Create("ground").Add<TileMap>();
    for (int y = -4; y <= 4; ++y) {
        for (int x = -6; x <= 6; ++x)
            ground.SetTile({x, y}, &grass);
    }
    ground.SetFlags({1, -1}, TILE_UNLOCKED);
    ground.SetColor({1, -1}, Color::Hex(0x9A9A9A));

    // The name serves both for the object and for finding its sprite.
    const auto add = [&scene](const char* name, Vector2 place) -> SpriteRenderer& {
        SceneObject& object = scene.Create(name);
        object.transform.SetPosition(place);
        auto& sprite = object.Add<SpriteRenderer>(name);
        sprite.SetLayer("Things");
        return sprite;
    };
    for (int x = -3; x <= 0; ++x)
        add("world/wall-stone", {static_cast<float>(x), 1});
    add("world/tree", {-2, 0.2F});
    add("world/tree", {3, 1.5F}).flipX = true;
    add("world/tree", {4.2F, 1}).adjustment = {.hue = -0.25F, .saturation = 0.3F};
    add("world/knight", {0, 0});
    add("world/knight", {1, 0}).flash = {1, 1, 1, 0.7F};
    add("world/knight", {2, 0}).color = {1, 1, 1, 0.4F};
    add("world/knight", {-3.5F, -1}).transform.SetRotation(30);
    SpriteRenderer& panel = add("interface/panel", {-3.3F, -2.2F});
    panel.size = Vector2{3, 1};
    panel.SetLayer("Above");

    auto& rope = scene.Create("rope").Add<Line>();
    rope.sprite = scene.sprites.Find("lines/rope");
    rope.points = {{0, -1}, {1.5F, -1.6F}, {3, -1}, {4.5F, -2}};
    rope.startWidth = rope.endWidth = 0.2F;
    rope.pictureLength = 0.4F;
    rope.SetLayer("Things");

    auto& sparks = scene.Create("sparks").Add<Particles>();
    sparks.transform.SetPosition({3, -2.6F});
    sparks.sprite = scene.sprites.Find("interface/panel");
    sparks.color = Color::Hex(0xFFAA33);
    sparks.colorOverLife = {{0, WHITE}, {1, CLEAR}};
    // Directions and sizes are ranges, so the values picked from them have to be the same in each
    // run for two pictures to match.
    sparks.direction = {60, 120};
    sparks.size = {0.1F, 0.3F};
    sparks.rate = 40;
    sparks.glows = true;
    sparks.SetLayer("Above");

    Window window(scene, "Village", Window::Place::OFF_SCREEN);
    test.Frames(40);
    window.SavePng(file);
    EXPECT_EQ(test.logger.Text(), "");
    return ReadPicture(ReadFile(file));
}

using PictureTest = OffScreenTest;

TEST_F(PictureTest, PagesAreReadAheadAsLongAsTheyAreNeeded) {
    TestScene test;
    test.scene.sprites.Load(BUILD_FOLDER "/data/Resources/Art");
    Window window(test.scene, "Pages", Window::Place::OFF_SCREEN);
    // Adds up the bytes of the needed pages: four for each pixel, and a third more for the smaller
    // copies. A page of 1024 by 1024 counts 5592405 bytes. The division is done page by page, and
    // its rounding matters because the sum is compared exactly.
    const auto memoryOf = [&](const std::function<bool(std::string_view)>& isNeeded) {
        std::size_t sum = 0;
        for (const SpriteIndex::Page& page : test.scene.sprites.Pages()) {
            const auto pixels = static_cast<std::size_t>(page.texture->Width() * page.texture->Height());
            if (isNeeded(page.name)) sum += pixels * 4 * 4 / 3;  // with the smaller copies
        }
        return sum;
    };
    const std::function<bool(std::string_view)> needs[] = {
        [](std::string_view page) { return !page.starts_with("close-"); },
        [](std::string_view page) { return page == "match" || page == "lands"; },
        [](std::string_view page) { return page == "match" || page == "scenes-road"; },
    };
    for (const auto& isNeeded : needs) {
        // What was begun for others is of no use any more.
        test.scene.sprites.Need([&](std::string_view page) { return !isNeeded(page); });
        window.Present();
        test.scene.sprites.Need(isNeeded);
        const std::size_t wanted = memoryOf(isNeeded);
        window.Present();
        // Waits for the exact amount: too little means that pages are still missing, too much that
        // unneeded ones are still held.
        for (int tries = 0; tries < 5000 && window.TextureMemory() != wanted; ++tries) {
            usleep(1000);
            window.Present();
        }
        EXPECT_EQ(window.TextureMemory(), wanted);
    }
    EXPECT_EQ(test.logger.Text(), "");
}

TEST_F(PictureTest, TheScreenMayGoDarkUnlessTheGameWantsItLit) {
    TestScene test;
    Application application;
    Window window(test.scene, "Light", Window::Place::OFF_SCREEN);
    // Turns the wish on and off again, to check both changes. The window passes it on to SDL in
    // TakeEvents(), so the question to SDL has to come after that call.
    for (const bool staysOn : {false, true, false}) {
        test.scene.System<ScreenLight>().staysOn = staysOn;
        window.TakeEvents(application);
        EXPECT_EQ(SDL_IsScreenSaverEnabled() == SDL_FALSE, staysOn);
    }
}

TEST_F(PictureTest, AWholeScenePaintsTheSamePictureEveryTime) {
    const std::filesystem::path folder = std::filesystem::path(BUILD_FOLDER) / "pictures";
    std::filesystem::create_directories(folder);
    const PicturePixels first = DrawVillage(folder / "village.png");
    const PicturePixels second = DrawVillage(folder / "village-again.png");
    // Keeps two empty pictures from passing as equal.
    EXPECT_EQ(first.width, 640);
    EXPECT_TRUE(first.pixels == second.pixels);
}

}  // namespace
}  // namespace zandrel
