#pragma once

#include <cstdint>
#include <unordered_map>

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"
#include "engine/scene/Vector2.h"
#include "rules/configuration/TerrainType.h"
#include "schema/Types.h"

namespace zandrel {

/// Keeps what is drawn of the ground in step with the grid that the rules read.
class TerrainManager final : public ClientManager {
public:
    using ClientManager::ClientManager;

    /// An id of 0 stands for ground that belongs to the map and never goes.
    void SetTileAtPosition(Vector2 position, TerrainType type, int serverID, bool showFog, std::uint16_t extraBits);
    /// Leaves the cell empty.
    void ClearTileAtPosition(Vector2 position, int serverID);
    /// A tile of the ground that the server has taken away; false for an id without one. Its cell turns to grass, or
    /// stays empty while a whole map goes.
    bool DeleteTile(int serverID, ObjectType type, bool wholeMapGoes);
    void Clear();

    /// For the ground, the edges and whatever else looks different on snow.
    void SetTerrainSkin(TerrainSkin skin);
    TerrainSkin currentTerrainSkin = TerrainSkin::DEFAULT;

private:
    void SetShowFog(Vector2 position, bool showFog) const;

    std::unordered_map<int, Vector2> terrainObjectPositions;  // by their server ids
};

}  // namespace zandrel
