/*
 * Poisons the victim that the base class passes in, using the inherited Poison.
 */
#include "simulation/objects/ServerPoisonTrapBuildableComponent.h"

#include "simulation/combat/ServerAbilityEffectManager.h"

namespace zandrel {

void ServerPoisonTrapBuildableComponent::TrapActivated(ObjectNetworkHandler& victim) {
    Poison(victim);
}

}  // namespace zandrel
