#include "authoring/MapPicture.h"

#include <algorithm>
#include <map>

#include "authoring/MapSource.h"
#include "core/KindTable.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {
namespace {

constexpr int CELL = 16;  // pixels
constexpr int KEY_WIDTH = 330;
constexpr int KEY_ROW = 22;
constexpr int MARGIN = 40;
constexpr int RULER = 5;  // cells from one number to the next
constexpr int DIGIT_WIDTH = 8;
constexpr int LOOK_BITS = 0x3F;

constexpr Colour GRASS{134, 178, 94};
constexpr Colour INK{40, 40, 48};
constexpr Colour WHITE{255, 255, 255};
constexpr Colour RED{214, 64, 58};
constexpr Colour BLUE{58, 110, 214};

constexpr Colour COMMON{236, 236, 236};
constexpr Colour RARE{92, 156, 240};
constexpr Colour EPIC{176, 96, 222};
constexpr Colour LEGENDARY{248, 180, 44};

enum class Shape { GROUND, BLADES, WAVES, BLOCK, BOX, DISC, DIAMOND, FLAG, DOOR, CROSS };

struct Look {
    Shape shape = Shape::DISC;
    Colour colour{224, 88, 196};  // kinds without a row stand out
};

const KindTable<ObjectType, Look> LOOKS({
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
});

void DrawObject(Picture& picture, int left, int top, CellSize size, const Look& look) {
    const int width = size.width * CELL;
    const int height = size.height * CELL;
    const double middleX = left + width / 2.0;
    const double middleY = top + height / 2.0;
    const double radius = std::min(width, height) / 2.0;
    const Colour dark = look.colour.Shade(0.55);
    const Colour light = look.colour.Shade(1.35);
    switch (look.shape) {
        case Shape::GROUND:
            picture.Rectangle(left, top, width, height, look.colour);
            break;
        case Shape::BLADES:
            picture.Rectangle(left, top, width, height, look.colour);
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
            picture.Rectangle(left + 2, top + 2, width - 4, height - 4, dark);
            picture.Rectangle(left + 4, top + 4, width - 8, height - 8, look.colour);
            break;
        case Shape::DISC:
            picture.Disc(middleX, middleY, radius - 1, dark);
            picture.Disc(middleX, middleY, radius - 2.5, look.colour);
            picture.Disc(middleX - 2, middleY - 2, radius / 4, light);
            break;
        case Shape::DIAMOND:
            picture.Diamond(middleX, middleY, radius, dark);
            picture.Diamond(middleX, middleY, radius - 2.5, look.colour);
            break;
        case Shape::FLAG:
            picture.Rectangle(left + 4, top + 1, 2, height - 2, INK);
            picture.Rectangle(left + 6, top + 1, 8, 7, look.colour);
            break;
        case Shape::DOOR:
            picture.Rectangle(left, top, width, height, look.colour);
            picture.Rectangle(left + 3, top + 3, width - 6, height - 6, light);
            picture.Disc(left + width - 5.0, middleY, 1.5, INK);
            break;
        case Shape::CROSS:
            picture.Rectangle(left + 2, static_cast<int>(middleY) - 2, width - 4, 4, look.colour);
            picture.Rectangle(static_cast<int>(middleX) - 2, top + 2, 4, height - 4, look.colour);
            break;
    }
}

/// Which of its pictures a decoration shows.
void DrawLook(Picture& picture, int left, int top, CellSize size, int number) {
    if (number == 0) return;
    const std::string text = std::to_string(number);
    const int width = DIGIT_WIDTH * static_cast<int>(text.size());
    picture.Text(left + (size.width * CELL - width) / 2 + 1, top + size.height * CELL / 2 - 5, text, 2, WHITE);
}

bool IsGround(const Look& look) {
    return look.shape <= Shape::WAVES;
}

/// Numbers the columns and rows along the edges, as the compiler names cells.
void DrawRuler(Picture& picture, const MapSource& map) {
    const int half = DIGIT_WIDTH / 2;
    for (int x = -(map.width / 2 / RULER) * RULER; x <= map.width / 2; x += RULER) {
        const std::string number = std::to_string(x);
        const int middle = MARGIN + (x + map.width / 2) * CELL + CELL / 2;
        picture.Text(middle - half * static_cast<int>(number.size()), MARGIN / 2 - 5, number, 2, INK);
    }
    for (int y = -(map.height / 2 / RULER) * RULER; y <= map.height / 2; y += RULER) {
        picture.Text(4, MARGIN + (map.height / 2 - y) * CELL + 3, std::to_string(y), 2, INK);
    }
}

void DrawKey(Picture& picture, const std::map<ObjectType, int>& counts, int left) {
    int top = MARGIN;
    for (const auto& [type, count] : counts) {
        DrawObject(picture, left, top, {1, 1}, LOOKS[type]);
        picture.Text(left + 2 * CELL, top + 3, std::to_string(count), 2, INK);
        picture.Text(left + 5 * CELL, top + 3, Declared(type), 2, INK);
        top += KEY_ROW;
    }
}

}  // namespace

Picture DrawMap(const MapSource& map) {
    std::map<ObjectType, int> counts;
    for (const MapObject& object : map.objects)
        ++counts[object.objectType];
    const int width = map.width * CELL;
    const int height = map.height * CELL;
    const int keyHeight = static_cast<int>(counts.size()) * KEY_ROW;

    Picture picture(width + 2 * MARGIN + KEY_WIDTH, std::max(height, keyHeight) + 2 * MARGIN, {250, 248, 240});
    picture.Rectangle(MARGIN, MARGIN, width, height, GRASS);
    for (const bool ground : {true, false}) {
        for (const MapObject& object : map.objects) {
            const Look& look = LOOKS[object.objectType];
            if (IsGround(look) != ground) continue;
            const CellSize size = CellsCovered(object.objectType);
            const int column = object.x + (map.width - 1) / 2;
            const int row = (map.height - 1) / 2 - object.y - (size.height - 1);
            const int left = MARGIN + column * CELL;
            const int top = MARGIN + row * CELL;
            DrawObject(picture, left, top, size, look);
            if (!ground) DrawLook(picture, left, top, size, object.decoration & LOOK_BITS);
        }
    }
    DrawRuler(picture, map);
    DrawKey(picture, counts, width + 2 * MARGIN);
    return picture;
}

}  // namespace zandrel
