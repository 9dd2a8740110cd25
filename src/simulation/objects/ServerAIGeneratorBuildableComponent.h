#pragma once

#include <optional>
#include <set>

#include "simulation/creatures/IAIGenerator.h"
#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Barracks, nests and the like: keeps up to a number of creatures alive beside itself.
class ServerAIGeneratorBuildableComponent : public ServerBuildableComponent, public IAIGenerator {
public:
    void ResetState() override;
    void OnDespawn() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int attackerID, float damage) override;
    void SetOwnerID(std::uint16_t newID, PlayerComponent* ownerPlayerComponent) override;

    void RemoveSpawnedAI(int serverObjectID) override;
    std::vector<int> GetSpawnedAIServerIDs() const override;

private:
    bool IsFull() const { return static_cast<float>(spawnedAIServerObjectIDs.size()) >= maxSpawn; }
    void AddSpawnedAI(int serverObjectID);
    void CatchFreeAgents();
    void Spawn();
    std::optional<KessVec2> GetSpawnPosition() const;
    ServerAIGeneratorBuildableComponent* FindGeneratorSameKindWithFreeSlot() const;

    float spawnCooldownInSeconds = 0;
    float spawnTimer = 0;  // half seconds
    bool spawnTimerStarted = false;
    ObjectType spawnAIType = ObjectType::UNINITIALIZED;
    std::set<int> spawnedAIServerObjectIDs;
    float maxSpawn = 0;
    float lifetime = 0;  // seconds from full health; 0 or less: for ever
};

}  // namespace zandrel
