#include "simulation/objects/ServerSlowTrapBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void ServerSlowTrapBuildableComponent::TrapActivated(ObjectNetworkHandler& victim) {
    Zandrel().abilityEffectManager->SlowPlayerOrAI(victim, Numbers().GetStatisticValue(StatisticType::SLOW_TIME));
}

}  // namespace zandrel
