/*
 * Holds the state of a wave-based defence match on the server, together with the grid of path
 * costs that belongs to it. The phase, its times, the wave number and the score are private and
 * shared by the methods, while the grid is public. InitializeCosts sizes the grid and visits each
 * cell once; RefreshCellCost later recalculates the one cell under a world position and can bring
 * the distances up to date at the same time.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "core/Ref.h"
#include "protocol/events/DefenseModeStatusEvent.h"
#include "protocol/events/SetDefenseModeStateEvent.h"
#include "rules/configuration/DefenseStage.h"
#include "rules/map/DistanceGrid.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class AIComponent;
class PlayerComponent;
class ServerDefenseCrystalComponent;
class ServerDefenseSpawnerComponent;
struct PlayerMatchResult;

/// The cooperative mode: waves of creeps walk to the crystals that the players defend.
class DefenseModeManager : public ServerManager {
public:
    explicit DefenseModeManager(ZandrelManager& manager);
    ~DefenseModeManager();

    void InitializeWorldState();
    void ChangeGameStateOrMode();
    void HalfSecondUpdate();
    // With refreshImmediately false a changed cost is stored but the distances stay as they were.
    // A later call with true refreshes them only if its own cell changed, so a caller that updates
    // several cells has to refresh the grid itself.
    void RefreshCellCost(KessVec2 position, bool refreshImmediately);
    void OnAIKilled(AIComponent& creature, std::uint16_t playerIDofAttacker, AbilityType killAbility);
    void NewPlayerAdded(PlayerComponent& player);
    void SetPMRInfoIfNecessary(PlayerMatchResult& result, const PlayerComponent& player);

    void WinGame();
    void LoseGame();
    void SkipWaveTime();
    void DamageCrystals();

    DefenseModeState GetState() const { return state; }
    /// No wave is left to be won or lost.
    bool IsDecided() const;
    int CreepsRemaining() const;
    float CrystalHealth() const;

    /// The way of the creeps to the crystals.
    DistanceGrid distanceGrid;

private:
    void ResetState();
    void FindSpecialBuildings();
    int NumWaves() const;
    float CalcRatioOfDeadCreeps() const;
    float GetCompletionOfWave() const;
    void SetState(DefenseModeState newState);
    void UpdateBattle();
    void ResultsStateDone();
    void ReconfigureSpawnersForWave();
    void UpdateStatusEventIfNecessary();
    void AddScoreForCrystals();
    void DropRewards(KessVec2 position);
    void CloseRoom();

    // Costs of cells, by array position
    void InitializeCosts();
    Vector2i ArrayPositionOf(KessVec2 position) const;
    ObjectType GetObjectTypeAt(Vector2i cell) const;
    ObjectType GetObjectTypeOccupying(Vector2i cell) const;
    int CalculateCost(Vector2i cell) const;
    /// True when it changed.
    bool UpdateCellCost(Vector2i cell);

    // Plain pointers that do not own the spawners and do not notice when one is destroyed.
    std::vector<ServerDefenseSpawnerComponent*> spawners;
    std::vector<Ref<ServerDefenseCrystalComponent>> crystals;
    // Not owned, and null until a stage has been assigned.
    const DefenseStage* gameConfig = nullptr;
    std::unique_ptr<SetDefenseModeStateEvent> latestStateEvent;
    DefenseModeStatusEvent latestStatusEvent;
    std::string stageId;
    DefenseModeState state = DefenseModeState::UNINITIALIZED;
    float stateStartTime = 0;
    float stateEndTime = 0;
    float secondsInState = 0;
    int waveNumber = 0;  // from 0
    int score = 0;
    int totalCreepsConfigured = 0;
    float completionOfLostWave = 0;
    int numPlayersAtStartOfWave = 1;
    std::unordered_set<std::string> previouslyJoinedUserIDs;
    float totalInitialCrystalHealth = 0;
    bool roomClosed = false;
};

}  // namespace zandrel
