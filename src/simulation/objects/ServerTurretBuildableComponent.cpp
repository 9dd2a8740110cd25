/*
 * Attacks in at most every other half-second update: a success makes the next update rest, a
 * failure is followed by a new try. Derived classes can hold fire through canAttack, and
 * attackedLastUpdate then keeps its value.
 */
#include "simulation/objects/ServerTurretBuildableComponent.h"

#include "rules/configuration/GameData.h"
#include "simulation/creatures/ServerAIAttackManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void ServerTurretBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    canAttack = true;
    attackedLastUpdate = false;
}

void ServerTurretBuildableComponent::HalfSecondUpdate() {
    if (!canAttack) return;
    attackedLastUpdate = !attackedLastUpdate &&
                         Zandrel().aiAttackManager->AttackIfPossible(*objectNetworkHandler, *physicsComponent, ownerID,
                                                                     Type(), Data().GetAttackAbilityForOwner(Type()));
    if (attackedLastUpdate) ShowItself();
}

}  // namespace zandrel
