#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

struct StatisticValue;

/// Gold, resources or power orbs lying on the ground.
class ServerLootBuildableComponent : public ServerBuildableComponent {
public:
    void OnSpawnOld() override;
    void AfterSpawn() override;
    void HalfSecondUpdate() override;

private:
    void OnLootSensorTrigger(PhysicsComponent& visitor);
    /// True when anything changed for the receiver.
    bool AwardLootToPlayer(PlayerComponent& receiver, const PlayerComponent& collector,
                           const std::vector<StatisticValue>& loot);
    bool AwardLootStatToPlayer(PlayerComponent& receiver, const StatisticValue& statistic);
    void ScoreGold(PlayerComponent& receiver, const PlayerComponent& collector, int gold);
    void UsePowerOrbs(PlayerComponent& receiver, float orbs);

    int lootTimer = 0;  // half seconds
};

}  // namespace zandrel
