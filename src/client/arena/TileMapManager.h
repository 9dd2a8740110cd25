#pragma once

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"

namespace zandrel {

/// Shows the arena of a map: the ground, and the tall grass that one walks into.
class TileMapManager final : public ClientManagerBehaviour {
public:
    /// Before another map is placed.
    void ResetState();
    /// Once a map lies: dresses it in its own skin. What changes later is seen at once.
    void RefreshAllTiles();
    void ClearTileMaps();
    bool IsMapLoaded() const { return isMapLoaded; }

    TerrainSkin FindTerrainSkinInUse() const;

private:
    TerrainSkin SkinOfMap() const;

    bool isMapLoaded = false;
};

}  // namespace zandrel
