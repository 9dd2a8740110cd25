/*
 * Checks how the text of a map becomes objects with coordinates, and how these become a picture.
 * ReadMap parses a text and expects no complaints; Drawn turns the objects back into letters, so
 * that a whole map can be compared with a grid. The cell 0,0 lies in the middle, and y grows
 * upwards.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "authoring/MapLegend.h"
#include "authoring/MapPicture.h"
#include "authoring/MapSource.h"
#include "checks/Problems.h"
#include "protocol/CastleTemplate.h"

namespace zandrel {
namespace {

MapSource ReadMap(const std::string& text) {
    Problems problems;
    MapSource map = MapSource::Read("Test.map", text, {}, problems);
    // An EXPECT and no ASSERT, because an ASSERT cannot leave a function that returns a value.
    EXPECT_THAT(problems.Lines(), testing::IsEmpty());
    return map;
}

/// The map as a grid of letters, where R and B are the teams' spawns and T a 2 x 2 tower.
std::string Drawn(const MapSource& map) {
    std::vector<std::string> rows(static_cast<std::size_t>(map.height),
                                  std::string(static_cast<std::size_t>(map.width), '.'));
    // Row 0 is the top. In a map of 5 x 3 the object at -2,1 goes to row 3 / 2 - 1 = 0 and column
    // -2 + 5 / 2 = 0. Outside the map, at() throws.
    const auto mark = [&](int x, int y, char letter) {
        rows.at(static_cast<std::size_t>(map.height / 2 - y)).at(static_cast<std::size_t>(x + map.width / 2)) = letter;
    };
    for (const MapObject& object : map.objects) {
        if (object.objectType == ObjectType::MAIN_TOWER) {
            // A tower's position is its lower left cell; it reaches one cell to the right and one
            // up.
            for (const int x : {0, 1}) {
                for (const int y : {0, 1})
                    mark(object.x + x, object.y + y, 'T');
            }
        } else {
            // Whatever is neither tower nor red spawn becomes a B, so the legend used with Drawn
            // holds just these three kinds.
            mark(object.x, object.y, object.objectType == ObjectType::RED_TEAM_SPAWN ? 'R' : 'B');
        }
    }
    std::string drawn;
    for (const std::string& row : rows)
        drawn += row + "\n";
    return drawn;
}

TEST(MapSourceTest, SymmetryGivesBothSidesTheSame) {
    // The last row or column written is the axis and is not doubled: 3 columns become 5, 4 rows
    // become 7. From top to bottom a spawn changes its team, from left to right it does not.
    const struct {
        std::string symmetry;
        std::string grid;
        std::string drawn;
    } cases[] = {
        {"none", "r..\n...\n..b\n", "R..\n...\n..B\n"},
        {"left-right", "r..\n...\n.b.\n", "R...R\n.....\n.B.B.\n"},
        {"top-bottom", "r..\n...\nt..\n...\n", "R..\nTT.\nTT.\n...\nTT.\nTT.\nB..\n"},
        {"both", "r...\n....\nt...\n...b\n", "R.....R\nTT...TT\nTT...TT\n...B...\nTT...TT\nTT...TT\nB.....B\n"},
        {"turned", "r....\n.....\n...t.\n.b.\n", "R....\n...TT\n...TT\n.B.R.\nTT...\nTT...\n....B\n"},
    };
    const std::string legend = "\nlegend\nr RED_TEAM_SPAWN\nb BLUE_TEAM_SPAWN\nt MAIN_TOWER\n\ngrid\n";
    for (const auto& [symmetry, grid, drawn] : cases) {
        EXPECT_EQ(Drawn(ReadMap("symmetry " + symmetry + legend + grid)), drawn) << symmetry;
    }
}

TEST(MapSourceTest, ACellHoldsItsGroundFirstAndTheLookThatTheGameReads) {
    const MapSource map =
        ReadMap("legend\n♣ ROAD bits=512 + DECORATION_NON_BLOCKER look=7 skin=DESERT flip\ngrid\n.♣.\n");
    ASSERT_EQ(map.objects.size(), 2U);
    EXPECT_EQ(map.objects[0].objectType, ObjectType::ROAD);
    // The number given as bits is taken over as it is. In the look below, 0x04C7, the lowest six
    // bits are 7, as in look=7.
    EXPECT_EQ(map.objects[0].decoration, 512);
    EXPECT_EQ(map.objects[1].decoration, 0x04C7);
}

TEST(MapSourceTest, PartOfAMapBelongsToAnotherLandAndSoDoesAllThatLiesThere) {
    // The land has its middle at 1,0 and is 3 cells wide and high, but without its corners, which
    // leaves five cells. The water at 1,0 lies on snow, so that cell is listed twice, ground
    // first; the water at -1,-1 lies outside.
    const MapSource map = ReadMap("land SNOW 1 0 3 3\nlegend\n~ WATER\ngrid\n.....\n...~.\n.~...\n");
    std::string drawn;
    for (const MapObject& object : map.objects) {
        // The decoration must match exactly; with any other bit set, snow would be listed as water
        // and the comparison would fail.
        const bool isSnow = object.objectType == ObjectType::REGULAR_GRASS && object.decoration == (0x8000 | 2 << 9);
        drawn += std::to_string(object.x) + "," + std::to_string(object.y) + (isSnow ? " snow; " : " water; ");
    }
    EXPECT_EQ(drawn, "1,1 snow; 0,0 snow; 1,0 snow; 1,0 water; 2,0 snow; -1,-1 water; 1,-1 snow; ");
}

TEST(MapSourceTest, ThePictureShowsWhatStandsWhere) {
    const MapSource map = ReadMap("legend\n~ WATER\ngrid\n~..\n");
    const std::string png = DrawMap(map.ToTemplate()).ToPng();
    // These 8 bytes begin each PNG file. The mirrored map below must give other bytes, which shows
    // that the picture depends on where the water lies.
    EXPECT_EQ(png.substr(0, 8), "\x89PNG\r\n\x1A\n");
    EXPECT_NE(png, DrawMap(ReadMap("legend\n~ WATER\ngrid\n..~\n").ToTemplate()).ToPng());
}

}  // namespace
}  // namespace zandrel
