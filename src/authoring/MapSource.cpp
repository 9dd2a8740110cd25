/*
 * Turns the text of a map into a list of placed objects. Reader first goes through all lines and
 * collects the symmetry, the lands, the legend and the rows of the grid; nothing is placed until
 * these give the size of the whole map. Then it lays the lands, places each written cell together
 * with its mirror images, and sorts the result from north to south and west to east. Mistakes in
 * the text go to the problems, and reading goes on where it can. ToTemplate narrows the finished
 * map to a CastleTemplate.
 */
#include "authoring/MapSource.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <set>
#include <sstream>
#include <tuple>
#include <utility>

#include "authoring/MapLegend.h"
#include "authoring/SourceText.h"
#include "checks/Problems.h"
#include "protocol/CastleTemplate.h"
#include "schema/ObjectKinds.h"

namespace zandrel {
namespace {

/// How the written part of a map becomes the whole.
struct Symmetry {
    std::string name;
    bool leftRight = false;
    bool topBottom = false;
    bool turned = false;
};

// With 'both' a thing has up to three images, with 'turned' just one, half a turn around the
// centre.
const Symmetry SYMMETRIES[] = {
    {"none"},
    {.name = "left-right", .leftRight = true},
    {.name = "top-bottom", .topBottom = true},
    {.name = "both", .leftRight = true, .topBottom = true},
    {.name = "turned", .turned = true},
};

// Used for images across the middle row, where north and south change places and the teams with
// them. Kinds that belong to no team stay as they are.
ObjectType OtherTeams(ObjectType type) {
    switch (type) {
        case ObjectType::RED_TEAM_SPAWN:
            return ObjectType::BLUE_TEAM_SPAWN;
        case ObjectType::BLUE_TEAM_SPAWN:
            return ObjectType::RED_TEAM_SPAWN;
        case ObjectType::NO_BUILD_RED:
            return ObjectType::NO_BUILD_BLUE;
        case ObjectType::NO_BUILD_BLUE:
            return ObjectType::NO_BUILD_RED;
        default:
            return type;
    }
}

/// The same thing on the other side. Kinds that cover several cells stand at their south-west cell on both sides.
MapObject Mirrored(MapObject object, bool acrossX, bool acrossY) {
    // Mirroring turns the west edge into the east edge, so the size has to come off again: 3 cells
    // from x = -5 cover -5 to -3, and their image starts at 5 - 2 = 3 and covers 3 to 5.
    const CellSize size = CellsCovered(object.objectType);
    if (acrossX) object.x = -object.x - (size.width - 1);
    if (acrossY) {
        object.y = -object.y - (size.height - 1);
        object.objectType = OtherTeams(object.objectType);
    }
    return object;
}

/// A part of the map with the ground of another land, round but for a few bulges.
struct Land {
    // Bits() shifts it to bit 9 and sets the top bit: 3 gives 0x8000 | 0x0600 = 0x8600. The
    // largest number that fits below the top bit is 63.
    int number = 0;
    // Its middle counts from that of the map, and all are cells.
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    // Scales the land so that its ellipse has radius 1, and compares with a limit that swings
    // between 0.84 and 1 around it, so no bulge exceeds the given size. Straight to the east the
    // limit is 0.92: with a width of 10, a cell 4 from the middle (0.8) is inside and one 5 from
    // it (1.0) is not. Width and height must not be 0, which ReadLand ensures.
    bool Contains(int cellX, int cellY) const {
        const double east = (cellX - x) / (width / 2.0);
        const double north = (cellY - y) / (height / 2.0);
        const double angle = std::atan2(north, east);
        return std::hypot(east, north) <= 0.92 + 0.05 * std::sin(3 * angle) + 0.03 * std::sin(7 * angle);
    }
    /// As the ground's look is told in the bits of a cell.
    std::uint16_t Bits() const { return static_cast<std::uint16_t>(0x8000 | number << 9); }
};

class Reader {
public:
    Reader(MapSource& target, MapLegend& symbols, Problems& found) : map(target), legend(symbols), problems(found) {}

    void Read(const std::string& text) {
        for (const SourceLine& line : ReadLines(text))
            ReadLine(line);
        // Measure needs a first row. The map returned from here has the size 0 x 0, and one
        // refused below keeps its size; neither has objects.
        if (rows.empty()) return problems.Add({map.file}, "the map has no grid");
        Measure();
        if (map.width > MapSource::MOST_CELLS || map.height > MapSource::MOST_CELLS) {
            return problems.Add({map.file}, "a map has at most 1023 cells a side");
        }
        // From the last to the first, so that where two lands share a cell, the one written first
        // comes later in the list.
        for (auto land = lands.rbegin(); land != lands.rend(); ++land)
            Lay(*land);
        for (std::size_t row = 0; row < rows.size(); ++row)
            PlaceRow(static_cast<int>(row));
        // The sort has to be stable: within a cell the lands stay in front of what the grid puts
        // there, and the things of one symbol keep their order.
        std::stable_sort(map.objects.begin(), map.objects.end(), [](const MapObject& left, const MapObject& right) {
            return std::tuple(-left.y, left.x) < std::tuple(-right.y, right.x);
        });
    }

private:
    enum class Section { HEAD, LEGEND, GRID };

    void ReadLine(const SourceLine& line) {
        if (line.text == "legend") {
            section = Section::LEGEND;
        } else if (line.text == "grid") {
            section = Section::GRID;
        } else if (section == Section::LEGEND) {
            legend.Read(line.text, {map.file, line.number}, problems);
        } else if (section == Section::GRID) {
            // Symbols are looked up only after all lines are read, so the order of legend and grid
            // does not matter.
            rows.push_back({line.number, Characters(line.text)});
        } else if (line.text.starts_with("land ")) {
            ReadLand(line);
        } else {
            // Whatever else stands in the head is taken for a symmetry and reported if it is none.
            // Without a symmetry line the map counts as written in full.
            ReadSymmetry(line);
        }
    }

    void ReadSymmetry(const SourceLine& line) {
        for (const Symmetry& known : SYMMETRIES) {
            if (line.text != "symmetry " + known.name) continue;
            symmetry = known;
            return;
        }
        problems.Add({map.file, line.number},
                     "a map begins with 'symmetry' and left-right, top-bottom, both or turned");
    }

    void ReadLand(const SourceLine& line) {
        // Skips the word 'land'; ReadLine has made sure that a space follows it. Then come the
        // name and four whole numbers, of which the middle's may be negative.
        std::istringstream words(line.text.substr(line.text.find(' ')));
        std::string name;
        Land land;
        words >> name >> land.x >> land.y >> land.width >> land.height;
        const auto number = MapLegend::NumberOfSkin(name);
        // The stream fails if a number is missing or cannot be read.
        if (!words || !number || land.width < 1 || land.height < 1) {
            return problems.Add({map.file, line.number}, "another land needs its name, its middle and its size");
        }
        land.number = *number;
        lands.push_back(land);
    }

    // The ground below all else carries the land; what lies on it belongs to the same one.
    void Lay(const Land& land) {
        // Lands are given in cells of the whole map and are not mirrored, so this needs the size
        // from Measure. The objects keep 0 as their line.
        for (int y = -(map.height / 2); y <= map.height / 2; ++y) {
            for (int x = -(map.width / 2); x <= map.width / 2; ++x) {
                if (!land.Contains(x, y)) continue;
                map.objects.push_back(
                    {.x = x, .y = y, .objectType = ObjectType::REGULAR_GRASS, .decoration = land.Bits()});
            }
        }
    }

    void Measure() {
        const int columns = static_cast<int>(rows.front().cells.size());
        const int count = static_cast<int>(rows.size());
        // The written part includes the axis, which counts once: 11 columns become 21. A turned
        // map is written in full width down to its middle row, so only its height grows.
        map.width = symmetry.leftRight ? 2 * columns - 1 : columns;
        map.height = symmetry.topBottom || symmetry.turned ? 2 * count - 1 : count;
    }

    void PlaceRow(int row) {
        const auto& [line, cells] = rows[static_cast<std::size_t>(row)];
        const bool endsAtCentre = symmetry.turned && row + 1 == static_cast<int>(rows.size());
        // The middle row of a turned map is its own image and is written up to the centre cell
        // only: 11 cells where the rows above have 21.
        const std::size_t columns = endsAtCentre ? (rows.front().cells.size() + 1) / 2 : rows.front().cells.size();
        if (cells.size() != columns) {
            problems.Add({map.file, line}, "the row has " + std::to_string(cells.size()) + " cells where " +
                                               std::to_string(columns) + " belong");
        }
        // A row of the wrong length is still placed as far as it fits, so that unknown symbols in
        // it are reported as well.
        for (std::size_t column = 0; column < std::min(cells.size(), columns); ++column) {
            const auto* things = legend.Find(cells[column]);
            if (!things) {
                problems.Add({map.file, line}, "the legend does not know '" + cells[column] + "'");
                continue;
            }
            for (const auto& thing : *things) {
                // Row 0 is the north edge and column 0 the west edge: in a map of 21 x 21 cells
                // they meet at (-10, 10), and column 10 of row 10 is (0, 0).
                PlaceEverywhere({.x = static_cast<int>(column) - (map.width - 1) / 2,
                                 .y = (map.height - 1) / 2 - row,
                                 .objectType = thing.objectType,
                                 .decoration = thing.decoration,
                                 .line = line});
            }
        }
    }

    // With 'both', a thing of one cell at (-3, 2) is placed four times, at (0, 2) twice and at (0,
    // 0) once. The written thing goes first, so a spawn on the middle row keeps its team and its
    // image for the other team is dropped.
    void PlaceEverywhere(const MapObject& object) {
        std::set<std::pair<int, int>> taken;  // a thing on an axis is its own image
        const auto place = [&](const MapObject& image) {
            if (taken.emplace(image.x, image.y).second) map.objects.push_back(image);
        };
        place(object);
        if (symmetry.leftRight) place(Mirrored(object, true, false));
        if (symmetry.topBottom) place(Mirrored(object, false, true));
        if (symmetry.turned || (symmetry.leftRight && symmetry.topBottom)) place(Mirrored(object, true, true));
    }

    struct Row {
        int line;
        std::vector<std::string> cells;
    };

    MapSource& map;
    MapLegend& legend;
    Problems& problems;
    Symmetry symmetry;
    std::vector<Land> lands;
    Section section = Section::HEAD;
    std::vector<Row> rows;
};

}  // namespace

// The legend comes by value, so symbols that this map adds do not reach the caller's legend. The
// map is named after its file, without folder and extension.
MapSource MapSource::Read(const std::string& file, const std::string& text, MapLegend legend, Problems& problems) {
    MapSource map;
    map.file = file;
    map.name = std::filesystem::path(file).stem().string();
    Reader(map, legend, problems).Read(text);
    return map;
}

CastleTemplate MapSource::ToTemplate() const {
    CastleTemplate result;
    // With at most 1023 cells a side, the cells run from -511 to 511 and fit the narrower types.
    // The line of each object is left behind.
    result.width = static_cast<std::uint16_t>(width);
    result.height = static_cast<std::uint16_t>(height);
    for (const MapObject& object : objects) {
        result.castleObjects.push_back({.x = static_cast<std::int16_t>(object.x),
                                        .y = static_cast<std::int16_t>(object.y),
                                        .objectType = object.objectType,
                                        .decoration = object.decoration});
    }
    return result;
}

}  // namespace zandrel
