/*
 * Each half second the cloud tries to poison those in range, then ages by 0.5. An update that
 * found victims makes the next one rest, while an empty cloud looks again at once.
 */
#include "simulation/objects/ServerPoisonCloudBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void ServerPoisonCloudBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    attackedLastUpdate = false;
    lifetime = 0;
    lifetimeMax = Numbers().GetStatisticValue(StatisticType::LIFETIME);
}

void ServerPoisonCloudBuildableComponent::HalfSecondUpdate() {
    attackedLastUpdate = !attackedLastUpdate && FireEffectIfPossible();
    lifetime += 0.5F;
    // The check follows the attack, so the last update can still poison. A lifetimeMax of 3 is
    // reached in the sixth update.
    if (lifetime >= lifetimeMax) RemoveBuildableObjectFromScene();
}

bool ServerPoisonCloudBuildableComponent::FireEffectIfPossible() {
    const std::vector<ObjectNetworkHandler*> victims = Zandrel().FindAllObjectNetworkHandlersInRange(
        *physicsComponent, ownerID, teamID, StartStatistic(StatisticType::AOE_RADIUS), true, false);
    for (ObjectNetworkHandler* victim : victims)
        Poison(*victim);
    return !victims.empty();
}

}  // namespace zandrel
