/*
 * Sets tiles in a map and reads back the pictures, colours, children and quads that come of it.
 * The fixture gives each test a scene with one map and a tile that picks its sprite by its
 * neighbours, so a refresh left out shows as a wrong name in a row. The tile answers the map's
 * queries, and the map keeps the answers until the cell is refreshed. Tests that paint add a
 * camera first and read the quads of the first view.
 */
#include <gtest/gtest.h>
#include <limits>
#include <string>

#include "TestScene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/TileMap.h"
#include "engine/draw/View.h"
#include "engine/scene/Template.h"

namespace zandrel {
namespace {

SpritePtr MakeSprite(const char* name) {
    Sprite sprite;
    sprite.name = name;
    sprite.texture = Texture::Make(1, 1);
    sprite.pixels = {64, 64};
    return std::make_shared<const Sprite>(std::move(sprite));
}

/// Shows how many neighbours of its kind it has to the left and right, and refreshes those when it comes or goes.
struct WallTile : Tile {
    // The cell itself is among the three, or its own sprite would never be asked for. RefreshCell
    // must lead to Query and not back to Refresh, or this would never end.
    void Refresh(Cell cell, TileMap& map) override {
        for (int x = -1; x <= 1; ++x)
            map.RefreshCell(cell + Cell{x, 0});
    }
    void Query(Cell cell, const TileMap& map, TileData& data) override {
        ++queries;
        // Each comparison counts as 0 or 1, so the sum is an index from 0 to 2 into the sprites.
        // Comparing with this leaves out empty cells and other tiles.
        const int neighbours = (map.TileAt(cell + Cell{-1, 0}) == this) + (map.TileAt(cell + Cell{1, 0}) == this);
        data.sprite = sprites[neighbours];
        data.color = ownColor;
        data.flags = flags;
    }

    SpritePtr sprites[3] = {MakeSprite("alone"), MakeSprite("end"), MakeSprite("middle")};
    std::optional<Color> ownColor;
    int flags = TILE_UNLOCKED;
    int queries = 0;
};

struct TileMapTest : testing::Test, TestScene {
    TileMap& map = scene.Create("map").Add<TileMap>();
    WallTile wall;

    std::string Row(int from, int to) const {
        std::string names;
        for (int x = from; x <= to; ++x)
            names += (map.SpriteAt({x, 0}) ? map.SpriteAt({x, 0})->name : "-") + " ";
        return names;
    }
};

TEST_F(TileMapTest, ATileThatComesOrGoesRefreshesItsNeighbours) {
    // The middle comes last: 0 and 2 stand alone until 1 joins them, so both must be refreshed by
    // a tile that is not theirs.
    for (const int x : {0, 2, 1})
        map.SetTile({x, 0}, &wall);
    EXPECT_EQ(Row(-1, 3), "- end middle end - ");
    map.SetTile({1, 0}, nullptr);
    EXPECT_EQ(Row(-1, 3), "- alone - alone - ");
    EXPECT_EQ(map.Used(), (CellArea{{0, 0}, 3, 1}));
    const int before = wall.queries;
    map.RefreshAll();
    // Tiles are left at 0 and 2, which do not touch, so each is asked once.
    EXPECT_EQ(wall.queries, before + 2);
    map.Clear();
    EXPECT_EQ(map.TileAt({0, 0}), nullptr);
    map.SetTile({0, 0}, &wall);
    // The lowest int also tries the arithmetic of the map's new extent, which could overflow. A
    // refused cell must leave the map as it was, which the tile set next to the old one shows.
    for (const Cell beyond : {Cell{10000, 0}, Cell{std::numeric_limits<int>::min(), 0}}) {
        EXPECT_THROW(map.SetTile(beyond, &wall), std::length_error);
    }
    map.SetTile({1, 0}, &wall);
    EXPECT_EQ(Row(0, 1), "end end ");
}

TEST_F(TileMapTest, OnlyAnAnswerWithAColourReplacesWhatACellWasGiven) {
    const Color fog{0.5F, 0.5F, 0.5F, 1};
    map.SetTile({0, 0}, &wall);
    map.SetColor({0, 0}, fog);
    map.SetTile({1, 0}, &wall);  // refreshes the first one
    EXPECT_EQ(map.ColorAt({0, 0}), fog);
    // Until here the answer held no colour, so the fog survived each refresh. Now it holds one,
    // along with a lock that makes SetColor do nothing until the flags are cleared.
    wall.ownColor = BLACK;
    wall.flags = TILE_LOCKS_COLOR;
    map.RefreshCell({0, 0});
    EXPECT_EQ(map.ColorAt({0, 0}), BLACK);
    map.SetColor({0, 0}, fog);
    EXPECT_EQ(map.ColorAt({0, 0}), BLACK);
    map.SetFlags({0, 0}, TILE_UNLOCKED);
    map.SetColor({0, 0}, fog);
    EXPECT_EQ(map.ColorAt({0, 0}), fog);
    // A cell without a tile takes no colour and reads as white.
    map.SetColor({5, 5}, fog);
    EXPECT_EQ(map.ColorAt({5, 5}), WHITE);
}

TEST_F(TileMapTest, AMapGrowsInEveryDirectionWithoutLosingACell) {
    // Outwards in a square spiral.
    Cell cell;
    Cell step{1, 0};
    int length = 1;
    for (int side = 0; side < 60; ++side) {
        for (int walked = 0; walked < length; ++walked) {
            map.SetTile(cell, &wall);
            map.SetColor(cell, Color{static_cast<float>(cell.x), static_cast<float>(cell.y), 0, 1});
            cell = cell + step;
        }
        step = {-step.y, step.x};
        // The length grows after every second side: 1, 1, 2, 2, 3, 3 and so on. Sixty sides make 2
        // * (1 + ... + 30) = 930 cells, a full rectangle of 31 by 30 without holes.
        length += side % 2;
    }
    const CellArea& used = map.Used();
    int right = 0;
    for (int y = used.origin.y; y < used.origin.y + used.height; ++y) {
        for (int x = used.origin.x; x < used.origin.x + used.width; ++x) {
            const Color color = map.ColorAt({x, y});
            // A cell's colour holds its own coordinates, so one that lands elsewhere when the map
            // grows is not counted. Blue is 0 to tell it from the white of an untouched cell.
            right += color.r == static_cast<float>(x) && color.g == static_cast<float>(y) && color.b == 0;
        }
    }
    EXPECT_EQ(right, used.width * used.height);
}

TEST_F(TileMapTest, CellsLieAroundWholeNumbers) {
    map.transform.SetPosition({10, 0});
    EXPECT_EQ(map.CellOf({10.4F, -0.4F}), (Cell{0, 0}));
    // Relative to the map this is (-1.4, 2.6), which rounds to (-1, 3). Cutting off the fraction
    // would give (-1, 2).
    EXPECT_EQ(map.CellOf({8.6F, 2.6F}), (Cell{-1, 3}));
    EXPECT_EQ(map.CentreOf({-1, 3}), Vector2(9, 3));
}

TEST_F(TileMapTest, OnlyCellsThatShowSomethingInTheViewAreDrawn) {
    SceneObject& eye = scene.Create("camera");
    auto& camera = eye.Add<Camera>();
    camera.halfHeight = 2;
    PlainTile grass(MakeSprite("grass"));
    PlainTile nothing;
    for (int y = -20; y < 20; ++y) {
        for (int x = -20; x < 20; ++x)
            map.SetTile({x, y}, y == 0 ? &nothing : &grass);
    }
    scene.screen.Resize(100, 100);
    const std::size_t drawn = scene.Paint().at(0).quads.Quads().size();
    // The view is 4 by 4 units, which touches columns and rows -2 to 2. Row 0 has no sprite, so 5
    // by 4 must be drawn. The upper bound allows two more cells on each side.
    EXPECT_GE(drawn, 5U * 4U);
    EXPECT_LE(drawn, 9U * 8U);
}

TEST_F(TileMapTest, LowerCellsCoverTheTallPicturesAboveThem) {
    scene.Create("camera").Add<Camera>();
    PlainTile wall(MakeSprite("wall"));
    // Neither rising nor falling, so the order of setting cannot pass for the order of drawing,
    // which goes from the top row down.
    for (const int y : {1, -1, 0})
        map.SetTile({0, y}, &wall);
    const auto& quads = scene.Paint().at(0).quads.Quads();
    ASSERT_EQ(quads.size(), 3U);
    EXPECT_GT(quads[0][0].position.y, quads[1][0].position.y);
    EXPECT_GT(quads[1][0].position.y, quads[2][0].position.y);
}

TEST_F(TileMapTest, MovingTilesStandStillWithoutSpeed) {
    struct Water : PlainTile {
        std::optional<TileAnimation> QueryAnimation(Cell, const TileMap&) override {
            return TileAnimation{{MakeSprite("0"), MakeSprite("1"), MakeSprite("2")}, 4};
        }
    } water;
    scene.Create("camera").Add<Camera>();
    map.SetTile({0, 0}, &water);
    const auto first = scene.Paint().at(0).quads.TextureOf(0);
    Frames(1, 0.25);
    const auto second = scene.Paint().at(0).quads.TextureOf(0);
    EXPECT_NE(first, second);
    // The picture must stay where it stopped. Multiplying the whole time by the speed would throw
    // it back to the first one.
    map.animationSpeed = 0;
    Frames(1, 0.25);
    EXPECT_EQ(scene.Paint().at(0).quads.TextureOf(0), second);
}

TEST_F(TileMapTest, AnObjectStandsInItsCellAsLongAsTheTileDoes) {
    // Static because a local class cannot use the function's other variables, and because the tile
    // hands out its address.
    static const Template TORCH{"Torch", [](SceneObject&) {}};
    struct TorchTile : PlainTile {
        void Query(Cell, const TileMap&, TileData& data) override { data.object = &TORCH; }
        void StartObject(Cell, const TileMap&, SceneObject& object) override { object.tag = "started"; }
    } torch;
    map.SetTile({2, 3}, &torch);
    // Asking again must not put a second object into the cell.
    map.RefreshAll();
    ASSERT_EQ(map.object.NumChildren(), 1U);
    EXPECT_EQ(map.object.ChildAt(0).transform.Position(), Vector3(2, 3));
    EXPECT_EQ(map.object.ChildAt(0).tag, "started");
    map.SetTile({2, 3}, nullptr);
    EXPECT_EQ(map.object.NumChildren(), 0U);
}

}  // namespace
}  // namespace zandrel
