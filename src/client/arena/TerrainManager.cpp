#include "client/arena/TerrainManager.h"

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
                                       std::uint16_t /*extraBits*/) {
    Shared().gridManager->terrainGrid.Set(ToKess(position), static_cast<std::uint16_t>(type));
    if (serverID != 0) terrainObjectPositions[serverID] = position;
    SetShowFog(position, showFog);
}

void TerrainManager::ClearTileAtPosition(Vector2 position, int serverID) {
    Shared().gridManager->terrainGrid.Set(ToKess(position), static_cast<std::uint16_t>(TerrainType::UNINITIALIZED));
    terrainObjectPositions.erase(serverID);
    SetShowFog(position, false);
}

bool TerrainManager::DeleteTile(int serverID, ObjectType /*type*/, bool wholeMapGoes) {
    const auto found = terrainObjectPositions.find(serverID);
    if (found == terrainObjectPositions.end()) return false;
    const Vector2 position = found->second;
    if (wholeMapGoes) {
        ClearTileAtPosition(position, serverID);
    } else {
        terrainObjectPositions.erase(found);
        SetTileAtPosition(position, TerrainType::REGULAR_GRASS, 0, false, 0);
    }
    return true;
}

void TerrainManager::Clear() {
    terrainObjectPositions.clear();
}

void TerrainManager::SetTerrainSkin(TerrainSkin skin) {
    currentTerrainSkin = skin;
    gameManager.cameraManager->SetBackgroundColorToMatchTerrainSkin(skin);
}

void TerrainManager::SetShowFog(Vector2 position, bool showFog) const {
    const PlayerHandler* player = gameManager.localPlayer;
    if (player)
        player->sharedPlayerComponent->sharedLightingManager->SetShowFogAtWorldPosition(ToKess(position), showFog);
}

}  // namespace zandrel
