/*
 * Checks maps against the configuration and reports broken rules as problems with their file and,
 * where one is known, their line. CheckMaps runs one MapCheck per map and then looks at what only
 * the maps together can show: repeated names and missing mine areas. Within a MapCheck the pass
 * over the objects comes first, because it fills the counts, the occupied cells and the closed
 * cells that later checks read. The search for ways uses the closed cells up, so nothing after it
 * may take them for obstacles.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Configuration.pb.h"

#include "authoring/MapSource.h"
#include "authoring/Rules.h"
#include "checks/ConfigurationView.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {
namespace {

using enum ::ObjectType::ObjectType;

// The messages further down spell these two limits out as 12 and 6, so a change here needs a
// change there.
constexpr int MINE_AREAS = 12;
constexpr int MOST_PAIRED_AREAS = 6;
const std::string MINE_AREA_NAME = "TileMapGoldMine9x9Template";

/// These say something about the map and become no object.
const std::set<ObjectType> MARKERS{REGULAR_GRASS, ROAD, TEMPLATE_PLACEMENT, RED_TEAM_SPAWN, BLUE_TEAM_SPAWN};

/// In a match of two teams each of these becomes or brings a main tower.
const std::set<ObjectType> TOWERS{MAIN_TOWER, GOLDMINE, TEMPLATE_PLACEMENT};

/// No ability drops with these rarities, so that such a chest or item would be empty.
const std::set<ObjectType> ALWAYS_EMPTY{INGAME_CHEST_EPIC, INGAME_CHEST_MYTHIC, DROPPED_ITEM_EPIC, DROPPED_ITEM_MYTHIC};

using Cell = std::pair<int, int>;  // x and y

// Checks a single map, once: a second call of Check() would count and place its objects again. It
// holds references to the view, the map and the problems, so it must not outlive them.
class MapCheck {
public:
    MapCheck(const ConfigurationView& configuration, const MapSource& source, Problems& found)
        : view(configuration), map(source), problems(found) {
        // The modes come from the map sets that name this map as their file. A map in no set has
        // no modes, and the rules for two teams and for defense are skipped for it.
        for (const auto& set : view.configuration.mapsetdatas()) {
            if (set.filename() != map.name) continue;
            for (const int mode : set.gamemodes())
                modes.insert(mode);
            // The stages of the defense mode find their maps by these ids.
            if (set.id().starts_with("defense")) modes.insert(::NetworkGameMode::DEFENSE);
        }
    }

    void Check() {
        CheckName();
        // A centre cell at (0, 0) needs odd sides: 21 cells run from -10 to 10, and 21 / 2 gives
        // that 10.
        if (map.width % 2 == 0 || map.height % 2 == 0 || map.width > MapSource::MOST_CELLS ||
            map.height > MapSource::MOST_CELLS) {
            Broken(0, "the map has " + std::to_string(map.width) + " x " + std::to_string(map.height) +
                          " cells; both numbers are odd and below 1024");
        }
        for (const MapObject& object : map.objects)
            CheckObject(object);
        CheckSpawnPlaces();
        CheckWays();
        CheckMineAreas();
        if (modes.contains(::NetworkGameMode::RED_VS_BLUE_MODE)) CheckTwoTeams();
        if (modes.contains(::NetworkGameMode::DEFENSE)) CheckDefense();
    }

private:
    // Rules about the map as a whole pass 0 as their line.
    void Broken(int line, const std::string& rule) { problems.Add({map.file, line}, rule); }

    void CheckName() {
        // The letter is an unsigned char because std::isalnum is undefined for negative values.
        const bool isPlain = std::all_of(map.name.begin(), map.name.end(), [](unsigned char letter) {
            return letter < 128 && (std::isalnum(letter) || letter == '_' || letter == '-');
        });
        if (!isPlain) Broken(0, "the name of a map has letters, digits, '_' and '-' only");
    }

    void CheckObject(const MapObject& object) {
        // Counted before any return, since later checks ask for the number of markers too, such as
        // spawns and TEMPLATE_PLACEMENT.
        ++counts[object.objectType];
        if (ALWAYS_EMPTY.contains(object.objectType)) {
            Broken(object.line,
                   Declared(object.objectType) + " is always empty: place a common, rare or legendary one");
        }
        if (MARKERS.contains(object.objectType)) return;
        const auto definition = view.objects.find(object.objectType);
        if (definition == view.objects.end()) {
            return Broken(object.line, Declared(object.objectType) + " has no definition in the configuration");
        }
        const auto& data = *definition->second.data;
        if (data.isgamemode() || data.isplayer() || data.isbullet()) {
            Broken(object.line, Declared(object.objectType) + " stands on no map: it comes and goes with a match");
        }
        if (data.childobjecttypes_size() > 0 && object.objectType != DOOR_BLOCKER) {
            Broken(object.line,
                   Declared(object.objectType) + " has child objects, which only a door may have on a map");
        }
        // These are separate properties: what is on the grid may not overlap, and what obstructs a
        // path closes its cells for CheckWays. A thing can have both, one or neither.
        if (data.isongamegrid()) Occupy(object);
        if (data.ispathobstacle()) Block(object);
    }

    // The object's own cell is its south-west one, so the area grows to the east and north: 3 x 2
    // cells at (4, 1) close x from 4 to 6 and y from 1 to 2.
    void Block(const MapObject& object) {
        const CellSize size = CellsCovered(object.objectType);
        for (int x = object.x; x < object.x + size.width; ++x) {
            for (int y = object.y; y < object.y + size.height; ++y)
                closed.emplace(x, y);
        }
    }

    void Occupy(const MapObject& object) {
        const CellSize size = CellsCovered(object.objectType);
        for (int x = object.x; x < object.x + size.width; ++x) {
            for (int y = object.y; y < object.y + size.height; ++y) {
                // In a map 21 cells wide the last column is 10, so a thing 3 wide at x = 9 is
                // reported for each of its cells in column 11.
                if (std::abs(x) > map.width / 2 || std::abs(y) > map.height / 2) {
                    Broken(object.line, Declared(object.objectType) + " reaches beyond the map");
                }
                // An earlier entry stays in place, so a third thing in a cell is reported against
                // the first, not the second.
                const auto [other, isFree] = occupied.emplace(Cell(x, y), object.objectType);
                if (isFree) continue;
                Broken(object.line, Declared(object.objectType) + " stands on " + Declared(other->second) +
                                        " in cell " + std::to_string(x) + ", " + std::to_string(y));
            }
        }
    }

    // Runs after all objects are entered, because a spawn may come in the list before the thing
    // that covers its cell.
    void CheckSpawnPlaces() {
        for (const MapObject& object : map.objects) {
            if (object.objectType != RED_TEAM_SPAWN && object.objectType != BLUE_TEAM_SPAWN) continue;
            if (occupied.contains({object.x, object.y})) Broken(object.line, "a team spawns on a free cell");
        }
    }

    /// Whoever spawns or digs somewhere gets everywhere else: all open cells hang together.
    void CheckWays() {
        std::vector<std::vector<Cell>> grounds;
        // TakeGround closes what it returns, so each open cell ends up in one ground, and a cell
        // that is blocked or already taken gives an empty one.
        for (int y = map.height / 2; y >= -map.height / 2; --y) {
            for (int x = -map.width / 2; x <= map.width / 2; ++x) {
                std::vector<Cell> ground = TakeGround({x, y});
                if (!ground.empty()) grounds.push_back(std::move(ground));
            }
        }
        // The largest ground counts as the map proper and the others as cut off: sizes 3, 200 and
        // 5 become 200, 5 and 3, which makes two findings. Grounds of equal size stay in the order
        // of the scan.
        std::stable_sort(grounds.begin(), grounds.end(),
                         [](const auto& left, const auto& right) { return left.size() > right.size(); });
        for (std::size_t i = 1; i < grounds.size(); ++i) {
            // The front cell is where the scan first met this ground: the westernmost one in its
            // northernmost row.
            const auto [x, y] = grounds[i].front();
            Broken(0, "no way leads out of cell " + std::to_string(x) + ", " + std::to_string(y));
        }
    }

    /// All open cells that can be walked to from this one; they count as closed from then on.
    std::vector<Cell> TakeGround(Cell start) {
        // This is both the result and the queue of a breadth-first search: take appends cells
        // while the loop below walks on.
        std::vector<Cell> ground;
        const auto take = [&](Cell cell) {
            const bool isInside = std::abs(cell.first) <= map.width / 2 && std::abs(cell.second) <= map.height / 2;
            if (isInside && closed.insert(cell).second) ground.push_back(cell);
        };
        take(start);
        for (std::size_t next = 0; next < ground.size(); ++next) {
            // A copy, and a loop by index, because take may grow the vector and move its cells.
            const auto [x, y] = ground[next];
            // Two open cells that touch only at a corner are not connected.
            for (const Cell& neighbour : {Cell(x + 1, y), Cell(x - 1, y), Cell(x, y + 1), Cell(x, y - 1)})
                take(neighbour);
        }
        return ground;
    }

    void CheckMineAreas() {
        const int areas = counts[TEMPLATE_PLACEMENT];
        if (areas > MINE_AREAS) Broken(0, "a map has at most 12 TEMPLATE_PLACEMENT");
        const bool isForTeams = modes.contains(::NetworkGameMode::RED_VS_BLUE_MODE);
        // For two teams the lower limit applies to even numbers only: 7 areas pass, 8 are
        // reported.
        if (isForTeams && areas % 2 == 0 && areas > MOST_PAIRED_AREAS) {
            Broken(0, "a map for two teams has at most 6 TEMPLATE_PLACEMENT");
        }
    }

    void CheckTwoTeams() {
        int redTowers = 0;
        int blueTowers = 0;
        for (const MapObject& object : map.objects) {
            // The middle row, y = 0, counts as south: a tower there is blue's, and a red spawn
            // there is reported.
            const bool isNorth = object.y > 0;
            if (TOWERS.contains(object.objectType)) ++(isNorth ? redTowers : blueTowers);
            if (object.objectType == (isNorth ? BLUE_TEAM_SPAWN : RED_TEAM_SPAWN)) {
                Broken(object.line, "red spawns in the northern half and blue in the southern");
            }
        }
        if (redTowers == 0 || blueTowers == 0) Broken(0, "a map for two teams has a MAIN_TOWER on each side");
        if (counts[RED_TEAM_SPAWN] == 0 || counts[BLUE_TEAM_SPAWN] == 0) {
            Broken(0, "a map for two teams has RED_TEAM_SPAWN and BLUE_TEAM_SPAWN");
        }
    }

    void CheckDefense() {
        for (const ObjectType needed : {DEFENSE_CRYSTAL, DEFENSE_SPAWNER, BLUE_TEAM_SPAWN}) {
            if (counts[needed] == 0) Broken(0, "a map to defend has a " + Declared(needed));
        }
    }

    const ConfigurationView& view;
    const MapSource& map;
    Problems& problems;
    std::set<int> modes;  // played on this map
    // Asked with [], which gives 0 for a kind that the map lacks.
    std::map<ObjectType, int> counts;
    std::map<Cell, ObjectType> occupied;
    std::set<Cell> closed;  // where nobody walks
};

}  // namespace

void CheckMaps(const ConfigurationView& view, const std::vector<MapSource>& maps, Problems& problems) {
    std::set<std::string> names;
    const MapSource* withMineAreas = nullptr;
    for (const MapSource& map : maps) {
        MapCheck(view, map, problems).Check();
        // MapSource::Read takes the name from the file without its folder, so files in two folders
        // can clash. The later one is reported.
        if (!names.insert(map.name).second) problems.Add({map.file}, "there is already a map " + map.name);
        const bool hasMineAreas = std::any_of(map.objects.begin(), map.objects.end(), [](const MapObject& object) {
            return object.objectType == TEMPLATE_PLACEMENT;
        });
        if (hasMineAreas) withMineAreas = &map;
    }
    // This needs the names of all maps and so follows the loop. If no map has a
    // TEMPLATE_PLACEMENT, the pointer stays null and no template is asked for; otherwise the last
    // map that has one is given as the place of the problem.
    for (int area = 1; withMineAreas && area <= MINE_AREAS; ++area) {
        const std::string name = MINE_AREA_NAME + std::to_string(area);
        if (!names.contains(name))
            problems.Add({withMineAreas->file}, "TEMPLATE_PLACEMENT draws from 12 maps, and " + name + " is missing");
    }
}

}  // namespace zandrel
