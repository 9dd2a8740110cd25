/*
 * Builds a small village out of three tile maps, water at the bottom, ground above it and things
 * on top, and lets the player turn land into ponds and back. Village reads its plan from rows of
 * signs and afterwards changes single cells of the ground on a click. Ground does the hard part:
 * it picks the picture for a corner from the four cells that meet there, so one changed cell
 * alters up to four pictures. Water lies beneath the whole plan and shows wherever the ground has
 * no picture.
 */
#include <array>
#include <string_view>

#include "Cards.h"
#include "Pages.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TileMap.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Looks.h"

namespace zandrel {
namespace {

/// Moves by itself: its pictures take turns.
class Water final : public PlainTile {
public:
    explicit Water(SpriteIndex& sprites) {
        waves.speed = 4;
        for (const char* wave : {"world/water-1", "world/water-2", "world/water-3", "world/water-4"})
            waves.sprites.push_back(sprites.Find(wave));
    }
    // The same waves for any cell, so the whole water moves in step.
    std::optional<TileAnimation> QueryAnimation(Cell, const TileMap&) override { return waves; }

private:
    TileAnimation waves;
};

/// Land, or a hole in it where the water is seen. Each picture lies on the corner where four cells meet and shows which
/// of them are land.
class Ground final : public Tile {
public:
    // Bit 0 is the cell to the upper right, bit 1 upper left, bit 2 lower left, bit 3 lower right.
    // So 0b0100 has land to the lower left alone, and 0b1110 all around except at the upper right.
    // With their turns the five pictures cover 15 of the 16 cases; 0, no land at all, stays empty
    // and lets the water through.
    Ground(SpriteIndex& sprites, bool land) : isLand(land) {
        AddShore(sprites.Find("world/shore-corner"), 0b0100);
        AddShore(sprites.Find("world/shore-side"), 0b1100);
        AddShore(sprites.Find("world/shore-two"), 0b0101);
        AddShore(sprites.Find("world/shore-bay"), 0b1110);
        AddShore(sprites.Find("world/grass"), 0b1111);
    }

    /// A cell has a part in the pictures on all its corners.
    void Refresh(Cell cell, TileMap& map) override {
        // The mirror image of the offsets in LandAround: a picture looks left and down from its
        // cell, so a changed cell is seen by the pictures to its right and above. If the two lists
        // disagreed, old shores would stay on screen.
        for (const Cell corner : {Cell{0, 0}, {1, 0}, {1, 1}, {0, 1}})
            map.RefreshCell(cell + corner);
    }
    // Depends on the neighbourhood and not on the tile's own kind, which is why land and pond both
    // carry the full table.
    void Query(Cell cell, const TileMap& map, TileData& data) override { data = looks[LandAround(cell, map)]; }

private:
    // The cells around a corner are bits, anticlockwise from the upper right.

    /// One drawing serves four corners, turned.
    void AddShore(const SpritePtr& sprite, unsigned land) {
        for (const float angle : {0.0F, 90.0F, 180.0F, 270.0F}) {
            // The first angle wins. Full land looks the same in all four turns and keeps angle 0,
            // and 0b0101 comes round again after two.
            if (!looks[land].sprite) looks[land] = {.sprite = sprite, .transform = Placement::Of({}, angle, {1, 1})};
            // A quarter turn anticlockwise moves each bit up by one, and the top bit comes back at
            // the bottom: 0b0100 becomes 0b1000, then 0b0001, then 0b0010.
            land = (land << 1U | land >> 3U) & 0b1111U;
        }
    }
    static unsigned LandAround(Cell cell, const TileMap& map) {
        unsigned land = 0;
        unsigned bit = 1;
        // In the order of the bits. The corner is the lower left one of the cell, so the cell
        // itself lies to its upper right.
        for (const Cell neighbour : {Cell{0, 0}, {-1, 0}, {-1, -1}, {0, -1}}) {
            // The cast isn't checked, so a map with Ground in it may hold no other kind of tile.
            // Village puts nothing but land and pond into it.
            const auto* ground = static_cast<const Ground*>(map.TileAt(cell + neighbour));
            // Cells without a tile count as land, so no shore is drawn along the rim of the map.
            // For a lone pond cell the result is 0b1110, the bay.
            if (!ground || ground->isLand) land |= bit;
            bit <<= 1U;
        }
        return land;
    }

    bool isLand;
    // Indexed by the bits of LandAround.
    std::array<TileData, 16> looks;
};

/// An object that stands in its cell as long as the tile does.
struct Plant final : Tile {
    // Keeps a reference, so the template must outlive the plant. TREE and PINE are constants of
    // the namespace and do.
    explicit Plant(const Template& grown) : model(grown) {}
    void Query(Cell, const TileMap&, TileData& data) override { data.object = &model; }

    const Template& model;
};

const Template TREE("Tree", [](SceneObject& tree) { tree.Add<SpriteRenderer>("world/tree").SetLayer("World"); });
const Template PINE("Pine", [](SceneObject& pine) { pine.Add<SpriteRenderer>("world/pine").SetLayer("World"); });

// The top row comes first. The signs are ~ for a pond, # for a wall, * for flowers, T for a tree
// and P for a pine; anything else is bare land.
constexpr std::array<std::string_view, 14> VILLAGE{
    "TPTTTPTTTTPTTTTPTTTTTTPTTTPT",  //
    "TTPTTTTPTTTTTTPTTTPTTTTTPTTT",  //
    "TPTP..*......P........T..TPT",  //
    "TTT....................P.TTT",  //
    "PTT..######..*....~~......TP",  //
    "TTP..#....#.....~~~~~~..*.PT",  //
    "TTT..#........~~~~~~~~~...TT",  //
    "TPT..####.#...~~~..~~~~...TT",  //
    "TTT.........*.~~~~~~~~~..TPT",  //
    "PTT...~~........~~~~~......T",  //
    "TTT.~~~~~.*.......~...P.##TT",  //
    "TPTT.~~~....T........TT.#TPT",  //
    "TTPTTTTTTPTTTTTPTTTTTTPTTTTT",  //
    "TPTTTPTTTTPTTTTTPTTTTTPTTTPT",  //
};

/// The player digs and fills ponds in it.
class Village final : public Component {
public:
    void OnCreated() override {
        waterMap.SetLayer("Ground");
        groundMap.SetLayer("Ground");
        groundMap.SetOrder(1);
        // Moves the pictures from the middle of their cells to the lower left corners, the place
        // LandAround works out its bits for.
        groundMap.anchor = {0, 0};
        thingMap.SetLayer("World");
        // Puts the plan around the origin: columns 0 to 27 become x from -14 to 13, and rows 0 to
        // 13 become y from 6 down to -7.
        for (int row = 0; row < static_cast<int>(VILLAGE.size()); ++row) {
            const std::string_view line = VILLAGE[static_cast<std::size_t>(row)];
            for (int column = 0; column < static_cast<int>(line.size()); ++column)
                Fill({column - 14, 6 - row}, line[static_cast<std::size_t>(column)]);
        }
    }

    void OnFrame() override {
        const Input& input = scene.input;
        // Clicks on the interface are left to it, so that turning a page doesn't dig a hole behind
        // the tab.
        if (!input.WentDown(MouseButton::LEFT) || scene.System<Interface>().IsOver(Touch::MOUSE)) return;
        const Cell cell = groundMap.CellOf(scene.MainCamera()->ScreenToWorld(input.MousePosition()));
        // Cells with a tree, a wall or flowers are left alone, so that none of them ends up
        // standing in a pond.
        if (!thingMap.TileAt(cell)) groundMap.SetTile(cell, groundMap.TileAt(cell) == &land ? &pond : &land);
    }

private:
    void Fill(Cell cell, char sign) {
        // Water goes under land as well, so digging later has to change the ground alone.
        waterMap.SetTile(cell, &water);
        groundMap.SetTile(cell, sign == '~' ? &pond : &land);
        if (sign == '#') thingMap.SetTile(cell, &wall);
        if (sign == '*') thingMap.SetTile(cell, &flowers);
        if (sign == 'T') thingMap.SetTile(cell, &tree);
        if (sign == 'P') thingMap.SetTile(cell, &pine);
    }

    // All cells share these few tiles. The maps hand back the very address they were given, which
    // the comparison in OnFrame builds on, so the tiles must stay where they are for as long as
    // the maps use them.
    Water water{scene.sprites};
    Ground land{scene.sprites, true};
    Ground pond{scene.sprites, false};
    PlainTile flowers{scene.sprites.Find("world/flowers")};
    PlainTile wall{scene.sprites.Find("world/wall-stone")};
    Plant tree{TREE};
    Plant pine{PINE};

    // Made as children of this object, which own the components; the members merely refer to them.
    TileMap& waterMap = object.Child("Water").Add<TileMap>();
    TileMap& groundMap = object.Child("Ground").Add<TileMap>();
    TileMap& thingMap = object.Child("Things").Add<TileMap>();
};

void AddHint(SceneObject& page, std::string_view text) {
    // The page itself lies in the world, so the hint needs a canvas to stay fixed to the screen
    // while the camera shows the village.
    auto& canvas = page.Child("Screen").Add<Canvas>();
    canvas.SetLayer("Interface");
    Image& panel = AddPanel(canvas.object, {460, 56});
    panel.rect.SetPlace({0.5F, 0}, {0, 52});
    AddLabel(panel.object, text, style::SMALL_SIZE);
}

}  // namespace

const Template TILES_PAGE("Tiles", [](SceneObject& page) {
    page.Add<Village>();
    for (const auto& [picture, place] : {std::pair("world/chest", Vector2{-8, 0.6F}),
                                         {"world/gold", {-7, 0.6F}},
                                         {"world/knight", {-3, -0.2F}},
                                         {"world/mage", {3.5F, -1.2F}},
                                         {"world/rock", {7, 3}},
                                         {"world/bush", {1.4F, 2.6F}},
                                         {"world/bush", {-1, -4.2F}}}) {
        AddSprite(page, picture, place).SetLayer("World");
    }
    AddHint(page, "Click the ground to dig ponds and to fill them");
});

}  // namespace zandrel
