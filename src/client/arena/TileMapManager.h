#pragma once

#include <array>
#include <cstdint>

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"
#include "engine/draw/Tile.h"
#include "engine/scene/Vector2.h"
#include "rules/configuration/TerrainType.h"

namespace zandrel {

class TileMap;

/// Draws the ground and the walls of the arena.
class TileMapManager final : public ClientManagerBehaviour {
public:
    TileMapManager();

    /// Before another map is placed.
    void ResetState();
    /// Once a map lies: each cell chooses its picture by what lies around it.
    void RefreshAllTiles();
    void ClearTileMaps();
    bool IsMapLoaded() const { return isMapLoaded; }

    void SetTerrainTileAtPosition(Vector2 position, TerrainType type, std::uint16_t extraBits);
    void RemoveTerrainTileAtPosition(Vector2 position);
    /// From 0, black, to 1, as it is. Cells whose colour is locked stay as they are.
    void SetTerrainTileColor(Vector2 position, float grey);

    TerrainSkin FindTerrainSkinInUse() const;

private:
    static constexpr std::size_t NUM_TERRAIN_TYPES = static_cast<std::size_t>(TerrainType::NO_BUILD_RED) + 1;

    std::array<PlainTile, NUM_TERRAIN_TYPES> tiles;
    TileMap& terrainTileMap;
    bool isMapLoaded = false;
};

}  // namespace zandrel
