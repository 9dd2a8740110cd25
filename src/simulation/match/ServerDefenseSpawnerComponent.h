#pragma once

#include <set>

#include "rules/configuration/DefenseStage.h"
#include "simulation/creatures/IAIGenerator.h"
#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Releases its part of each wave, burst after burst.
class ServerDefenseSpawnerComponent : public ServerBuildableComponent, public IAIGenerator {
public:
    void OnSpawn() override;
    void HalfSecondUpdate() override;
    void ResetState() override;

    /// Nothing for a wave without an entry for this spawner.
    void SetConfig(const std::optional<DefenseSpawnerConfig>& newConfig, float amountMultiplier, float levelMultiplier);
    int GetCreepsRemaining() const { return creepSpawnRemaining * config.burst; }
    int GetCreepsAlive() const { return static_cast<int>(spawnedAIServerObjectIDs.size()); }

    void RemoveSpawnedAI(int serverObjectID) override { spawnedAIServerObjectIDs.erase(serverObjectID); }
    std::vector<int> GetSpawnedAIServerIDs() const override {
        return {spawnedAIServerObjectIDs.begin(), spawnedAIServerObjectIDs.end()};
    }

private:
    void SpawnBurst();
    void SpawnCreep();

    DefenseSpawnerConfig config;
    int creepsTotal = 0;  // bursts, like the next
    int creepSpawnRemaining = 0;
    float secondsUntilSpawn = 1;
    std::set<int> spawnedAIServerObjectIDs;
};

}  // namespace zandrel
