#include "client/arena/TileMapManager.h"

#include "client/app/GameManager.h"
#include "client/arena/TerrainManager.h"
#include "engine/draw/TileMap.h"

namespace zandrel {

namespace {

Color ColorOf(TerrainType type) {
    switch (type) {
        case TerrainType::CASTLE_FLOOR:
            return Color::Hex(0xd3ad78);
        case TerrainType::TALL_GRASS:
            return Color::Hex(0x62ad45);
        case TerrainType::WATER:
            return Color::Hex(0x2fa9c9);
        case TerrainType::ROAD:
            return Color::Hex(0xdcc08c);
        default:
            return Color::Hex(0x7cb350);
    }
}

}  // namespace

TileMapManager::TileMapManager() : terrainTileMap(object.Child("TerrainTileMap").Add<TileMap>()) {
    terrainTileMap.SetLayer("Background");
    auto plain = std::make_shared<Sprite>();
    plain->pixelsPerUnit = 1;
    for (std::size_t type = 0; type < NUM_TERRAIN_TYPES; ++type) {
        tiles[type].sprite = plain;
        tiles[type].color = ColorOf(static_cast<TerrainType>(type));
    }
}

void TileMapManager::ResetState() {
    ClearTileMaps();
    isMapLoaded = false;
}

void TileMapManager::RefreshAllTiles() {
    terrainTileMap.RefreshAll();
    isMapLoaded = true;
}

void TileMapManager::ClearTileMaps() {
    terrainTileMap.Clear();
}

void TileMapManager::SetTerrainTileAtPosition(Vector2 position, TerrainType type, std::uint16_t /*extraBits*/) {
    terrainTileMap.SetTile(terrainTileMap.CellOf(position), &tiles.at(static_cast<std::size_t>(type)));
}

void TileMapManager::RemoveTerrainTileAtPosition(Vector2 position) {
    terrainTileMap.SetTile(terrainTileMap.CellOf(position), nullptr);
}

void TileMapManager::SetTerrainTileColor(Vector2 position, float grey) {
    terrainTileMap.SetColor(terrainTileMap.CellOf(position), {grey, grey, grey, 1});
}

TerrainSkin TileMapManager::FindTerrainSkinInUse() const {
    return gameManager.terrainManager->currentTerrainSkin;
}

}  // namespace zandrel
