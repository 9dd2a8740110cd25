/*
 * Gives a turret a main tower's end: at zero health it asks at once for a check of the win
 * conditions, and it blows up a few updates later. HitForDamage starts the countdown and
 * HalfSecondUpdate finishes it, after the turret's own update.
 */
#include "simulation/objects/ServerMainTowerComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/match/RedVersusBlue.h"
#include "simulation/match/WinConditions.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerMainTowerComponent::ResetState() {
    ServerTurretBuildableComponent::ResetState();
    countDownStarted = false;
    halfTicksToExplode = 2;
    Numbers().SetStatisticValue(StatisticType::COUNTING_DOWN, 0);
}

float ServerMainTowerComponent::HitForDamage(int /*attackerID*/, float damage) {
    // While towers cannot be damaged, a hit reports the present health and changes nothing.
    if (!Zandrel().redVersusBlue->CanDamageTowers()) {
        return Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    }
    const float health = LoseHealth(damage);
    if (health <= 0 && !countDownStarted) {
        countDownStarted = true;
        Numbers().SetStatisticValue(StatisticType::COUNTING_DOWN, 1);
        Zandrel().winConditions->CheckForWinCondition();
    }
    return health;
}

void ServerMainTowerComponent::HalfSecondUpdate() {
    ServerTurretBuildableComponent::HalfSecondUpdate();
    // With a start of 2, the third update after the fall gets past this line.
    if (!countDownStarted || halfTicksToExplode-- > 0) return;
    // The blast is made from the tower's physicsComponent, so it comes before the removal.
    Zandrel().damageManager->PerformAOEDamageOnObjectsInRange(*physicsComponent, gameObject->serverObjectID, teamID,
                                                              true, 0);
    RemoveBuildableObjectFromScene();
}

}  // namespace zandrel
