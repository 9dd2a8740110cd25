#include "MatchPicture.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "authoring/Picture.h"
#include "hosting/ResourceFolder.h"
#include "hosting/SimulatedMatch.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

namespace {

constexpr int CELL = 10;  // pixels
constexpr int KEY_WIDTH = 260;
constexpr int KEY_ROW = 16;
constexpr Colour GRASS{206, 222, 186};
constexpr Colour INK{40, 40, 48};
constexpr Colour GOLD{240, 180, 30};

constexpr std::array<Colour, 10> PLAYERS{Colour{214, 64, 58}, {58, 110, 214}, {38, 140, 70}, {176, 96, 222},
                                         {230, 130, 30},      {20, 160, 170}, {150, 90, 40}, {220, 80, 160},
                                         {90, 90, 100},       {120, 160, 20}};

Colour ColourOf(ObjectType type) {
    switch (type) {
        case ObjectType::WATER:
            return {150, 196, 226};
        case ObjectType::TALL_GRASS:
            return {170, 200, 140};
        case ObjectType::ROAD:
            return {232, 216, 184};
        case ObjectType::CASTLE_FLOOR:
            return {216, 210, 202};
        case ObjectType::REGULAR_GRASS:
            return GRASS;
        case ObjectType::TREE:
            return {120, 160, 110};
        case ObjectType::WALL:
        case ObjectType::STRONG_WALL:
            return {140, 132, 136};
        default:
            return {176, 160, 146};
    }
}

}  // namespace

std::string DrawMatch(const ResourceFolder& resources, const SimulatedMatchResult& result) {
    const std::unique_ptr<CastleTemplate> map = resources.ReadMap(result.mapName);
    if (!map) throw std::runtime_error("the match never began, so that there is nothing to draw");
    const int width = map->width * CELL;
    const int height = std::max(map->height * CELL, static_cast<int>(result.players.size() + 2) * KEY_ROW);
    Picture picture(width + KEY_WIDTH, height, GRASS);
    picture.Rectangle(width, 0, KEY_WIDTH, height, {255, 255, 255});
    const auto across = [&](double x) { return (x + map->width / 2 + 0.5) * CELL; };
    const auto down = [&](double y) { return (map->height / 2 - y + 0.5) * CELL; };
    for (const SimpleObjectState& object : map->castleObjects) {
        const CellSize covered = CellsCovered(object.objectType);
        picture.Rectangle(static_cast<int>(across(object.x)) - CELL / 2,
                          static_cast<int>(down(object.y + covered.height - 1)) - CELL / 2, covered.width * CELL,
                          covered.height * CELL, ColourOf(object.objectType));
    }
    std::size_t number = 0;
    for (const auto& [id, player] : result.players) {
        const Colour colour = PLAYERS[number % PLAYERS.size()];
        for (std::size_t second = 1; second < player.path.size(); ++second) {
            const KessVec2 from = player.path[second - 1];
            const KessVec2 way = player.path[second] - from;
            constexpr int DOTS = 12;
            for (int dot = 0; dot < DOTS; ++dot) {
                const KessVec2 place = from + way * (static_cast<float>(dot) / DOTS);
                picture.Disc(across(place.x), down(place.y), 1.3, colour);
            }
        }
        if (!player.path.empty()) {
            const KessVec2 last = player.path.back();
            picture.Diamond(across(last.x), down(last.y), 7, INK);
            picture.Diamond(across(last.x), down(last.y), 5, player.won ? GOLD : colour);
        }
        const int row = static_cast<int>(number + 1) * KEY_ROW;
        picture.Rectangle(width + 10, row, 10, 10, colour);
        std::string name = player.name + (player.won ? " WON" : "");
        std::transform(name.begin(), name.end(), name.begin(),
                       [](unsigned char letter) { return static_cast<char>(std::toupper(letter)); });
        picture.Text(width + 28, row, name, 2, INK);
        ++number;
    }
    return picture.ToPng();
}

}  // namespace zandrel
