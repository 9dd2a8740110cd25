/*
 * Places an airdrop chest at a random free spot inside a given zone. DropInto spends one of the
 * airdrops left, lets FindAirdropPosition draw points until IsAreaFree accepts one, and creates
 * the chest there with its start statistics and random content. ResetState has to run before
 * another match can have its airdrop.
 */
#include "simulation/match/Airdrops.h"

#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void Airdrops::DropInto(const SetMapPoisonExtentsEvent& zone) {
    const bool isEnabled = Shared().configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_AIRDROP);
    // With the flag off the method returns before the count is lowered, so the airdrop stays
    // available.
    if (numAirdropsLeft <= 0 || !isEnabled) return;
    --numAirdropsLeft;
    const std::optional<KessVec2> position = FindAirdropPosition(zone);
    if (!position) return;
    CreateObjectEvent event;
    event.objectType = ObjectType::INGAME_CHEST_AIRDROP;
    event.xStartPosition = position->x;
    event.yStartPosition = position->y;
    event.startSimulationTime = zandrelManager.serverTime;
    event.statistics = Data().GetAllStartStatsForObjectType(event.objectType);
    event.metaLevel = 1;
    event.subItems = Shared().GetRandomContentForInGameChest(event.objectType);
    zandrelManager.objectManager->CreateObject(event);
}

std::optional<KessVec2> Airdrops::FindAirdropPosition(const SetMapPoisonExtentsEvent& zone) const {
    constexpr int TRIES = 50;
    constexpr float MARGIN = 2;
    GridManager& grids = *Shared().gridManager;
    for (int tried = 0; tried < TRIES; ++tried) {
        // The margin keeps the centre off the zone's edge: with centerX 50 and halfSizeX 10 the
        // draw lies between 42 and 58, before snapping to the grid.
        const float x = zone.centerX + (zone.halfSizeX - MARGIN) * grids.GetUnsyncedRNG().Float(-1, 1);
        const float y = zone.centerY + (zone.halfSizeY - MARGIN) * grids.GetUnsyncedRNG().Float(-1, 1);
        const KessVec2 position = grids.SnapPointToGrid({x, y});
        if (IsAreaFree(position)) return position;
    }
    return std::nullopt;
}

// Tests 16 points, from 1 below to 2 above the position on both axes, and stops at the first
// blocked one.
bool Airdrops::IsAreaFree(KessVec2 position) const {
    for (const float y : {-1.0F, 0.0F, 1.0F, 2.0F}) {
        for (const float x : {-1.0F, 0.0F, 1.0F, 2.0F}) {
            if (IsLocationBlockedForAirdrop(position + KessVec2{x, y})) return false;
        }
    }
    return true;
}

bool Airdrops::IsLocationBlockedForAirdrop(KessVec2 position) const {
    constexpr float DISTANCE_TO_PLAYERS = 4;
    const GridManager& grids = *Shared().gridManager;
    // Only the low eight bits of the grid value are taken as the terrain type.
    const auto terrain = static_cast<TerrainType>(grids.terrainGrid.Get(position) & 0xFFU);
    if (grids.currentGrid.Get(position) != 0 || terrain == TerrainType::TALL_GRASS || terrain == TerrainType::WATER) {
        return true;
    }
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        const bool isLive = player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning();
        const KessVec2 place = player->gameObject->transform.position;
        // Measured from each tested point, not just the centre; a player exactly 4 away does not
        // block.
        if (isLive && KessVec2::Distance(place, position) < DISTANCE_TO_PLAYERS) return true;
    }
    return false;
}

}  // namespace zandrel
