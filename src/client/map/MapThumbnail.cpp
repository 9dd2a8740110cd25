/*
 * Paints a small picture of a map straight from its template, without a match being played on it.
 * The map's biome picks a palette, the ground is filled with grass, and each object that has a
 * colour then sets the pixel of its cell. FitInto is a separate step for whoever lays the finished
 * picture out.
 */
#include "client/map/MapThumbnail.h"

#include <algorithm>
#include <vector>

#include "MapSetData.pb.h"

#include "client/app/GameManager.h"
#include "engine/draw/Texture.h"
#include "protocol/CastleTemplate.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// The colours of a land, as its pictures have them.
struct LandColors {
    // The palettes below fill these fields by position, so a new order here has to be repeated in
    // each of them.
    Color grass;
    Color tallGrass;
    Color road;
    Color floor;
    Color water;
    Color tree;
    Color wall;
};

// A map without set data, or with a biome not listed here, gets the forest's colours. The palettes
// are static, so the returned reference stays valid after the call.
const LandColors& ColorsOf(const ::MapSetData::MapSetData* map) {
    static constexpr LandColors FOREST{Color::Hex(0x7CB350), Color::Hex(0x62AD45), Color::Hex(0xDCC08C),
                                       Color::Hex(0xD3AD78), Color::Hex(0x2FA9C9), Color::Hex(0x3F8F3F),
                                       Color::Hex(0xE0663F)};
    static constexpr LandColors LAVA{Color::Hex(0x6B5560), Color::Hex(0xD8573A), Color::Hex(0x8F7268),
                                     Color::Hex(0x7D6672), Color::Hex(0xFF7D22), Color::Hex(0x7C3A33),
                                     Color::Hex(0x474C6E)};
    static constexpr LandColors SNOW{Color::Hex(0xE3EFF7), Color::Hex(0x98CBD0), Color::Hex(0xCDD6DE),
                                     Color::Hex(0xC49F78), Color::Hex(0x74C6E6), Color::Hex(0x4A8F95),
                                     Color::Hex(0x4F7FC9)};
    static constexpr LandColors DESERT{Color::Hex(0xEFCB7C), Color::Hex(0xD8A63A), Color::Hex(0xE2A96B),
                                       Color::Hex(0xE3C08C), Color::Hex(0x2CB8B2), Color::Hex(0x7D8A2F),
                                       Color::Hex(0x2F9FA8)};
    switch (map ? map->biome() : ::MapSetData::FOREST) {
        case ::MapSetData::LAVA:
            return LAVA;
        case ::MapSetData::SNOW:
            return SNOW;
        case ::MapSetData::DESERT:
            return DESERT;
        default:
            return FOREST;
    }
}

/// None for what is too small to be seen from so high.
const Color* ColorOf(ObjectType type, const LandColors& land) {
    // Static, because their addresses are returned; the other results point into `land` and live
    // as long as it does.
    static constexpr Color TOWER = Color::Hex(0xFFF4E0);
    static constexpr Color GOLD = Color::Hex(0xFFC52E);
    switch (type) {
        case ObjectType::TALL_GRASS:
            return &land.tallGrass;
        case ObjectType::ROAD:
            return &land.road;
        case ObjectType::CASTLE_FLOOR:
            return &land.floor;
        case ObjectType::WATER:
            return &land.water;
        case ObjectType::TREE:
            return &land.tree;
        case ObjectType::WALL:
        case ObjectType::STRONG_WALL:
        case ObjectType::DOOR_BLOCKER:
            return &land.wall;
        case ObjectType::MAIN_TOWER:
        case ObjectType::DEFENSE_CRYSTAL:
            return &TOWER;
        case ObjectType::GOLDMINE:
            return &GOLD;
        default:
            return nullptr;
    }
}

}  // namespace

std::shared_ptr<Texture> TakeMapThumbnail(GameManager& hub, const std::string& mapFilename) {
    const std::unique_ptr<CastleTemplate> map = hub.LoadCastleTemplate(mapFilename);
    // A side of zero counts as no map, so callers have to expect null here as well as for a file
    // that did not load.
    if (!map || map->width == 0 || map->height == 0) return nullptr;
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    const LandColors& land = ColorsOf(configuration.GetMapSetDataByFilename(mapFilename));
    const int width = map->width;
    const int height = map->height;
    std::vector<Pigment> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), land.grass);
    // Where several objects share a cell, the last one with a colour wins, so the order in the
    // template matters.
    for (const SimpleObjectState& thing : map->castleObjects) {
        const Color* color = ColorOf(thing.objectType, land);
        // Objects are placed around the middle of the map, pixels from the upper left corner. On a
        // map of 10 by 10, x from -5 to 4 becomes column 0 to 9, and y = 4 becomes row 0 while y =
        // -5 becomes row 9. What lies beyond, such as x = 5, is dropped below.
        const int column = thing.x + width / 2;
        const int row = height - 1 - (thing.y + height / 2);  // the first one is the uppermost
        const bool isInside = column >= 0 && column < width && row >= 0 && row < height;
        if (color && isInside) pixels[static_cast<std::size_t>(row * width + column)] = *color;
    }
    // Without smoothing, the cells keep sharp edges when the picture is enlarged.
    auto picture = Texture::Make(width, height, {.smooth = false});
    picture->Write({0, 0, width, height}, pixels);
    return picture;
}

Vector2 FitInto(Vector2 room, const Texture& picture) {
    const Vector2 size{static_cast<float>(picture.Width()), static_cast<float>(picture.Height())};
    // The tighter side decides, and small pictures grow: 100 by 50 in a room of 300 by 200 has the
    // ratios 3 and 4 and becomes 300 by 150. Neither side of the picture may be zero.
    return size * std::min(room.x / size.x, room.y / size.y);
}

}  // namespace zandrel
