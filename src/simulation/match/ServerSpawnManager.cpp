/*
 * Chooses places in the match: for roaming enemies, for players who begin, and for things that
 * fall around a point. Enemies follow a timetable per player under a cap for the whole room. The
 * other two share one search grid, which holds danger values while a start place is sought and
 * marks of used places otherwise, so each must clear what the other left. ResetState fits that
 * grid to the map and has to run before either search.
 */
#include "simulation/match/ServerSpawnManager.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/ObjectKinds.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Marks of the search for free places
constexpr std::uint16_t TAKEN = 1;
// Also serves as the danger of a solid cell, where it outweighs the 800 beside a gold mine.
constexpr std::uint16_t BLOCKED = 1000;

constexpr int MOST_ROAMING_ENEMIES = 2;

/// How far the danger of something reaches, in cells, and how great it is beside it.
struct Danger {
    int reach;
    int base;
};

}  // namespace

ServerSpawnManager::ServerSpawnManager(ZandrelManager& manager)
    : ServerManager(manager), spawnSearchGrid(*manager.sharedGameManager) {}

void ServerSpawnManager::ResetState() {
    spawnedAIServerObjectIDs.clear();
    // Timetables start from zero again in the next match.
    playerIDToSpawnTickTimer.clear();
    const GridManager& grids = *Shared().gridManager;
    spawnSearchGrid.InitializeWithSize(grids.GetGridWidth(), grids.GetGridHeight(), 1);
}

void ServerSpawnManager::AddSpawnedAI(int id) {
    spawnedAIServerObjectIDs.insert(id);
}

void ServerSpawnManager::RemoveSpawnedAI(int id) {
    spawnedAIServerObjectIDs.erase(id);
}

// --- Roaming enemies -----------------------------------------------------------------------------------------------

bool ServerSpawnManager::GlobalSpawnCapHit() const {
    return spawnedAIServerObjectIDs.size() >= MOST_ROAMING_ENEMIES;
}

void ServerSpawnManager::HalfSecondUpdate() {
    // While the cap is reached no timetable advances, so enemies that were due are delayed rather
    // than dropped.
    if (Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS || Data().freeBuildingForCastleLayout ||
        !Shared().ShouldSpawnNPCEnemies() || GlobalSpawnCapHit()) {
        return;
    }
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        if (!player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) continue;
        const ObjectType enemy = AdvanceTimetable(static_cast<std::uint16_t>(actorNumber));
        if (enemy == ObjectType::UNINITIALIZED) continue;
        SpawnEnemyNear(player->gameObject->transform.position, enemy);
        // Tested again after each player, since one update can fill the cap. Players further on
        // keep their timers unchanged for this update.
        if (GlobalSpawnCapHit()) return;
    }
}

ObjectType ServerSpawnManager::AdvanceTimetable(std::uint16_t playerID) {
    // A player without an entry gets one that starts at 0.
    int& timer = playerIDToSpawnTickTimer[playerID];
    ++timer;
    for (const auto& [second, enemy] : Data().enemySpawns) {
        // The timer counts half seconds, so an enemy listed for second 30 comes at the 60th
        // update. Of two entries for the same second only the first is used.
        if (second * 2 == timer) return enemy;
    }
    // Starts the timetable over once its last entry has passed: with that entry at second 90, the
    // timer returns to 0 at 181. This relies on the entries being sorted by time.
    if (!Data().enemySpawns.empty() && timer > Data().enemySpawns.back().first * 2) timer = 0;
    return ObjectType::UNINITIALIZED;
}

int ServerSpawnManager::GetRandomGridDirection() {
    return Shared().simpleRNG.GetIntFromInclusiveRange(-1, 1);
}

void ServerSpawnManager::SpawnEnemyNear(KessVec2 position, ObjectType enemy) {
    constexpr float NEAREST = 5;
    const GridManager& grids = *Shared().gridManager;
    KessVec2 step;
    // Drawn again when both parts are 0, as a step of zero would keep the walk below on one cell
    // forever.
    while (step == KessVec2::ZERO) {
        step.x = static_cast<float>(GetRandomGridDirection());
        step.y = static_cast<float>(GetRandomGridDirection());
    }
    // Walks outward in one of eight directions from five steps away, which is about 7 cells on a
    // diagonal. Water and occupied cells are stepped over. If the border comes first, no enemy
    // appears and the timetable has moved on regardless.
    for (KessVec2 cell = grids.SnapPointToGrid(position) + step * NEAREST; grids.IsWithinBoundary(cell); cell += step) {
        // The kind of terrain sits in the low byte; the higher bits must be masked off before
        // comparing.
        const bool isWater = (grids.terrainGrid.Get(cell) & 0xFFU) == static_cast<unsigned>(TerrainType::WATER);
        if (isWater || grids.currentGrid.Get(cell) != 0) continue;
        const std::uint16_t team = Shared().IsDefenseMode() ? SharedGameManager::SOLA_TEAM_ID : std::uint16_t{0};
        const ZandrelObject* created = zandrelManager.objectManager->CreateObject(enemy, 0, team, cell, 1);
        // Only an enemy that was really made counts against the cap.
        if (created) AddSpawnedAI(created->serverObjectID);
        return;
    }
}

// --- Where players begin -------------------------------------------------------------------------------------------

KessVec2 ServerSpawnManager::GetSpawnPositionForPlayer(std::uint16_t requestingPlayerID) {
    GridManager& grids = *Shared().gridManager;
    if (Shared().HasRedAndBlueTeams()) {
        const std::uint16_t team = zandrelManager.serverTeamManager->GetTeamID(requestingPlayerID);
        if (team != SharedGameManager::SOLA_TEAM_ID && team != SharedGameManager::LUMA_TEAM_ID) {
            Log().Warn(
                "GetSpawnPositionForPlayer() found a player not in Red or Blue teams: {0} in team {1} this should not "
                "happen, see PlayerComponent EnsureRedvsBlueTeam",
                requestingPlayerID, team);
        }
        // A team without a place on the map is not an error: the search goes on to the places
        // below and in the end to the edge of the map.
        if (const auto place = grids.GetSpawnPositionForTeamID(team)) return KeepApart(*place, requestingPlayerID);
    }
    if (Shared().IsDefenseMode() || Shared().IsTutorialMode()) {
        const auto place = grids.GetSpawnPositionForTeamID(SharedGameManager::LUMA_TEAM_ID);
        if (place) return KeepApart(*place, requestingPlayerID);
    }
    return FindSafeCellNear(DrawPlaceAtEdge(), requestingPlayerID);
}

KessVec2 ServerSpawnManager::KeepApart(KessVec2 place, std::uint16_t requestingPlayerID) const {
    constexpr KessVec2 NAME{3, 0.9F};  // what the sign over somebody's head takes up
    constexpr int MOST_STEPS = 6;
    const auto isFree = [&](KessVec2 other) {
        for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
            // The player who asks may already stand somewhere and must not block the place;
            // spectators do not count either.
            if (actorNumber == requestingPlayerID || player->sharedPlayerComponent->IsSpectator()) continue;
            const KessVec2 way = player->gameObject->transform.position - other;
            // Both distances must be small for signs to overlap: somebody 2 to the side and 0.5
            // above is too near, but at 2 and 1 there is room.
            if (std::abs(way.x) < NAME.x && std::abs(way.y) < NAME.y) return false;
        }
        return true;
    };
    const GridManager& grids = *Shared().gridManager;
    // The place given by the map is taken without asking CanPlayerSpawnAt, which only the
    // alternatives must pass.
    if (isFree(place)) return place;
    grids.FindAvailablePositionNear(place, MOST_STEPS,
                                    [&](KessVec2 other) { return isFree(other) && grids.CanPlayerSpawnAt(other); });
    return place;
}

// A few steps inside one of the four edges.
KessVec2 ServerSpawnManager::DrawPlaceAtEdge() {
    constexpr float MARGIN = 4;
    SimpleRNG& generator = Shared().simpleRNG;
    const GridManager& grids = *Shared().gridManager;
    const bool isHorizontal = generator.GetUniform() < 0.5;
    const auto along = static_cast<float>(generator.GetUniform());
    const float side = generator.GetUniform() >= 0.5 ? -1 : 1;
    // The map is centered on zero, so this is the farthest distance from the middle: a width of 61
    // gives 30 - 4 = 26. With 0.25 drawn for the position along the edge, the place lies at -13.
    const float halfWidth = static_cast<float>(grids.GetGridWidth() - 1) * 0.5F - MARGIN;
    const float halfHeight = static_cast<float>(grids.GetGridHeight() - 1) * 0.5F - MARGIN;
    const KessVec2 place = isHorizontal ? KessVec2{halfWidth * (2 * along - 1), halfHeight * side}
                                        : KessVec2{halfWidth * side, halfHeight * (2 * along - 1)};
    return grids.SnapPointToGrid(place);
}

// The least dangerous cell around, judged by all that a player there would see.
KessVec2 ServerSpawnManager::FindSafeCellNear(KessVec2 center, std::uint16_t requestingPlayerID) {
    constexpr int SEARCHED = 4;
    spawnSearchGrid.Clear();
    lastSearchPos.reset();  // the next search for free places must not take danger for its own marks
    KessAABB view;
    view.SetCenterExtents(center, Data().defaultPlayerAABBViewExtents);
    for (const KessBody* body : Shared().kessamarManager->world->QueryAABB(view, {})) {
        const PhysicsComponent* seen = PhysicsComponent::Of(body);
        // The player's own body is left out, or it would frighten the player away from where it
        // stands.
        if (seen && seen->GetServerID() != requestingPlayerID) AddDangerValuesForObjectType(*seen, body->Position());
    }
    // From a random corner, so that equal cells do not always give the same one.
    const int xStep = Shared().simpleRNG.GetUniform() > 0.5 ? -1 : 1;
    const int yStep = Shared().simpleRNG.GetUniform() > 0.5 ? -1 : 1;
    const Vector2i middle = spawnSearchGrid.GetXYCoordinateFromWorldPosition(center);
    KessVec2 safest = center;
    // Starts at the highest value a cell can hold. A cell filled to that limit is never chosen,
    // and if no cell qualifies the center is returned.
    int smallestDanger = std::numeric_limits<std::uint16_t>::max();
    for (int x = -SEARCHED; x <= SEARCHED; ++x) {
        for (int y = -SEARCHED; y <= SEARCHED; ++y) {
            const Vector2i cell{middle.x + x * xStep, middle.y + y * yStep};
            if (!spawnSearchGrid.IsWithinGrid(cell)) continue;
            // Terrain is added just before the cell is read. Each cell is visited once, so its
            // terrain counts once.
            AddDangerValuesForTerrainType(cell);
            const int danger = spawnSearchGrid.GetValueUsingXYCoordinate(cell);
            if (danger >= smallestDanger) continue;
            smallestDanger = danger;
            safest = spawnSearchGrid.GetWorldPositionFromXYCoordinate(cell);
        }
    }
    return safest;
}

void ServerSpawnManager::AddDanger(Vector2i cell, int danger) {
    constexpr int MOST = std::numeric_limits<std::uint16_t>::max();
    // Held at the limit of 16 bits: 65000 + 800 would otherwise wrap to 264 and make the worst
    // cell look harmless.
    const int sum = std::min(spawnSearchGrid.GetValueUsingXYCoordinate(cell) + danger, MOST);
    spawnSearchGrid.SetValueUsingXYCoordinate(cell, static_cast<std::uint16_t>(sum));
}

void ServerSpawnManager::AddDangerValuesForObjectType(const PhysicsComponent& object, KessVec2 objectPosition) {
    constexpr int DANGER_OF_GRASS = 10;
    const ObjectType type = object.GetObjectType();
    const Vector2i cell = spawnSearchGrid.GetXYCoordinateFromWorldPosition(objectPosition);
    const auto spread = [&](const Danger& danger) {
        for (int x = -danger.reach; x <= danger.reach; ++x) {
            for (int y = -danger.reach; y <= danger.reach; ++y) {
                // Danger falls with distance over a square: a player gives 200 beside, 100 two
                // cells away and 29 at seven. The minimum of 1 avoids a division by zero on the
                // object's own cell.
                const double distance = std::max(std::hypot(x, y), 1.0);
                AddDanger({cell.x + x, cell.y + y}, RoundHalfToEven(danger.base / distance));
            }
        }
    };
    if (type == ObjectType::GOLDMINE) return spread({12, 800});
    if (type == ObjectType::TALL_GRASS) return AddDanger(cell, DANGER_OF_GRASS);
    if (Data().IsPlayerType(type)) return spread({7, 200});
    if (Data().IsAIOpponentType(type) || Data().IsSpawnerType(type)) return spread({6, 100});
    // What does not occupy the grid adds no danger. Water is named apart so that it blocks in
    // either case.
    if (type != ObjectType::WATER && !Data().IsGameGridObjectType(type)) return;
    const CellSize covered = CellsCovered(type);
    // Covers the object's whole area, counted from its cell toward higher x and y.
    for (int x = 0; x < covered.width; ++x) {
        for (int y = 0; y < covered.height; ++y)
            AddDanger({cell.x + x, cell.y + y}, BLOCKED);
    }
}

void ServerSpawnManager::AddDangerValuesForTerrainType(Vector2i cell) {
    constexpr int DANGER_OF_HIDING_PLACES = 10;
    const auto terrain =
        static_cast<TerrainType>(Shared().gridManager->terrainGrid.GetValueUsingXYCoordinate(cell) & 0xFFU);
    if (terrain == TerrainType::CASTLE_FLOOR || terrain == TerrainType::TALL_GRASS) {
        AddDanger(cell, DANGER_OF_HIDING_PLACES);
    }
}

// --- Where things fall ---------------------------------------------------------------------------------------------

KessVec2 ServerSpawnManager::GetRandomGridPositionAround(KessVec2 position, float minRadius, float maxRadius) {
    constexpr int DIRECTIONS = 8;
    const KessVec2 snapped = Shared().gridManager->SnapPointToGrid(position);
    // Too small a circle to search: the cell itself is returned unmarked, so repeated calls give
    // the same one.
    if (maxRadius < 1) return snapped;
    // Calls around the same cell keep the marks, so several things dropped there get different
    // places. A new center, or a danger search in between, starts afresh.
    if (snapped != lastSearchPos) {
        lastSearchPos = snapped;
        spawnSearchGrid.Clear();
    }
    const auto start = static_cast<float>(Shared().simpleRNG.GetUniform()) * KessMath::TWO_PI;
    // The lower bound keeps the loop moving when both radii are equal and the difference is 0.
    const float step = std::max(std::min(maxRadius - minRadius, 1.0F), 0.1F);
    // The first pass tries only the smallest radius in all eight directions, the second goes on to
    // the largest. With radii 1 and 3, everything at 1 is tried before anything at 2 or 3.
    for (const float farthest : {minRadius, maxRadius}) {
        for (int number = 0; number < DIRECTIONS; ++number) {
            const KessVec2 direction =
                KessMath::Polar(start + static_cast<float>(number) * KessMath::TWO_PI / DIRECTIONS);
            for (float radius = minRadius; radius <= farthest; radius += step) {
                const KessVec2 candidate = position + direction * radius;
                const Node* node = FindNodeForSearch(candidate);
                // Beyond the map there is nothing further out in this direction, so the next one
                // is tried.
                if (!node) break;
                if (spawnSearchGrid.Get(candidate) != 0) continue;
                // Blocked cells are marked as well, so later calls pass over them.
                spawnSearchGrid.Set(candidate, node->isBlocked ? BLOCKED : TAKEN);
                if (!node->isBlocked) return candidate;
            }
        }
    }
    // With every candidate used or blocked, the given position is returned as it came, so things
    // may then fall on top of each other.
    return position;
}

const Node* ServerSpawnManager::FindNodeForSearch(KessVec2 candidate) const {
    if (!spawnSearchGrid.IsWithinGrid(candidate)) return nullptr;
    return Shared().pathManager->TryGetNode(Shared().gridManager->SnapPointToGrid(candidate));
}

}  // namespace zandrel
