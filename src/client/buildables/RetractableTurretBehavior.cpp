/*
 * Raises and lowers a turret by its TRAP_VISIBLE statistic, changing its look and its physics
 * flags together.
 */
#include "client/buildables/RetractableTurretBehavior.h"

#include "client/objects/ClientPhysicsComponent.h"
#include "rules/configuration/PhysicsMaskBits.h"

namespace zandrel {

void RetractableTurretBehavior::OnSpawned() {
    TurretBehavior::OnSpawned();
    // Applied without comparing, so that look and flags match the statistic from the start.
    SetTurretVisible(Statistic(StatisticType::TRAP_VISIBLE) >= 1);
}

void RetractableTurretBehavior::StatisticsChanged() {
    TurretBehavior::StatisticsChanged();
    const bool isVisible = Statistic(StatisticType::TRAP_VISIBLE) >= 1;
    // The two flags are opposites, so being equal means that the state has changed: visible now,
    // yet still marked hidden, or the reverse.
    if (isVisible == currentlyHidden) SetTurretVisible(isVisible);
}

void RetractableTurretBehavior::SetTurretVisible(bool isVisible) {
    currentlyHidden = !isVisible;
    ShowLook(isVisible ? "" : "hidden");
    if (!clientPhysicsComponent) return;
    clientPhysicsComponent->SetFlag(PhysicsMaskBits::AI_OPPONENT, isVisible);
    // The one flag that runs the other way: bullets pass over a lowered turret, while the other
    // three make a raised one a target.
    clientPhysicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, !isVisible);
    clientPhysicsComponent->SetFlag(PhysicsMaskBits::MELEE_DAMAGEABLE, isVisible);
    clientPhysicsComponent->SetFlag(PhysicsMaskBits::DAMAGEABLE, isVisible);
}

}  // namespace zandrel
