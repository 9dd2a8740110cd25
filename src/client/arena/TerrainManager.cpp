/*
 * Writes the ground into the terrain grid that the rules share, and keeps beside it the position
 * of each tile by server id and the extra bits of cells that look different. A tile that goes is
 * named by its id alone, so DeleteTile depends on what SetTileAtPosition remembered.
 * SetTerrainSkin empties the looks and therefore has to come before the tiles of a map are placed,
 * or their extra bits are lost. Clear forgets the ids only; the grid and the looks stay as they
 * are.
 */
#include "client/arena/TerrainManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/objects/KessExtensions.h"
#include "client/player/PlayerHandler.h"
#include "rules/map/GridManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

void TerrainManager::SetTileAtPosition(Vector2 position, TerrainType type, int serverID, bool showFog,
                                       std::uint16_t extraBits) {
    Shared().gridManager->terrainGrid.Set(ToKess(position), static_cast<std::uint16_t>(type));
    if (serverID != 0) terrainObjectPositions[serverID] = position;
    SetShowFog(position, showFog);
    RememberLook(position, extraBits);
}

void TerrainManager::ClearTileAtPosition(Vector2 position, int serverID) {
    Shared().gridManager->terrainGrid.Set(ToKess(position), static_cast<std::uint16_t>(TerrainType::UNINITIALIZED));
    terrainObjectPositions.erase(serverID);
    SetShowFog(position, false);
}

void TerrainManager::DeleteTile(int serverID, bool wholeMapGoes) {
    const auto found = terrainObjectPositions.find(serverID);
    if (found == terrainObjectPositions.end()) return;
    // Copied, because the grass branch erases the entry before it uses the position.
    const Vector2 position = found->second;
    if (wholeMapGoes) {
        ClearTileAtPosition(position, serverID);
    } else {
        terrainObjectPositions.erase(found);
        // The id 0 keeps the new grass out of the table, and extra bits of 0 let the cell keep its
        // land.
        SetTileAtPosition(position, TerrainType::REGULAR_GRASS, 0, false, 0);
    }
}

void TerrainManager::Clear() {
    terrainObjectPositions.clear();
}

void TerrainManager::SetTerrainSkin(TerrainSkin skin) {
    currentTerrainSkin = skin;
    looks.clear();
    gameManager.cameraManager->SetBackgroundColorToMatchTerrainSkin(skin);
}

// What is laid there later belongs to the same land.
void TerrainManager::RememberLook(Vector2 position, std::uint16_t extraBits) {
    // The table is first made when a cell has something to say; until then it stays empty and
    // costs nothing.
    if (extraBits == 0 && looks.empty()) return;
    const GameGrid& grid = Shared().gridManager->terrainGrid;
    // A place outside the grid would give an index outside the table.
    if (!grid.IsWithinGrid(ToKess(position))) return;
    const auto width = static_cast<std::size_t>(grid.Width());
    looks.resize(width * static_cast<std::size_t>(grid.Height()));
    const Vector2i place = grid.GetArrayPositionFromWorldPosition(ToKess(position));
    std::uint16_t& look = looks[static_cast<std::size_t>(place.y) * width + static_cast<std::size_t>(place.x)];
    if (extraBits != 0) {
        // The mark keeps the entry from ever becoming 0, which means nothing said. Bits of 0x0005
        // are stored as 0x8005; when a plain tile follows, 0x8000 is left, so the cell still
        // belongs to DEFAULT and not to the skin of the map.
        look = extraBits | TileBits::UNUSED;
    } else {
        // Picture and flip belonged to the former tile and go. An entry of 0 stays 0.
        look &= TileBits::UNUSED | TileBits::LAND;
    }
}

std::optional<TileBits> TerrainManager::GetExtraBits(Vector2i cell) const {
    if (looks.empty()) return std::nullopt;
    const GameGrid& grid = Shared().gridManager->terrainGrid;
    const Vector2i place = grid.GetArrayPositionFromXYCoordinate(cell);
    // With a width of 40, column 42 reads column 39 and column -3 reads column 0.
    const int column = std::clamp(place.x, 0, grid.Width() - 1);
    const int row = std::clamp(place.y, 0, grid.Height() - 1);
    const std::uint16_t look = looks[static_cast<std::size_t>(row * grid.Width() + column)];
    return look == 0 ? std::nullopt : std::optional(TileBits(look));
}

TerrainSkin TerrainManager::SkinAt(Vector2i cell) const {
    const std::optional<TileBits> look = GetExtraBits(cell);
    return look ? look->land : currentTerrainSkin;
}

std::vector<TerrainSkin> TerrainManager::SkinsInUse() const {
    std::vector<TerrainSkin> skins{currentTerrainSkin};
    for (const std::uint16_t look : looks) {
        // A cell without an entry wears the skin of the map, just as SkinAt answers for it.
        const TerrainSkin land = look == 0 ? currentTerrainSkin : TileBits(look).land;
        if (std::ranges::find(skins, land) == skins.end()) skins.push_back(land);
    }
    return skins;
}

void TerrainManager::SetShowFog(Vector2 position, bool showFog) const {
    // Fog is kept with the player being watched; while there is none, the call changes nothing.
    const PlayerHandler* viewer = gameManager.GetPlayerBeingWatched();
    if (viewer)
        viewer->sharedPlayerComponent->sharedLightingManager->SetShowFogAtWorldPosition(ToKess(position), showFog);
}

}  // namespace zandrel
