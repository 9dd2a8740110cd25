// Building the map of a match from its templates. Client and server run the same code with the same generator, so the
// order of every draw and of every object counts.

#include <algorithm>
#include <cstdlib>

#include "core/LoggerBase.h"
#include "protocol/CastleTemplate.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/map/PerlinNoise.h"
#include "rules/match/IGameManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Larger maps are cut: a damaged file must not claim gigabytes.
constexpr int LARGEST_MAP = 1024;
/// The low bits of an entry's look that its object keeps as a statistic.
constexpr unsigned DECORATION_MASK = 0x3F;
// An area of 250 entries reports at 0, 100 and 200. The final count itself is not sent.
constexpr int ENTRIES_PER_PROGRESS_REPORT = 100;
/// Red-versus-blue maps mirror at most so many pairs of areas.
constexpr std::size_t MOST_MIRRORED_PAIRS = 3;

// Fills in what the builders here share: no team, level 1 and the current server time. Callers
// overwrite single fields afterwards, as PlaceMines does with the team and the type.
CreateObjectEvent ObjectAt(const SharedGameManager& shared, KessVec2 position, ObjectType type) {
    CreateObjectEvent event;
    event.objectType = type;
    event.xStartPosition = position.x;
    event.yStartPosition = position.y;
    event.startSimulationTime = shared.GetServerTime();
    event.teamID = SharedGameManager::NO_TEAM_ID;
    event.metaLevel = 1;
    return event;
}

// The name is erased from the caller's list, so one list entry is handed out once. An empty list
// returns before the generator is asked, so it costs no draw and leaves later draws where they
// were.
std::string TakeRandomName(SharedGameManager& shared, std::vector<std::string>& names) {
    if (names.empty()) return {};
    const std::size_t index = shared.simpleRNG.GetIndexForList(names);
    std::string name = names[index];
    names.erase(names.begin() + static_cast<std::ptrdiff_t>(index));
    return name;
}

}  // namespace

// The steps depend on each other. The grids and path nodes must have the new size before any
// object is placed. The main template then yields the places for areas, the areas may add further
// places for mines, and the mines come last, when that list is complete.
void GridManager::PlacePrimaryTemplate(const CastleTemplate& castleTemplate, int numPlayers) {
    SharedGameManager& shared = sharedGameManager;
    if (castleTemplate.width > LARGEST_MAP || castleTemplate.height > LARGEST_MAP) {
        shared.Log().Warn("GridManager: a map of {0} x {1} cells is cut to {2}", castleTemplate.width,
                          castleTemplate.height, LARGEST_MAP);
    }
    // Both sides end up from 1 to 1024: a width of 0 becomes 1 and one of 3000 becomes 1024.
    // Entries beyond the cut are dropped later by the test on IsWithinGrid.
    const int width = std::clamp<int>(castleTemplate.width, 1, LARGEST_MAP);
    const int height = std::clamp<int>(castleTemplate.height, 1, LARGEST_MAP);
    ResetWorldStateWithSize(width, height);
    teamSpawnPositions.clear();  // those of the map before
    // Stays set until SetupWorld has returned, so it covers the creation of every object of the
    // map.
    isLoadingTemplate = true;
    shared.platformGameManager.SetTerrainTileMapToGrass(width, height);
    shared.pathManager->InitializeNodeArray2D(width, height);
    shared.platformGameManager.LoadingProgressUpdate(0, static_cast<int>(castleTemplate.castleObjects.size()));

    // With no offset and no transformation the main template keeps its own coordinates and takes
    // no draws for its orientation.
    PlacesFound places =
        PlaceCastleTemplateAndGetTemplateAndMinePositions(0, 0, castleTemplate, TemplateTransformationOption::NONE);
    PlaceAreas(places);
    PlaceMines(places, numPlayers);
    shared.SetupWorld();
    isLoadingTemplate = false;
}

// Maps with two sides get the same areas on both, mirrored; others get each area once, turned at random.
void GridManager::PlaceAreas(PlacesFound& places) {
    SharedGameManager& shared = sharedGameManager;
    const std::size_t count = places.placements.size();
    // A copy, because TakeRandomName erases from it. The list in the game data stays whole for the
    // next map.
    std::vector<std::string> names = shared.gameData->mineAreaTemplateFileNames;
    // An odd number of places cannot be split into pairs, so such a map is treated like one
    // without sides.
    const bool isMirrored = shared.HasRedAndBlueTeams() && count % 2 == 0;
    std::vector<std::string> pairs;
    if (isMirrored) {
        // The names of the pairs are drawn before the first area is placed. With ten places there
        // are five pairs, but only three names are drawn.
        for (std::size_t pair = 0; pair < std::min(count / 2, MOST_MIRRORED_PAIRS); ++pair) {
            pairs.push_back(TakeRandomName(shared, names));
        }
    }
    for (std::size_t i = 0; i < count; ++i) {
        // Six places use the pairs 0, 1, 2, 0, 1, 2, so places 0 and 3 share an area. When there
        // are no places the loop body does not run, which keeps the modulo from dividing by zero.
        const std::size_t pair = isMirrored ? i % (count / 2) : 0;
        const std::string name = !isMirrored           ? TakeRandomName(shared, names)
                                 : pair < pairs.size() ? pairs[pair]
                                                       : std::string();
        // Empty when the list of names has run out, or when the pair lies beyond those that were
        // drawn. The place then stays without an area and the others go on.
        if (name.empty()) {
            shared.Log().Warn("GridManager: no area is left for place {0} of {1}", i + 1, count);
            continue;
        }
        const auto option = !isMirrored  ? TemplateTransformationOption::RANDOM
                            : i % 2 != 0 ? TemplateTransformationOption::ALWAYS_FLIP_Y
                                         : TemplateTransformationOption::NONE;
        // An area that does not load is replaced by an empty template. It places nothing, but a
        // random orientation still takes its three draws, so the generator moves on as it does for
        // an area that did load.
        const std::unique_ptr<CastleTemplate> area = shared.LoadCastleTemplate(name);
        const Vector2i place = places.placements[i];
        const PlacesFound found = PlaceCastleTemplateAndGetTemplateAndMinePositions(
            place.x, place.y, area ? *area : CastleTemplate{}, option);
        // Only the mines are taken over. Places for areas that lie inside an area are ignored, so
        // areas do not nest.
        places.mines.insert(places.mines.end(), found.mines.begin(), found.mines.end());
    }
}

// Mines are taken in the order in which they were found: those of the main template first, then
// those of each area. With five places and three wanted, the last two remain empty.
void GridManager::PlaceMines(const PlacesFound& places, int numPlayers) {
    SharedGameManager& shared = sharedGameManager;
    // The bound at 0 matters for the cast: a negative number would turn into a huge unsigned one,
    // and every place would be used.
    const auto wanted = static_cast<std::size_t>(std::max(0, shared.GetDesiredNumberOfGoldMines(numPlayers)));
    for (std::size_t i = 0; i < std::min(places.mines.size(), wanted); ++i) {
        const KessVec2 position = currentGrid.GetWorldPositionFromXYCoordinate(places.mines[i]);
        CreateObjectEvent event = ObjectAt(shared, position, ObjectType::GOLDMINE);
        // With two sides the place becomes a tower for the team on whose part of the map it lies,
        // whichever of the two types the template named.
        if (shared.HasRedAndBlueTeams()) {
            event.teamID = SharedGameManager::GetTeamForPosition(position);
            event.objectType = ObjectType::MAIN_TOWER;
        }
        // The returned id goes into the cell, which marks it as taken by that object.
        currentGrid.SetValueUsingXYCoordinate(places.mines[i], shared.CreateServerBuildableObject(event, true));
    }
}

// Entries are mirrored first, then their axes are swapped, and the offset is added last. With an
// offset of (10, 20), a negated x and swapped axes, the entry (2, 3) becomes (-2, 3) and lands on
// the cell (13, 18).
GridManager::PlacesFound GridManager::PlaceCastleTemplateAndGetTemplateAndMinePositions(
    int xOffset, int yOffset, const CastleTemplate& castleTemplate, TemplateTransformationOption option) {
    SharedGameManager& shared = sharedGameManager;
    bool negateX = false;
    bool negateY = option == TemplateTransformationOption::ALWAYS_FLIP_Y;
    bool swapAxes = false;
    if (option == TemplateTransformationOption::RANDOM) {
        // Three statements fix the order of the draws. As arguments of one call they could be
        // evaluated in a different order by each compiler, and peers would turn the area
        // differently.
        negateX = shared.simpleRNG.GetBoolean();
        negateY = shared.simpleRNG.GetBoolean();
        swapAxes = shared.simpleRNG.GetBoolean();
    }

    PlacesFound found;
    const int total = static_cast<int>(castleTemplate.castleObjects.size());
    int done = 0;
    for (const SimpleObjectState& entry : castleTemplate.castleObjects) {
        if (done % ENTRIES_PER_PROGRESS_REPORT == 0) shared.platformGameManager.LoadingProgressUpdate(done, total);
        ++done;
        const int x = negateX ? -entry.x : entry.x;
        const int y = negateY ? -entry.y : entry.y;
        const Vector2i cell = swapAxes ? Vector2i{xOffset + y, yOffset + x} : Vector2i{xOffset + x, yOffset + y};
        // A turned or offset area may reach over the edge of the map. Entries out there are
        // skipped without a message and create nothing.
        if (currentGrid.IsWithinGrid(cell)) PlaceEntry(entry, cell, found);
    }
    return found;
}

// A case that returns has only recorded a place or set terrain. A case that breaks goes on to the
// code below the switch, which creates an object.
void GridManager::PlaceEntry(const SimpleObjectState& entry, Vector2i cell, PlacesFound& found) {
    SharedGameManager& shared = sharedGameManager;
    const GameData& data = *shared.gameData;
    const ObjectType type = entry.objectType;
    const KessVec2 position = currentGrid.GetWorldPositionFromXYCoordinate(cell);
    const auto setTerrain = [&] {
        terrainGrid.SetValueUsingXYCoordinate(cell,
                                              static_cast<std::uint16_t>(GameData::GetTerrainTypeFromObjectType(type)));
    };
    switch (type) {
        case ObjectType::REGULAR_GRASS:
        case ObjectType::ROAD:
            setTerrain();
            shared.platformGameManager.SetTerrainTypeAtGridPosition(cell, type, true, entry.decoration);
            return;
        case ObjectType::TEMPLATE_PLACEMENT:
            found.placements.push_back(cell);
            return;
        case ObjectType::BLUE_TEAM_SPAWN:
            AddTeamSpawnPosition(SharedGameManager::LUMA_TEAM_ID, position);
            return;
        case ObjectType::RED_TEAM_SPAWN:
            AddTeamSpawnPosition(SharedGameManager::SOLA_TEAM_ID, position);
            return;
        case ObjectType::GOLDMINE:
        case ObjectType::MAIN_TOWER:
            // Without two sides the entry becomes an object at once. With them only its cell is
            // noted, and PlaceMines decides later how many of the cells are used.
            if (!shared.HasRedAndBlueTeams()) break;
            found.mines.push_back(cell);
            return;
        case ObjectType::NO_BUILD_BLUE:
        case ObjectType::NO_BUILD_RED:
            // These do both: they set the terrain of the cell and are also created as objects.
            setTerrain();
            break;
        default:
            break;
    }

    CreateObjectEvent event = ObjectAt(shared, position, type);
    event.extraBits = entry.decoration;
    if (data.IsDroppedItem(type) || data.IsInGameChest(type)) {
        // Leaves before the contents are chosen, so modes without such items neither pick contents
        // nor create the object.
        if (!shared.CanPickUpAndDropAbilities()) return;
        event.subItems = data.IsDroppedItem(type)
                             ? std::vector<MetaID>{shared.GetRandomPossibleItemForDroppedItem(type)}
                             : shared.GetRandomContentForInGameChest(type);
    }
    if (entry.decoration != 0) {
        // The statistic holds the low six bits, while extraBits is given the unmasked value. A
        // decoration of 69 is stored here as 5.
        event.statistics.push_back({StatisticType::DECORATION, static_cast<float>(entry.decoration & DECORATION_MASK)});
    }
    shared.CreateServerBuildableObject(event, true);
}

// --- Maps by chance ------------------------------------------------------------------------------------------------

void GridManager::VisitRandomHeights(const std::function<void(int x, int y, float height)>& place) {
    constexpr float SCALE = 0.15F;
    constexpr int OCTAVES = 4;
    // The noise is built from the shared generator, so constructing it is part of the order of
    // draws.
    PerlinNoise noise(gameGridWidth, gameGridHeight, sharedGameManager.simpleRNG);
    for (int x = 0; x < gameGridWidth; ++x) {
        for (int y = 0; y < gameGridHeight; ++y) {
            const float height = noise.GetRandomHeight(SCALE * static_cast<float>(x), SCALE * static_cast<float>(y), 1,
                                                       1, 1, 0.5F, OCTAVES);
            // Moves the noise from the range -1 to 1 into 0 to 1: -0.4 becomes 0.3. The thresholds
            // of both callers refer to the moved value.
            place(x, y, (height + 1) * 0.5F);
        }
    }
}

void GridManager::GenerateRandomTerrainGrid() {
    VisitRandomHeights([this](int x, int y, float height) {
        // The bands include their lower bound and exclude the upper one. Heights that match no
        // band, such as 0.25 or 0.9, become TILE_5.
        const TerrainType terrain = height < 0.2F                     ? TerrainType::TILE_1
                                    : height >= 0.3F && height < 0.4F ? TerrainType::TILE_2
                                    : height >= 0.4F && height < 0.6F ? TerrainType::TILE_3
                                    : height >= 0.6F && height < 0.8F ? TerrainType::TILE_4
                                                                      : TerrainType::TILE_5;
        terrainGrid.SetArrayValue(x, y, static_cast<std::uint16_t>(terrain));
    });
}

void GridManager::GenerateRandomObjectGrid() {
    constexpr float ROCKS = 0.075F;
    constexpr float TREES = 0.15F;
    VisitRandomHeights([this](int x, int y, float height) {
        // Each cell is written, with 0 where nothing grows, so ids from before do not remain. A
        // height of 0.05 gives a rock, 0.1 a tree and 0.15 a free cell.
        std::uint16_t id = 0;
        if (height < TREES) {
            CreateObjectEvent event = ObjectAt(sharedGameManager, currentGrid.GetWorldPositionFromArrayPosition({x, y}),
                                               height < ROCKS ? ObjectType::ROCK : ObjectType::TREE);
            id = sharedGameManager.CreateServerBuildableObject(event, false);
        }
        currentGrid.SetArrayValue(x, y, id);
    });
    if (sharedGameManager.gameData->freeBuildingForCastleLayout) return;
    // A peer draws once for each cell.
    for (int cell = 0; cell < gameGridWidth * gameGridHeight; ++cell)
        sharedGameManager.simpleRNG.GetUniform();
}

}  // namespace zandrel
