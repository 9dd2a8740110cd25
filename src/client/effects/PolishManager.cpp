#include "client/effects/PolishManager.h"

namespace zandrel {

void PolishManager::SpawnFloatingText(const std::string& /*text*/, Vector3 /*position*/, const Color& /*color*/,
                                      FloatingTextIcon /*icon*/, int /*fontSize*/) {}
void PolishManager::SpawnSpawningEffect(Vector3 /*position*/) {}
void PolishManager::SpawnDeathEffect(Vector3 /*position*/, MetaID /*tombstone*/, bool /*isPlayer*/,
                                     bool /*isFriendly*/) {}
void PolishManager::SpawnBuildingDust(Vector3 /*position*/) {}
void PolishManager::SpawnMeleeHitEffects(PlayerHandler& /*attacker*/, const UseAbilityEvent& /*event*/) {}
void PolishManager::ClearAllSpawnedEffects() {}
void PolishManager::ResetShownWinner() {}

}  // namespace zandrel
