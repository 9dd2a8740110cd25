/*
 * Draws a map as a picture with numbered edges and a key that counts the objects of each kind.
 * DrawMap counts first, because the constructor of MapPicture needs the height of the key to size
 * the sheet; the constructor then paints the grass, the ground and the objects. Looks, ruler and
 * key are added afterwards. Objects and labels on the map are placed through PlaceOf, which turns
 * cells, counted from the middle with y upwards, into pixels counted from the top left.
 */
#include "authoring/MapPicture.h"

#include <algorithm>
#include <map>

#include "core/KindTable.h"
#include "protocol/CastleTemplate.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {
namespace {

constexpr int CELL = MapPicture::CELL;
constexpr int KEY_WIDTH = 330;
// Pixels from one row of the key to the next. DrawMap multiplies it by the number of kinds to
// learn how high the key will be.
constexpr int KEY_ROW = 22;
constexpr int RULER = 5;  // cells from one number to the next
constexpr double TEXT = 13;
// The lowest six bits of a decoration, the field that "look=" fills in a legend. Of 1157 they
// leave 5.
constexpr int LOOK_BITS = 0x3F;

constexpr Colour GRASS{134, 178, 94};
constexpr Colour INK{40, 40, 48};
constexpr Colour WHITE{255, 255, 255};
constexpr Colour PAPER{250, 248, 240};
constexpr Colour RED{214, 64, 58};
constexpr Colour BLUE{58, 110, 214};

constexpr Colour COMMON{236, 236, 236};
constexpr Colour RARE{92, 156, 240};
constexpr Colour EPIC{176, 96, 222};
constexpr Colour LEGENDARY{248, 180, 44};

// The order matters: IsGround takes everything up to WAVES for ground, so a new kind of ground
// belongs before or in place of WAVES, and any other shape after it.
enum class Shape { GROUND, BLADES, WAVES, BLOCK, BOX, DISC, DIAMOND, FLAG, DOOR, CROSS };

struct Look {
    Shape shape = Shape::DISC;
    Colour colour{224, 88, 196};  // kinds without a row stand out
};

// The shape chosen here also settles when a kind is painted: one with a ground shape goes below
// all others, and DrawLooks writes no number on it.
constexpr KindRow<ObjectType, Look> LOOK_ROWS[] = {
    {ObjectType::REGULAR_GRASS, {Shape::GROUND, GRASS.Shade(1.15)}},
    {ObjectType::TALL_GRASS, {Shape::BLADES, {84, 138, 62}}},
    {ObjectType::WATER, {Shape::WAVES, {86, 158, 208}}},
    {ObjectType::ROAD, {Shape::GROUND, {212, 184, 134}}},
    {ObjectType::CASTLE_FLOOR, {Shape::GROUND, {186, 176, 166}}},
    {ObjectType::NO_BUILD_BLUE, {Shape::GROUND, {160, 180, 190}}},
    {ObjectType::NO_BUILD_RED, {Shape::GROUND, {196, 168, 140}}},
    {ObjectType::WALL, {Shape::BLOCK, {108, 100, 104}}},
    {ObjectType::STRONG_WALL, {Shape::BLOCK, {62, 58, 72}}},
    {ObjectType::DOOR_BLOCKER, {Shape::DOOR, {150, 92, 44}}},
    {ObjectType::TREE, {Shape::DISC, {38, 96, 48}}},
    {ObjectType::ROCK, {Shape::DISC, {142, 142, 150}}},
    {ObjectType::LOOT, {Shape::DIAMOND, {250, 214, 70}}},
    {ObjectType::GOLDMINE, {Shape::BOX, {232, 186, 40}}},
    {ObjectType::MAIN_TOWER, {Shape::BLOCK, {120, 70, 130}}},
    {ObjectType::TURRET, {Shape::BOX, {190, 80, 60}}},
    {ObjectType::EXPLODING_BARREL, {Shape::DISC, {222, 92, 40}}},
    {ObjectType::DECORATION_TILE_BLOCKER, {Shape::BOX, {164, 116, 76}}},
    {ObjectType::DECORATION_TILE_BLOCKER_2X1, {Shape::BOX, {150, 104, 70}}},
    {ObjectType::DECORATION_TILE_BLOCKER_2X2, {Shape::BOX, {136, 92, 64}}},
    {ObjectType::DECORATION_NON_BLOCKER, {Shape::CROSS, {164, 116, 76}}},
    {ObjectType::DECORATION_BREAKABLE, {Shape::DISC, {204, 132, 84}}},
    {ObjectType::DROPPED_ITEM, {Shape::DIAMOND, {248, 248, 180}}},
    {ObjectType::DROPPED_ITEM_COMMON, {Shape::DIAMOND, COMMON}},
    {ObjectType::DROPPED_ITEM_RARE, {Shape::DIAMOND, RARE}},
    {ObjectType::DROPPED_ITEM_EPIC, {Shape::DIAMOND, EPIC}},
    {ObjectType::DROPPED_ITEM_LEGENDARY, {Shape::DIAMOND, LEGENDARY}},
    {ObjectType::INGAME_CHEST_COMMON, {Shape::BOX, COMMON}},
    {ObjectType::INGAME_CHEST_RARE, {Shape::BOX, RARE}},
    {ObjectType::INGAME_CHEST_EPIC, {Shape::BOX, EPIC}},
    {ObjectType::INGAME_CHEST_LEGENDARY, {Shape::BOX, LEGENDARY}},
    {ObjectType::INGAME_CHEST_AIRDROP, {Shape::BOX, {120, 232, 210}}},
    {ObjectType::RED_TEAM_SPAWN, {Shape::FLAG, RED}},
    {ObjectType::BLUE_TEAM_SPAWN, {Shape::FLAG, BLUE}},
    {ObjectType::TEMPLATE_PLACEMENT, {Shape::CROSS, {240, 60, 200}}},
    {ObjectType::DEFENSE_CRYSTAL, {Shape::DIAMOND, {90, 230, 240}}},
    {ObjectType::DEFENSE_SPAWNER, {Shape::CROSS, {150, 40, 170}}},
};
constexpr KindTable<LOOK_ROWS> LOOKS;

// Left and top are the pixels of the upper left corner, and the size is in cells. Ground and
// blocks fill their area to the edge, so that neighbours join into one surface; boxes, discs and
// diamonds leave some of what lies below in sight.
void DrawObject(Picture& picture, int left, int top, CellSize size, const Look& look) {
    const int width = size.width * CELL;
    const int height = size.height * CELL;
    const Picture::Point middle{left + width / 2.0, top + height / 2.0};
    // The shorter side decides, so a disc or diamond on an oblong area stays inside it.
    const double radius = std::min(width, height) / 2.0;
    const Colour dark = look.colour.Shade(0.55);
    const Colour light = look.colour.Shade(1.35);
    switch (look.shape) {
        case Shape::GROUND:
            picture.Rectangle(left, top, width, height, look.colour);
            break;
        case Shape::BLADES:
            picture.Rectangle(left, top, width, height, look.colour);
            // Steps of five make x odd and even by turns, which staggers the blades: x = 1 starts
            // 7 pixels down, x = 6 only 3, x = 11 again 7.
            for (int x = 1; x < width; x += 5)
                picture.Rectangle(left + x, top + 3 + x % 2 * 4, 2, 7, light);
            break;
        case Shape::WAVES:
            picture.Rectangle(left, top, width, height, look.colour);
            picture.Rectangle(left + 2, top + 4, 6, 1, light);
            picture.Rectangle(left + 8, top + 11, 6, 1, light);
            break;
        case Shape::BLOCK:
            picture.Rectangle(left, top, width, height, look.colour);
            picture.Rectangle(left, top, width, 3, light);
            picture.Rectangle(left, top + height - 2, width, 2, dark);
            break;
        case Shape::BOX:
            // The dark box is two pixels larger on each side than the coloured one that covers it,
            // which leaves a rim. Discs and diamonds get theirs in the same way.
            picture.Rectangle(left + 2, top + 2, width - 4, height - 4, dark);
            picture.Rectangle(left + 4, top + 4, width - 8, height - 8, look.colour);
            break;
        case Shape::DISC:
            picture.Disc(middle, radius - 1, dark);
            picture.Disc(middle, radius - 2.5, look.colour);
            picture.Disc({middle.x - 2, middle.y - 2}, radius / 4, light);
            break;
        case Shape::DIAMOND:
            picture.Diamond(middle, radius, dark);
            picture.Diamond(middle, radius - 2.5, look.colour);
            break;
        case Shape::FLAG:
            picture.Rectangle(left + 4, top + 1, 2, height - 2, INK);
            picture.Rectangle(left + 6, top + 1, 8, 7, look.colour);
            break;
        case Shape::DOOR:
            picture.Rectangle(left, top, width, height, look.colour);
            picture.Rectangle(left + 3, top + 3, width - 6, height - 6, light);
            picture.Disc({left + width - 5.0, middle.y}, 1.5, INK);
            break;
        case Shape::CROSS:
            picture.Rectangle(left + 2, middle.y - 2, width - 4, 4, look.colour);
            picture.Rectangle(middle.x - 2, top + 2, 4, height - 4, look.colour);
            break;
    }
}

bool IsGround(ObjectType type) {
    return LOOKS[type].shape <= Shape::WAVES;
}

/// Numbers the columns and rows along the edges, as the compiler names cells.
void DrawRuler(MapPicture& drawn, const CastleTemplate& map) {
    const int east = map.width / 2;
    const int north = map.height / 2;
    // Dividing and multiplying again rounds to a multiple of RULER, so that 0 is among the
    // numbers. A map 33 cells wide has 16 to the east, and the numbers run from -15 to 15.
    for (int x = -(east / RULER) * RULER; x <= east; x += RULER) {
        // The middle of the northernmost row is at north, its edge half a cell further, so this
        // lies in the margin 0.7 cells above the map.
        const Picture::Point edge = drawn.PlaceOf(x, north + 1.2);
        drawn.picture.Text(edge, std::to_string(x), TEXT, INK, Picture::Align::CENTRE);
    }
    for (int y = -(north / RULER) * RULER; y <= north; y += RULER) {
        const Picture::Point edge = drawn.PlaceOf(-east - 0.9, y);
        drawn.picture.Text(edge, std::to_string(y), TEXT, INK, Picture::Align::RIGHT);
    }
}

/// Which of its pictures each decoration shows.
void DrawLooks(MapPicture& drawn, const CastleTemplate& map) {
    for (const SimpleObjectState& object : map.castleObjects) {
        const int look = object.decoration & LOOK_BITS;
        // Look 0 gets no number, which keeps the picture readable where nothing special was
        // chosen.
        if (look == 0 || IsGround(object.objectType)) continue;
        const CellSize size = CellsCovered(object.objectType);
        // An object's position is the middle of its south-western cell, so the middle of the whole
        // lies half of the remaining cells further: one that is 2 wide at x = 4 is labelled at
        // 4.5.
        const Picture::Point middle =
            drawn.PlaceOf(object.x + (size.width - 1) / 2.0, object.y + (size.height - 1) / 2.0);
        drawn.picture.Text(middle, std::to_string(look), 10, WHITE, Picture::Align::CENTRE);
    }
}

// Expects the counts sorted by kind, as the map keeps them, and draws one row for each. Every
// sample takes a single cell, however large the object is on the map, since the rows have no room
// for more.
void DrawKey(Picture& picture, const std::map<ObjectType, int>& counts, int left) {
    int top = MapPicture::MARGIN;
    for (const auto& [type, count] : counts) {
        const double middle = top + CELL / 2.0;
        DrawObject(picture, left, top, {1, 1}, LOOKS[type]);
        picture.Text({left + 4.0 * CELL, middle}, std::to_string(count), TEXT, INK, Picture::Align::RIGHT);
        picture.Text({left + 5.0 * CELL, middle}, Declared(type), TEXT, INK);
        top += KEY_ROW;
    }
}

}  // namespace

MapPicture::MapPicture(const CastleTemplate& map, int keyWidth, int keyHeight)
    : picture(map.width * CELL + 2 * MARGIN + keyWidth, std::max(map.height * CELL, keyHeight) + 2 * MARGIN, PAPER),
      middleX(MARGIN + (map.width / 2 + 0.5) * CELL),
      middleY(MARGIN + (map.height / 2 + 0.5) * CELL) {
    picture.Rectangle(MARGIN, MARGIN, map.width * CELL, map.height * CELL, GRASS);
    // Two passes, ground first, so that ground listed after an object does not cover it. Within a
    // pass the later object of the list lies on top.
    for (const bool ground : {true, false}) {
        for (const SimpleObjectState& object : map.castleObjects) {
            if (IsGround(object.objectType) != ground) continue;
            const CellSize size = CellsCovered(object.objectType);
            // Cells reach half a cell around their middle, and y grows northwards, so the upper
            // left corner takes the height too. An object of 2 by 2 at (3, 4) has it at (2.5,
            // 5.5).
            const Picture::Point corner = PlaceOf(object.x - 0.5, object.y + size.height - 0.5);
            DrawObject(picture, static_cast<int>(corner.x), static_cast<int>(corner.y), size, LOOKS[object.objectType]);
        }
    }
}

// Whole numbers give the middle of a cell, halves its edges. The minus turns y around, since
// pixels count downwards.
Picture::Point MapPicture::PlaceOf(double x, double y) const {
    return {middleX + x * CELL, middleY - y * CELL};
}

Picture DrawMap(const CastleTemplate& map) {
    std::map<ObjectType, int> counts;
    for (const SimpleObjectState& object : map.castleObjects)
        ++counts[object.objectType];
    // Each kind needs one row, however many objects it has: 20 kinds ask for 440 pixels.
    MapPicture drawn(map, KEY_WIDTH, static_cast<int>(counts.size()) * KEY_ROW);
    DrawLooks(drawn, map);
    DrawRuler(drawn, map);
    // The key begins behind the map and both its margins, in the strip by which KEY_WIDTH widened
    // the sheet.
    DrawKey(drawn.picture, counts, map.width * CELL + 2 * MapPicture::MARGIN);
    // A member of a local object is not moved by itself on return; without the move the whole
    // picture would be copied.
    return std::move(drawn.picture);
}

}  // namespace zandrel
