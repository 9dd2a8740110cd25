/*
 * Builds the visible arena as children of its own object: the ground, two strips of tall grass for
 * each row and, outside defense mode, the roofs. AdoptTerrainSkin has to run before the tiles are
 * placed, since it makes TerrainManager forget the looks of single cells. RefreshAllTiles has to
 * run after that, since grass and roofs are worked out from the finished grid. The list of roofs
 * only points to components on the children, and the calls made each frame walk through it.
 */
#include "client/arena/TileMapManager.h"

#include <algorithm>
#include <utility>

#include "MapSetData.pb.h"

#include "client/app/GameManager.h"
#include "client/arena/BuildingGroup.h"
#include "client/arena/Ground.h"
#include "client/arena/Roof.h"
#include "client/arena/TallGrassRow.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/objects/KessExtensions.h"
#include "client/startup/ClientConfigManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void TileMapManager::ResetState() {
    ClearTileMaps();
    isMapLoaded = false;
}

void TileMapManager::ClearTileMaps() {
    // The pointers go first, because the roofs they point to go with the children.
    roofs.clear();
    object.DestroyChildren();
}

void TileMapManager::AdoptTerrainSkin() {
    gameManager.terrainManager->SetTerrainSkin(SkinOfMap());
}

void TileMapManager::RefreshAllTiles() {
    // Whatever an earlier call built is removed, so that a second refresh does not lay one arena
    // over another.
    ClearTileMaps();
    object.Child("Ground").Add<Ground>(gameManager);
    PlantTallGrass();
    // Without roofs the list stays empty, so IsUnderClosedRoof answers false everywhere and the
    // calls of each frame do nothing.
    if (!Shared().IsDefenseMode()) InitRoofTiles();
    isMapLoaded = true;
}

void TileMapManager::PlantTallGrass() {
    TallGrassRow::Blades blades;
    // Only lands in use get their pictures looked up; the other entries stay as they were
    // constructed. SkinsInUse covers whatever SkinAt can answer at this moment, so the grass has
    // to be planted after the looks are known.
    for (const TerrainSkin skin : gameManager.terrainManager->SkinsInUse()) {
        blades[static_cast<std::size_t>(skin)] = {scene.sprites.Find(TerrainPicture(skin, "blades-1")),
                                                  scene.sprites.Find(TerrainPicture(skin, "blades-2"))};
    }
    SceneObject& grass = object.Child("TallGrass");
    const GameGrid& grid = Shared().gridManager->terrainGrid;
    for (int row = 0; row < grid.Height(); ++row) {
        // Rows of the array are counted from 0, while TallGrassRow wants the coordinate of the
        // map. Column 0 serves for the whole row, as only y is used.
        const int y = grid.GetXYCoordinateFromArrayPosition({0, row}).y;
        grass.Add<TallGrassRow>(gameManager, blades, y, TallGrassRow::Half::BACK);
        grass.Add<TallGrassRow>(gameManager, blades, y, TallGrassRow::Half::FRONT);
    }
}

void TileMapManager::InitRoofTiles() {
    const GridManager& grids = *Shared().gridManager;
    // An empty cell, with id 0, and an id that is not among the known objects both count as
    // UNINITIALIZED.
    const ObjectAtCell objectAt = [&](Vector2i cell) {
        const std::uint16_t id = grids.currentGrid.GetValueUsingXYCoordinate(cell);
        const ObjectType* type = id == 0 ? nullptr : gameManager.allGameObjectTypes.Find(id);
        return type ? *type : ObjectType::UNINITIALIZED;
    };
    SceneObject& parent = object.Child("Roofs");
    for (BuildingGroup& house : GenerateBuildingGroups(grids.terrainGrid, objectAt)) {
        // The first floor cell decides for the whole house, so each group needs at least one. It
        // is read before the group is moved into its roof on the next line.
        const TerrainSkin land = gameManager.terrainManager->SkinAt(house.floorPositions.front());
        roofs.push_back(&parent.Add<Roof>(std::move(house), land));
    }
}

bool TileMapManager::IsUnderClosedRoof(Vector2 position) const {
    // Cells have their middle on whole numbers: (3.4, 7.6) in the coordinates of the rules lies in
    // cell (3, 8).
    const Vector2i cell = Vector2i::Round(ToKess(position));
    return std::ranges::any_of(roofs, [cell](const Roof* roof) { return roof->Hides(cell); });
}

void TileMapManager::UpdateRoofVisibility(const PlayerHandler& viewer) const {
    for (Roof* roof : roofs)
        roof->UpdateVisibility(viewer, Shared().gameData->clientSideLightingRange);
}

void TileMapManager::ShineThroughRoofs(const std::vector<Rectangle>& fighters) const {
    for (Roof* roof : roofs)
        roof->ShineThrough(fighters);
}

TerrainSkin TileMapManager::FindTerrainSkinAt(Vector2 position) const {
    return gameManager.terrainManager->SkinAt(Vector2i::Round(ToKess(position)));
}

// The first that applies wins: the waiting area while players are awaited, then the skin wanted by
// the configuration, then the biome of the loaded map.
TerrainSkin TileMapManager::SkinOfMap() const {
    const SharedGameManager& shared = Shared();
    if (shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS) return TerrainSkin::WAITING_AREA;
    if (const auto skin = gameManager.configManager->WantedTerrainSkin()) return *skin;
    const auto* map = shared.configurationManager->GetMapSetDataByFilename(shared.loadedTemplateFileName);
    if (!map) {
        Log().Error("GetBackgroundForCurrentMapBiome could not find MapSetData for filename '{0}'",
                    shared.loadedTemplateFileName);
    }
    // An unknown map is logged and then treated as forest, which like any biome not listed here
    // ends in DEFAULT.
    switch (map ? map->biome() : ::MapSetData::FOREST) {
        case ::MapSetData::LAVA:
            return TerrainSkin::LAVA;
        case ::MapSetData::SNOW:
            return TerrainSkin::SNOW;
        case ::MapSetData::DESERT:
            return TerrainSkin::DESERT;
        default:
            return TerrainSkin::DEFAULT;
    }
}

}  // namespace zandrel
