#include "simulation/objects/ServerSlowTrapBuildableComponent.h"

#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/combat/SharedAbilityHandler.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void ServerSlowTrapBuildableComponent::TrapActivated(ObjectNetworkHandler& victim) {
    Zandrel().abilityEffectManager->SlowPlayerOrAI(victim, Numbers().GetStatisticValue(StatisticType::SLOW_TIME));
}

}  // namespace zandrel
