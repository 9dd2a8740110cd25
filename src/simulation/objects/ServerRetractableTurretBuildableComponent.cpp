/*
 * Exposes the turret while an opponent is near and hides it again after a countdown. Each half
 * second the range check comes first, then the countdown, then the collision flags, and last the
 * inherited update, which attacks only while canAttack is true.
 */
#include "simulation/objects/ServerRetractableTurretBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "simulation/runtime/PhysicsComponent.h"

namespace zandrel {

namespace {

// Half seconds
constexpr int TIME_EXPOSED = 6;
constexpr int TIME_EXPOSED_WHEN_NEW = 2;

}  // namespace

void ServerRetractableTurretBuildableComponent::ResetState() {
    ServerTurretBuildableComponent::ResetState();
    // Cleared first so that SetExposed sees a change and writes both statistics, even if the
    // turret was exposed before the reset.
    exposed = false;
    SetExposed(true);
    ticksUntilStateChange = TIME_EXPOSED_WHEN_NEW;
}

void ServerRetractableTurretBuildableComponent::SetExposed(bool expose) {
    if (exposed != expose) {
        Numbers().SetStatisticValue(StatisticType::TRAP_VISIBLE, expose ? 1 : 0);
        Numbers().SetStatisticValue(StatisticType::TRAP_ACTIVE, expose ? 1 : 0);
    }
    exposed = canAttack = expose;
}

bool ServerRetractableTurretBuildableComponent::IsEnemyInRange() const {
    KessBody* nearest = Shared().FindNearestOpponentToPositionInRange(
        *physicsComponent, Data().retractableTurretJumpOutRange, &KessamarManager::OpponentBodyFilterDual);
    PhysicsComponent* enemy = PhysicsComponent::Of(nearest);
    return enemy && !IsFriend(*enemy);
}

void ServerRetractableTurretBuildableComponent::UpdateTargetability() {
    for (const std::uint16_t category :
         {PhysicsMaskBits::AI_OPPONENT, PhysicsMaskBits::MELEE_DAMAGEABLE, PhysicsMaskBits::DAMAGEABLE}) {
        // While hidden, the turret loses these three categories and bullets pass through it
        // instead.
        physicsComponent->SetFlag(category, exposed);
    }
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, !exposed);
}

void ServerRetractableTurretBuildableComponent::HalfSecondUpdate() {
    if (IsEnemyInRange()) {
        SetExposed(true);
        ticksUntilStateChange = TIME_EXPOSED;
    }
    // The update that sees an opponent already takes one off the 6, so the turret hides in the
    // fifth update after the last sighting, 2.5 seconds later. At 0 the countdown rests until the
    // next sighting.
    if (ticksUntilStateChange > 0 && --ticksUntilStateChange == 0) SetExposed(false);
    UpdateTargetability();
    ServerTurretBuildableComponent::HalfSecondUpdate();
}

}  // namespace zandrel
