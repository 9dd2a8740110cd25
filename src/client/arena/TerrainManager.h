#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"
#include "client/arena/TileBits.h"
#include "engine/scene/Vector2.h"
#include "rules/configuration/TerrainType.h"
#include "rules/math/Vector2i.h"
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
    /// A tile of the ground that the server has taken away. Its cell turns to grass, or stays empty while a whole map
    /// goes.
    void DeleteTile(int serverID, bool wholeMapGoes);
    void Clear();

    /// For a new map: the ground, the edges and whatever else looks different on snow.
    void SetTerrainSkin(TerrainSkin skin);
    TerrainSkin currentTerrainSkin = TerrainSkin::DEFAULT;
    /// A map can say of single cells that they belong to another land, and how they look there. Beyond the map, the
    /// nearest cell counts.
    TerrainSkin SkinAt(Vector2i cell) const;
    std::optional<TileBits> GetExtraBits(Vector2i cell) const;
    /// That of the map first.
    std::vector<TerrainSkin> SkinsInUse() const;

private:
    void SetShowFog(Vector2 position, bool showFog) const;
    void RememberLook(Vector2 position, std::uint16_t extraBits);

    std::unordered_map<int, Vector2> terrainObjectPositions;  // by their server ids
    std::vector<std::uint16_t> looks;  // by array position, row by row; 0: nothing said. Empty on most maps
};

}  // namespace zandrel
