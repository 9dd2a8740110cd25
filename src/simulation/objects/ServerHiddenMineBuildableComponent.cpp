/*
 * Takes a mine through three stages: arming, waiting and counting down. The sensor and the check
 * at the end of arming both lead to OnHiddenMineTrigger, which decides whether a visitor starts
 * the countdown. HalfSecondUpdate drives the arming and the countdown and ends with the explosion
 * and the removal.
 */
#include "simulation/objects/ServerHiddenMineBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"

namespace zandrel {

void ServerHiddenMineBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    halfTicksToArm = 2 * SECONDS_TO_ARM;
    halfTicksToExplode = 2 * SECONDS_TO_EXPLODE;
    countDownStarted = false;
}

void ServerHiddenMineBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    ListenToSensor(SENSOR_RADIUS, [this](PhysicsComponent& visitor, int) { OnHiddenMineTrigger(visitor); });
    Numbers().SetStatisticValue(StatisticType::COUNTING_DOWN, 0);
}

void ServerHiddenMineBuildableComponent::OnHiddenMineTrigger(const PhysicsComponent& visitor) {
    // Visitors that come during arming are dropped here; CheckForEnemiesAround picks up those who
    // stay.
    if (halfTicksToArm > 0 || countDownStarted) return;
    if (IsFriend(visitor) || Data().IsFlier(visitor.GetObjectType())) return;
    countDownStarted = true;
    Numbers().SetStatisticValue(StatisticType::COUNTING_DOWN, 1);
    objectNetworkHandler->SendCreationEvent();  // everybody near sees it now
}

// Who has stood there all the time does not come near any more.
void ServerHiddenMineBuildableComponent::CheckForEnemiesAround() {
    const KessamarManager& physics = *Shared().kessamarManager;
    const auto isOpponent = [&](const KessBody& body) {
        return physics.OpponentBodyFilterDual(physicsComponent->body, body);
    };
    for (const KessBody* body : physics.world->QueryCircle(Position(), SENSOR_RADIUS, isOpponent)) {
        const PhysicsComponent* visitor = PhysicsComponent::Of(body);
        if (visitor && (visitor->IsPlayerType() || visitor->IsAIObjectType())) OnHiddenMineTrigger(*visitor);
        // A visitor turned down by the trigger, such as a flier, does not end the search.
        if (countDownStarted) return;
    }
}

void ServerHiddenMineBuildableComponent::HalfSecondUpdate() {
    // Arming has to reach 0 before the check, or the trigger would refuse everyone found. It takes
    // 6 updates, or 3 seconds.
    if (halfTicksToArm > 0 && --halfTicksToArm == 0) CheckForEnemiesAround();
    // A countdown begun by that check uses its first tick in this same update, so the blast
    // follows two updates later.
    if (!countDownStarted || halfTicksToExplode-- > 0) return;
    Explode();
    RemoveBuildableObjectFromScene();
}

}  // namespace zandrel
