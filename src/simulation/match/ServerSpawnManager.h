#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include "rules/map/GameGrid.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class PhysicsComponent;
struct Node;

/// Finds places: for players out of danger, for loot beside what dropped it, for roaming enemies.
class ServerSpawnManager : public ServerManager {
public:
    explicit ServerSpawnManager(ZandrelManager& manager);

    void InitializeServerSpawnManager() { ResetState(); }
    void ChangeGameStateOrMode() { ResetState(); }
    void HalfSecondUpdate();

    KessVec2 GetSpawnPositionForPlayer(std::uint16_t requestingPlayerID);
    /// A free cell at a distance within the bounds, or the nearest thing to it.
    KessVec2 GetRandomGridPositionAround(KessVec2 position, float minRadius, float maxRadius);

    void AddSpawnedAI(int id);
    void RemoveSpawnedAI(int id);
    /// The cells of the last search, for who wants to see why it went that way.
    const GameGrid& GetSpawnSearchGrid() const { return spawnSearchGrid; }
    void ResetSpawnTimer(std::uint16_t playerID) { playerIDToSpawnTickTimer[playerID] = 1; }

private:
    void ResetState();

    // Roaming enemies
    bool GlobalSpawnCapHit() const;
    /// The enemy that is due for the player; none most of the time.
    ObjectType AdvanceTimetable(std::uint16_t playerID);
    int GetRandomGridDirection();
    void SpawnEnemyNear(KessVec2 position, ObjectType enemy);

    // Players
    /// This place, or one close to it when somebody stands there: each can be seen, and their names be read.
    KessVec2 KeepApart(KessVec2 place, std::uint16_t requestingPlayerID) const;
    KessVec2 DrawPlaceAtEdge();
    KessVec2 FindSafeCellNear(KessVec2 center, std::uint16_t requestingPlayerID);
    void AddDanger(Vector2i cell, int danger);
    void AddDangerValuesForObjectType(const PhysicsComponent& object, KessVec2 objectPosition);
    void AddDangerValuesForTerrainType(Vector2i cell);

    /// None outside the map.
    const Node* FindNodeForSearch(KessVec2 candidate) const;

    /// Around this place the grid holds the marks of free places that were handed out.
    std::optional<KessVec2> lastSearchPos;
    std::unordered_set<int> spawnedAIServerObjectIDs;
    std::unordered_map<std::uint16_t, int> playerIDToSpawnTickTimer;  // half seconds
    /// Holds marks in one search and danger in the other.
    GameGrid spawnSearchGrid;
};

}  // namespace zandrel
