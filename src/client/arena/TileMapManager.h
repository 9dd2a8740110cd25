#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class PlayerHandler;
class Roof;

/// Shows the arena of a map: the ground, the tall grass that one walks into, and the roofs.
class TileMapManager final : public ClientManagerBehaviour {
public:
    /// Before another map is placed.
    void ResetState();
    /// As soon as it is known which map comes: what stands on it wears the colours of its land.
    void AdoptTerrainSkin();
    /// Once the map lies. What changes later is seen at once.
    void RefreshAllTiles();
    void ClearTileMaps();
    bool IsMapLoaded() const { return isMapLoaded; }

    /// Of the land on which something stands there.
    TerrainSkin FindTerrainSkinAt(Vector2 position) const;

    /// Each frame: the roof of a house fades while the player sees into it.
    void UpdateRoofVisibility(const PlayerHandler& viewer) const;
    /// Each frame: whom the player may see behind a house, and what of the world they cover.
    void ShineThroughRoofs(const std::vector<Rectangle>& fighters) const;
    bool IsUnderClosedRoof(Vector2 position) const;

    /// What its land looks like today.
    TerrainSkin SkinOfMap() const;

private:
    void PlantTallGrass();
    void InitRoofTiles();

    std::vector<Roof*> roofs;
    bool isMapLoaded = false;
};

}  // namespace zandrel
