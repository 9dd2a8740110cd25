/*
 * Counts down to each burst of a wave and releases creeps around the spawner while the battle
 * lasts. SetConfig fixes the number of bursts, ResetState refills it with a random first delay,
 * and the half-second update uses it up. Creeps are remembered by ID until RemoveSpawnedAI takes
 * them out, which keeps the numbers of waiting and living creeps apart.
 */
#include "simulation/match/ServerDefenseSpawnerComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/math/SharedMathExtensions.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerDefenseSpawnerComponent::OnSpawn() {
    ServerBuildableComponent::OnSpawn();
    config = {};
    creepsTotal = 0;
    spawnedAIServerObjectIDs.clear();
}

void ServerDefenseSpawnerComponent::SetConfig(const std::optional<DefenseSpawnerConfig>& newConfig,
                                              float amountMultiplier, float levelMultiplier) {
    // Without an entry the default configuration takes over, so no settings of the previous wave
    // linger.
    config = newConfig.value_or(DefenseSpawnerConfig{});
    config.level = SharedMathExtensions::FloorToInt(static_cast<float>(config.level) * levelMultiplier);
    // The amount counts bursts, not creeps: 5 times 1.5 is rounded down to 7 bursts, which at 3
    // creeps each makes 21.
    creepsTotal = SharedMathExtensions::FloorToInt(static_cast<float>(config.amount) * amountMultiplier);
    creepSpawnRemaining = creepsTotal;
    secondsUntilSpawn = 1;
}

// Spawners of one wave start out of step. The generator must not be the one that draws the map.
void ServerDefenseSpawnerComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    creepSpawnRemaining = creepsTotal;
    // With a cooldown of 4, the first burst comes 1 second after the start plus up to half the
    // cooldown, so at most 3 seconds in, for a draw between 0 and 1.
    secondsUntilSpawn = 1 + config.cooldown * 0.5F * Zandrel().unsyncedRNG.Float();
}

void ServerDefenseSpawnerComponent::HalfSecondUpdate() {
    // Outside the battle the countdown stands still and resumes where it stopped.
    if (Zandrel().defenseModeManager->GetState() != DefenseModeState::BATTLE) return;
    secondsUntilSpawn -= 0.5F;
    if (secondsUntilSpawn <= 0 && creepSpawnRemaining > 0) SpawnBurst();
}

void ServerDefenseSpawnerComponent::SpawnBurst() {
    --creepSpawnRemaining;
    secondsUntilSpawn = config.cooldown;
    for (int number = 0; number < config.burst; ++number)
        SpawnCreep();
}

void ServerDefenseSpawnerComponent::SpawnCreep() {
    constexpr float SENSING_RANGE_OF_CREEPS = 4;
    SimpleRNG& generator = Shared().simpleRNG;
    const auto radius = static_cast<float>(1 + 0.5 * generator.GetUniform());
    const auto angle = static_cast<float>(generator.GetUniform()) * KessMath::TWO_PI;
    ZandrelObject* creep = Zandrel().objectManager->CreateObject(
        config.creepType, objectNetworkHandler->ownerID, objectNetworkHandler->teamID,
        Position() + KessMath::Polar(angle) * radius, config.level);
    // A creep that could not be made is not remembered, so nobody waits for its death. Its burst
    // is used up all the same.
    if (!creep || !creep->ai) return;
    creep->ai->SetAIGenerator(this);
    spawnedAIServerObjectIDs.insert(creep->serverObjectID);
    creep->networkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::SENSING_RANGE,
                                                                   SENSING_RANGE_OF_CREEPS);
}

}  // namespace zandrel
