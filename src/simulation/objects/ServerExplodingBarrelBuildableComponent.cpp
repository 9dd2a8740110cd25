/*
 * Delays a barrel's blast: the hit that brings health to 0 starts a countdown, and
 * HalfSecondUpdate runs it down and sets off the explosion.
 */
#include "simulation/objects/ServerExplodingBarrelBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"

namespace zandrel {

void ServerExplodingBarrelBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    countDownStarted = false;
    halfTicksToExplode = 2;
    Numbers().SetStatisticValue(StatisticType::COUNTING_DOWN, 0);
}

float ServerExplodingBarrelBuildableComponent::HitForDamage(int /*attackerID*/, float damage) {
    const float health = LoseHealth(damage);
    if (health == 0 && !countDownStarted) {
        countDownStarted = true;
        Numbers().SetStatisticValue(StatisticType::COUNTING_DOWN, 1);
    }
    return health;
}

void ServerExplodingBarrelBuildableComponent::HalfSecondUpdate() {
    // The test reads the value before lowering it: 2 and 1 return, 0 goes on, so the third update
    // after the break explodes.
    if (!countDownStarted || halfTicksToExplode-- > 0) return;
    RemoveBuildableObjectFromScene();
    Explode();
}

}  // namespace zandrel
