#pragma once

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// Draws the ground and the walls of the arena.
class TileMapManager final : public ClientManagerBehaviour {
public:
    /// Before another map is placed.
    void ResetState();
    /// Once a map lies: each cell chooses its picture by what lies around it.
    void RefreshAllTiles();
    void ClearTileMaps();
    bool IsMapLoaded() const;

    TerrainSkin FindTerrainSkinInUse() const;
};

}  // namespace zandrel
