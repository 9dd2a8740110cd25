/*
 * Slows the victim for the trap's SLOW_TIME multiplied by the modifier for its level: a time of 2
 * with a modifier of 1.5 gives 3.
 */
#include "simulation/objects/ServerSlowTrapBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void ServerSlowTrapBuildableComponent::TrapActivated(ObjectNetworkHandler& victim) {
    const float time = Numbers().GetStatisticValue(StatisticType::SLOW_TIME) *
                       Data().GetStatModifierForLevel(objectNetworkHandler->GetMetaLevel());
    Zandrel().abilityEffectManager->SlowPlayerOrAI(victim, time);
}

}  // namespace zandrel
