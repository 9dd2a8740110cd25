/*
 * Holds what a chest needs between its spawn, its breaking and its refill: contents, protection
 * and a timer.
 */
#pragma once

#include <vector>

#include "protocol/events/StatisticValue.h"
#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Spills its loot and items when it is broken, and may fill up again.
class ServerInGameChestBuildableComponent : public ServerBuildableComponent {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void OnSpawnOld() override;
    void AfterSpawn() override;
    void OnDespawn() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int attackerID, float damage) override;

private:
    bool IsProtected() const;
    void Break(int attackerID);
    void SpillLoot();
    void SpillItems();
    void CreditBreaker(int attackerID);
    void RegenerateChest();

    // From the creation event at first, drawn by chance after a refill.
    std::vector<MetaID> subItems;
    std::vector<StatisticValue> lootStatistics;
    float protectionTime = 0;
    bool hasFourLoot = false;
    bool isBroken = false;
    // Not renewed by a refill, so protection covers the first filling alone.
    float spawnServerTime = 0;
    // Zero or less while no refill is pending.
    float timeToRegenerateInSeconds = 0;
};

}  // namespace zandrel
