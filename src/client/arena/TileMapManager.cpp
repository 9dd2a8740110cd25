#include "client/arena/TileMapManager.h"

#include "MapSetData.pb.h"

#include "client/app/GameManager.h"
#include "client/arena/Ground.h"
#include "client/arena/TallGrassRow.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TerrainPictures.h"
#include "client/startup/ClientConfigManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void TileMapManager::ResetState() {
    ClearTileMaps();
    isMapLoaded = false;
}

void TileMapManager::ClearTileMaps() {
    object.DestroyChildren();
}

void TileMapManager::RefreshAllTiles() {
    ClearTileMaps();
    const TerrainSkin skin = SkinOfMap();
    gameManager.terrainManager->SetTerrainSkin(skin);
    object.Child("Ground").Add<Ground>(gameManager, skin);

    const TallGrassRow::Blades blades{scene.sprites.Find(TerrainPicture(skin, "blades-1")),
                                      scene.sprites.Find(TerrainPicture(skin, "blades-2"))};
    SceneObject& grass = object.Child("TallGrass");
    const GameGrid& grid = Shared().gridManager->terrainGrid;
    for (int row = 0; row < grid.Height(); ++row) {
        const int y = grid.GetXYCoordinateFromArrayPosition({0, row}).y;
        grass.Add<TallGrassRow>(gameManager, blades, y, TallGrassRow::Half::BACK);
        grass.Add<TallGrassRow>(gameManager, blades, y, TallGrassRow::Half::FRONT);
    }
    isMapLoaded = true;
}

TerrainSkin TileMapManager::FindTerrainSkinInUse() const {
    return gameManager.terrainManager->currentTerrainSkin;
}

TerrainSkin TileMapManager::SkinOfMap() const {
    const SharedGameManager& shared = Shared();
    if (shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS) return TerrainSkin::WAITING_AREA;
    if (const auto skin = gameManager.configManager->WantedTerrainSkin()) return *skin;
    const auto* map = shared.configurationManager->GetMapSetDataByFilename(shared.loadedTemplateFileName);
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
