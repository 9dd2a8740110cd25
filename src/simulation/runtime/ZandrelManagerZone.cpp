// What the server does when the safe zone is announced.

#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/map/TerrainType.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

// Announces a new zone to the players and may drop a chest inside it. When no zone is due, nothing
// happens, so each airdrop is tied to an announcement.
void ZandrelManager::UpdateMapPoisonExtents() {
    SharedGameManager& shared = *sharedGameManager;
    const auto zone = shared.mapPoisonManager->GenerateServerToClientMapPoisonExtents(true);
    if (!zone) return;
    networkManager->SendEventToAllPlayers(*zone);
    if (numAirdropsLeft <= 0 ||
        !shared.configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_AIRDROP)) {
        return;
    }
    // Counted before the search, so a zone without a free place uses up its airdrop as well.
    --numAirdropsLeft;
    KessVec2 position;
    if (!FindAirdropPosition(*zone, position)) return;
    CreateObjectEvent event;
    event.objectType = ObjectType::INGAME_CHEST_AIRDROP;
    event.xStartPosition = position.x;
    event.yStartPosition = position.y;
    event.startSimulationTime = serverTime;
    event.statistics = shared.gameData->GetAllStartStatsForObjectType(event.objectType);
    event.metaLevel = 1;
    event.subItems = shared.GetRandomContentForInGameChest(event.objectType);
    objectManager->CreateObject(event);
}

// Tries random places in the zone, up to 50, and takes the first free one. The bound keeps a
// crowded map from holding up the server step.
bool ZandrelManager::FindAirdropPosition(const SetMapPoisonExtentsEvent& zone, KessVec2& airdropPosition) {
    constexpr int TRIES = 50;
    constexpr float MARGIN = 2;
    GridManager& grids = *sharedGameManager->gridManager;
    const auto isFree = [&](KessVec2 place) {
        // Tests 16 points, from one unit below and left of the place to two units above and right
        // of it. One blocked point rejects the place.
        for (const float y : {-1.0F, 0.0F, 1.0F, 2.0F}) {
            for (const float x : {-1.0F, 0.0F, 1.0F, 2.0F}) {
                if (IsLocationBlockedForAirdrop(place + KessVec2{x, y})) return false;
            }
        }
        return true;
    };
    for (int tried = 0; tried < TRIES; ++tried) {
        // The margin keeps the centre of the drop off the edge: with a centre of 100 and a half
        // size of 20, x falls between 82 and 118.
        const float x = zone.centerX + (zone.halfSizeX - MARGIN) * grids.GetUnsyncedRNG().Float(-1, 1);
        const float y = zone.centerY + (zone.halfSizeY - MARGIN) * grids.GetUnsyncedRNG().Float(-1, 1);
        // Snapped before the test, so that the place tested is exactly the one returned.
        airdropPosition = grids.SnapPointToGrid({x, y});
        if (isFree(airdropPosition)) return true;
    }
    // Clears the last rejected place, so that the caller cannot mistake it for a result.
    airdropPosition = {};
    return false;
}

// A point is blocked by an object in its cell, by tall grass or water, or by a living or spawning
// player closer than 4. As the caller tests 16 points, a player has to be that far from each of
// them.
bool ZandrelManager::IsLocationBlockedForAirdrop(KessVec2 position) const {
    constexpr float DISTANCE_TO_PLAYERS = 4;
    const GridManager& grids = *sharedGameManager->gridManager;
    // The terrain type is the low byte of the cell, as in SaveCastleTemplate.
    const auto terrain = static_cast<TerrainType>(grids.terrainGrid.Get(position) & 0xFFU);
    if (grids.currentGrid.Get(position) != 0 || terrain == TerrainType::TALL_GRASS || terrain == TerrainType::WATER) {
        return true;
    }
    for (const auto& [actorNumber, player] : playerComponents) {
        const bool isLive = player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning();
        const KessVec2 place = player->gameObject->transform.position;
        if (isLive && KessVec2::Distance(place, position) < DISTANCE_TO_PLAYERS) return true;
    }
    return false;
}

}  // namespace zandrel
