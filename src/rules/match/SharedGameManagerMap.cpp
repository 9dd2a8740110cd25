// The map: which template a match is played on, where may be built, what grass hides.

#include <algorithm>
#include <cmath>

#include "MapSetData.pb.h"

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/CastleTemplate.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/IGameManager.h"
#include "rules/match/ModeRules.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// The first rule that applies wins: forced name, waiting state, private room, then the mode. Some
// branches also draw from simpleRNG or choose settings for the shrinking zone, so a second call is
// not a mere repeat.
std::string SharedGameManager::ChooseCastleTemplateFileName(int numPlayers) {
    using Flag = ConfigurationManager::Flag;
    const GameData& data = *gameData;
    // A forced name beats even the waiting state, and it returns before any zone is chosen.
    if (!forceCastleTemplateFilename.empty()) return forceCastleTemplateFilename;
    if (currentGameState == NetworkGameState::WAITING_FOR_PLAYERS) {
        return IsWaitingGame() ? data.royaleMicroPlayingTemplateFileName : data.waitingTemplateFileName;
    }
    // A mode may borrow the maps of another, so everything below asks for mapsOf instead of
    // currentGameMode.
    const NetworkGameMode mapsOf = RulesOf(currentGameMode).mapsOf;
    if (isPrivateRoom && !privateRoomMapFilename.empty()) {
        // The royale branch further down picks map and zone settings together. A room with its own
        // map never gets there, so its zone has to be chosen here.
        if (mapsOf == NetworkGameMode::ROYALE_MODE) UseZoneOfMap(privateRoomMapFilename, numPlayers);
        return privateRoomMapFilename;
    }
    switch (mapsOf) {
        case NetworkGameMode::HOLD_THE_GOLD:
            if (!configurationManager->IsFlagEnabled(Flag::ENABLE_GOLD_MINES)) {
                return data.royaleMicroPlayingTemplateFileName;
            }
            // With the flag on, 12 players get the micro map and 13 the small one. With the flag
            // off, the small map serves any number.
            return numPlayers < 13 && configurationManager->IsFlagEnabled(Flag::ENABLE_HTG_MICRO_MAP)
                       ? data.holdGoldMicroPlayingTemplateFileName
                       : data.holdGoldSmallPlayingTemplateFileName;
        case NetworkGameMode::DEFENSE: {
            const DefenseStage* stage = data.GetDefenseConfig(stageId);
            if (!stage) {
                Log().Error("SharedGameManager ChooseCastleTemplateFileName can't find stage for stageId={0}", stageId);
                // An unknown stage still yields a map name, so the match gets a template to load.
                return "TileMap_Defense_small2";
            }
            const std::string* configured = configurationManager->GetMapFilenameByID(stage->mapId);
            // The configured name takes precedence, and an absent or empty one falls back to the
            // name in the stage itself.
            return configured && !configured->empty() ? *configured : stage->mapName;
        }
        case NetworkGameMode::ROYALE_MODE:
            // In any other state royale leaves the switch and is served by player count, as an
            // uninitialized mode is.
            if (currentGameState == NetworkGameState::PLAYING) return ChooseMapAndSettingsForShrink(numPlayers);
            break;
        case NetworkGameMode::UNINITIALIZED:
            break;
        default: {
            const std::vector<std::string> maps = GetAvailableMapsForMode(mapsOf);
            // A mode without maps gives an empty name, which ChooseCastleTemplate turns into a
            // null template. The check also keeps the draw from running on an empty list.
            return maps.empty() ? std::string() : maps[simpleRNG.GetIndexForList(maps)];
        }
    }
    // Up to 4 players get the micro map, 5 to 9 the small one, and 10 or more the medium one.
    if (numPlayers <= 4) return data.goldStealMicroPlayingTemplateFileName;
    return numPlayers <= 9 ? data.goldStealSmallPlayingTemplateFileName : data.goldStealMediumPlayingTemplateFileName;
}

std::unique_ptr<CastleTemplate> SharedGameManager::ChooseCastleTemplate(int numPlayers) {
    // The name is stored before loading, so loadedTemplateFileName tells what was asked for, even
    // when the load brings nothing.
    loadedTemplateFileName = ChooseCastleTemplateFileName(numPlayers);
    return loadedTemplateFileName.empty() ? nullptr : LoadCastleTemplate(loadedTemplateFileName);
}

void SharedGameManager::ChooseAndPlaceCastleTemplate(int numPlayers) {
    // Without a template nothing is placed, and the goals and totals of the previous map stay as
    // they were.
    if (const auto castleTemplate = ChooseCastleTemplate(numPlayers)) {
        PlacePrimaryCastleTemplate(*castleTemplate, numPlayers);
    }
}

void SharedGameManager::PlacePrimaryCastleTemplate(const CastleTemplate& castleTemplate, int numPlayers) {
    // CheckForSpecialBuildings adds to these totals, so they must be empty before the new map's
    // buildings are counted, or the old towers would count too.
    teamGoalObjects.Clear();
    teamStartingGoalHP.clear();
    teamStartingGoalCount.clear();
    gridManager->PlacePrimaryTemplate(castleTemplate, numPlayers);
}

std::unique_ptr<CastleTemplate> SharedGameManager::LoadCastleTemplate(const std::string& name) {
    return platformGameManager.LoadCastleTemplate(name);
}

void SharedGameManager::UpdateTemplateCRC(const CreateObjectEvent& event) {
    const auto thousandths = [](float coordinate) {
        // Converting a negative floating value to an unsigned one is undefined, hence the absolute
        // value. 2.5 adds 2500, and so does -2.5.
        return static_cast<std::uint32_t>(RoundHalfToEven(std::abs(coordinate * 1000.0F)));
    };
    // This is a plain sum that wraps at 2^32, so the order in which objects arrive does not change
    // it.
    templateAndServerIDCRC += event.serverObjectID;
    templateAndServerIDCRC += static_cast<std::uint32_t>(event.objectType);
    templateAndServerIDCRC += thousandths(event.xStartPosition);
    templateAndServerIDCRC += thousandths(event.yStartPosition);
}

// The buildings that a team must keep belong to themselves, and their health is the team's score.
void SharedGameManager::CheckForSpecialBuildings(CreateObjectEvent& event, std::uint16_t serverID) {
    const bool isGoalMode = HasRedAndBlueTeams() || IsDefenseMode();
    const bool isTower = event.objectType == ObjectType::MAIN_TOWER;
    // Team 0 has no goal to keep, so its towers and crystals pass through unchanged, as every
    // other building does.
    if (!isGoalMode || event.teamID == 0 || (!isTower && event.objectType != ObjectType::DEFENSE_CRYSTAL)) return;
    // The caller's event is changed in place, so whoever reads ownerID afterwards sees the
    // building's own id.
    event.ownerID = serverID;
    teamGoalObjects.Set(serverID, event.teamID);
    // A team not seen before starts at 0. With a start health of 1000 and a bonus of 200, two
    // towers bring their team to 2400, while a crystal adds its start health alone.
    teamStartingGoalHP[event.teamID] +=
        static_cast<std::uint32_t>(gameData->GetStartHealthForObjectType(event.objectType, event.metaLevel)) +
        (isTower ? gameData->rvbBonusHPPerTower : 0U);
    ++teamStartingGoalCount[event.teamID];
}

bool SharedGameManager::IsValidBuildPosition(KessVec2 position, ObjectType type) const {
    // The boundary is checked first, so that the grids are only asked about positions inside them.
    if (!gridManager->IsWithinBoundary(position)) return false;
    const KessVec2 cell = gridManager->SnapPointToGrid(position);
    // The terrain type sits in the low byte of the cell, and whatever the higher bits hold must be
    // masked off before comparing.
    const auto terrain = static_cast<TerrainType>(gridManager->terrainGrid.Get(cell) & 0xFFU);
    const bool isForbidden =
        terrain == TerrainType::WATER || terrain == TerrainType::NO_BUILD_BLUE || terrain == TerrainType::NO_BUILD_RED;
    if (gameData->IsGameGridObjectType(type)) {
        // Grid objects need a cell of their own, and id 0 stands for an empty one.
        if (isForbidden || gridManager->GetServerIDAtSnappedPosition(cell) != 0) return false;
        // Tall grass and neighbouring doors rule out walls only. Other grid objects may stand in
        // both places.
        return type != ObjectType::WALL || (terrain != TerrainType::TALL_GRASS && !IsDoorNextToPosition(cell));
    }
    // Terrain objects may share a cell with a grid object, so occupancy is not asked here. A type
    // that belongs to neither group cannot be built at all.
    return gameData->IsTerrainObjectType(type) && !isForbidden && terrain != TerrainType::CASTLE_FLOOR &&
           terrain != TerrainType::TALL_GRASS;
}

bool SharedGameManager::IsDoorNextToPosition(KessVec2 position) const {
    // Only the four sides count, not the diagonals. Each step is one cell, so the position must
    // already be snapped to the grid.
    constexpr KessVec2 STEPS[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    return std::any_of(std::begin(STEPS), std::end(STEPS), [&](KessVec2 step) {
        return IsObjectTypeAtPosition(position + step, ObjectType::DOOR_BLOCKER);
    });
}

bool SharedGameManager::IsObjectTypeAtPosition(KessVec2 position, ObjectType type) const {
    const int id = gridManager->GetServerIDAtSnappedPosition(position);
    const auto known = serverIDsToObjectTypes.find(static_cast<std::uint16_t>(id));
    // An empty cell or an id that NotifyOfObjectCreation never recorded gives false, whatever type
    // is asked for.
    return id != 0 && known != serverIDsToObjectTypes.end() && known->second == type;
}

bool SharedGameManager::IsGrassAreaAtArrayPosition(int x, int y) const {
    return static_cast<TerrainType>(gridManager->terrainGrid.GetValueUsingArrayPosition(x, y) & 0xFFU) ==
           TerrainType::TALL_GRASS;
}

bool SharedGameManager::IsPositionInGrass(KessVec2 position) const {
    // The cell is computed with currentGrid but looked up in terrainGrid, so the two grids must
    // agree in origin and cell size.
    const Vector2i cell = gridManager->currentGrid.GetArrayPositionFromWorldPosition(position);
    return IsGrassAreaAtArrayPosition(cell.x, cell.y);
}

bool SharedGameManager::IsPositionHiddenByGrassFromPlayer(KessVec2 position, KessVec2 playerPosition) const {
    // What counts is whether the position looked at lies in grass, not whether the player stands
    // in it. At exactly grassVisibilityDistance the position is still visible.
    return IsPositionInGrass(position) &&
           KessVec2::Distance(playerPosition, position) > gameData->grassVisibilityDistance;
}

void SharedGameManager::EstablishPreferableWalkingTerrain() {
    // The terrain grid must be filled before this runs, and a later change of terrain reaches the
    // path manager only by another call.
    const GameGrid& grid = gridManager->terrainGrid;
    for (int x = 0; x < grid.Width(); ++x) {
        for (int y = 0; y < grid.Height(); ++y) {
            const auto terrain = static_cast<TerrainType>(grid.GetValueUsingArrayPosition(x, y) & 0xFFU);
            // Cells that are no road are written too, so roads of an earlier map disappear.
            pathManager->SetIsRoadWorldPosition(grid.GetWorldPositionFromArrayPosition({x, y}),
                                                terrain == TerrainType::ROAD || terrain == TerrainType::CASTLE_FLOOR);
        }
    }
}

void SharedGameManager::NotifyOfObjectCreation(std::uint16_t serverID, KessVec2 position, ObjectType type) {
    // The type is recorded for every object, obstacle or not, because IsObjectTypeAtPosition
    // relies on it to recognize doors.
    serverIDsToObjectTypes[serverID] = type;
    SetPathBlocked(position, type, true);
}

void SharedGameManager::NotifyOfObjectDeletion(std::uint16_t serverID, KessVec2 position, ObjectType type) {
    serverIDsToObjectTypes.erase(serverID);
    // Position and type must be those given at creation, since together they decide which cells
    // are opened again.
    SetPathBlocked(position, type, false);
}

void SharedGameManager::SetPathBlocked(KessVec2 position, ObjectType type, bool blocked) {
    if (!gameData->IsPathObstacleType(type)) return;
    // Offsets count upwards from the given position, which is therefore the cell of the footprint
    // with the lowest x and y.
    const auto set = [&](float x, float y) {
        pathManager->SetIsBlockedWorldPosition(position + KessVec2{x, y}, blocked);
    };
    set(0, 0);
    const bool isSquare = type == ObjectType::GOLDMINE || gameData->Is2x2GridObjectType(type);
    // A square object at (3, 4) covers (3, 4), (4, 4), (3, 5) and (4, 5), whereas the 2x1 blocker
    // stops after (4, 4).
    if (isSquare || type == ObjectType::DECORATION_TILE_BLOCKER_2X1) set(1, 0);
    if (!isSquare) return;
    set(0, 1);
    set(1, 1);
}

}  // namespace zandrel
