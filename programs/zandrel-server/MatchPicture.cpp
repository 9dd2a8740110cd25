/*
 * Draws a simulated match as a PNG: the faded map with a line for each recorded path, and beside
 * it a key that names the players. DrawMatch sorts the players once, and a player's place in that
 * order fixes its number, its colour and its row in the key, so that map and key agree. DrawWay
 * paints the paths and DrawNumber the discs at their ends. Whatever is painted later covers what
 * lies below it, so the order of the loops matters.
 */
#include "MatchPicture.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "authoring/MapPicture.h"
#include "core/Format.h"
#include "hosting/SimulatedMatch.h"
#include "protocol/CastleTemplate.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr int KEY_WIDTH = 340;
constexpr int KEY_ROW = 26;
constexpr int HEADER = 3 * KEY_ROW;
constexpr Colour WHITE{255, 255, 255};
constexpr Colour INK{40, 40, 48};
constexpr Colour GOLD{255, 196, 32};

/// Far from those of its neighbours, however many there are.
Colour ColourOf(std::size_t number) {
    // Number 0 has hue 0 and becomes red, about {215, 32, 32}; number 1 has hue 137.5 / 60 = 2.29
    // and becomes a darker green. Odd numbers are darker, and the 0.15 keeps each part of the
    // colour above zero.
    constexpr double GOLDEN_ANGLE = 137.5;
    const double hue = std::fmod(static_cast<double>(number) * GOLDEN_ANGLE, 360) / 60;
    const double brightest = number % 2 == 0 ? 215 : 160;
    const auto part = [&](double shift) {
        const double distance = std::abs(std::fmod(hue + shift, 6) - 3) - 1;
        return static_cast<std::uint8_t>(brightest * (0.15 + 0.85 * std::clamp(distance, 0.0, 1.0)));
    };
    return {part(0), part(4), part(2)};
}

void DrawNumber(Picture& picture, Picture::Point place, std::size_t number, const SimulatedPlayer& player) {
    picture.Disc(place, 11, player.won ? GOLD : WHITE);
    picture.Disc(place, 9, ColourOf(number));
    picture.Text(place, std::to_string(number + 1), 11, WHITE, Picture::Align::CENTRE);
}

void DrawWay(MapPicture& drawn, std::size_t number, const SimulatedPlayer& player) {
    // Without a single place, front() below would be undefined.
    if (player.path.empty()) return;
    std::vector<Picture::Point> way;
    for (const KessVec2& place : player.path)
        way.push_back(drawn.PlaceOf(place.x, place.y));
    // The wider white line goes first and stays visible as a border on both sides of the coloured
    // one.
    drawn.picture.Line(way, 5, WHITE.Faded(0.8));
    drawn.picture.Line(way, 2.5, ColourOf(number));
    drawn.picture.Disc(way.front(), 5, ColourOf(number));
    drawn.picture.Disc(way.front(), 2.5, WHITE);
}

}  // namespace

std::string DrawMatch(const CastleTemplate& map, const SimulatedMatchResult& result) {
    std::vector<const SimulatedPlayer*> players;
    for (const auto& [id, player] : result.players)
        players.push_back(&player);
    // Winners precede the others whatever their rank; equal players keep the order of
    // result.players.
    std::stable_sort(players.begin(), players.end(), [](const SimulatedPlayer* one, const SimulatedPlayer* other) {
        return one->won != other->won ? one->won : one->rank < other->rank;
    });

    // The key takes three header rows and one for each player: 78 + 10 * 26 = 338 for ten. The
    // steps of `row` below must add up to the same.
    MapPicture drawn(map, KEY_WIDTH, HEADER + static_cast<int>(players.size()) * KEY_ROW);
    Picture& picture = drawn.picture;
    const int mapWidth = map.width * MapPicture::CELL;
    picture.Rectangle(MapPicture::MARGIN, MapPicture::MARGIN, mapWidth, map.height * MapPicture::CELL,
                      WHITE.Faded(0.45));
    // The best come last and lie on top.
    for (std::size_t number = players.size(); number-- > 0;)
        DrawWay(drawn, number, *players[number]);
    // A loop of its own, so that no way covers a number.
    for (std::size_t number = players.size(); number-- > 0;) {
        if (players[number]->path.empty()) continue;
        const KessVec2 last = players[number]->path.back();
        DrawNumber(picture, drawn.PlaceOf(last.x, last.y), number, *players[number]);
    }

    const double left = mapWidth + 1.5 * MapPicture::MARGIN;
    double row = MapPicture::MARGIN + KEY_ROW / 2.0;
    const auto seconds = static_cast<int>(result.matchSeconds);
    std::string winner = result.winner.empty() ? "nobody" : result.winner;
    // The name is not empty here, because "nobody" stands in for a missing winner, so front() is
    // valid.
    winner.front() = static_cast<char>(std::toupper(static_cast<unsigned char>(winner.front())));
    picture.Text({left, row}, Format("{0} won after {1}:{2:02}", winner, seconds / 60, seconds % 60), 17, INK);
    row += KEY_ROW;
    picture.Text({left, row}, "Each way leads from a ring to a number.", 13, INK.Faded(0.7));
    picture.Text({left + KEY_WIDTH - 20, row + KEY_ROW}, "kills", 13, INK.Faded(0.7), Picture::Align::RIGHT);
    row += 2 * KEY_ROW;
    for (std::size_t number = 0; number < players.size(); ++number) {
        const SimulatedPlayer& player = *players[number];
        DrawNumber(picture, {left + 11, row}, number, player);
        picture.Text({left + 32, row}, player.name, 14, INK);
        picture.Text({left + 185, row}, NameOf(player.character), 14, INK.Faded(0.7));
        picture.Text({left + KEY_WIDTH - 20, row}, std::to_string(player.kills), 14, INK, Picture::Align::RIGHT);
        row += KEY_ROW;
    }
    return picture.ToPng();
}

}  // namespace zandrel
