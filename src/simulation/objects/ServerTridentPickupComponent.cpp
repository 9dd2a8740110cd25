/*
 * Lets the owner pick the trident up, which resets the special attack charge. Until then each half
 * second checks whether it should go: because the owner's charge is full anyway, the time is over,
 * or the owner is no longer alive.
 */
#include "simulation/objects/ServerTridentPickupComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr float TRIDENT_PICKUP_RADIUS = 1;

}  // namespace

void ServerTridentPickupComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    timeElapsed = 0;
    durationInSeconds = Data().GetStartStatisticForObjectType(ObjectType::DURGA, StatisticType::SPECIAL_ATTACK_CHARGE);
}

void ServerTridentPickupComponent::AfterSpawn() {
    ListenToSensor(TRIDENT_PICKUP_RADIUS,
                   [this](PhysicsComponent& visitor, int) { OnTridentPickupSensorTrigger(visitor); });
}

void ServerTridentPickupComponent::HalfSecondUpdate() {
    // The count is in half seconds, hence the factor 2. It rises after the check, so with 8
    // seconds the eighteenth update is the first to see more than 16.
    const bool isOver = static_cast<float>(timeElapsed) > 2 * durationInSeconds;
    if (IsOwnerRecharged() || isOver || !IsOwnerAlive()) return RemoveBuildableObjectFromScene();
    ++timeElapsed;
}

bool ServerTridentPickupComponent::IsOwnerRecharged() const {
    return ownerPC &&
           ownerPC->objectNetworkHandler->sharedAbilityHandler->IsStatisticAtMax(StatisticType::SPECIAL_ATTACK_CHARGE);
}

bool ServerTridentPickupComponent::IsOwnerAlive() const {
    // An ownerID of 0 counts as alive, so such a trident is not removed on this ground. Any other
    // ID needs a player who is there and ALIVE.
    if (ownerID == 0) return true;
    return ownerPC && ownerPC->sharedPlayerComponent->playerState == PlayerState::ALIVE;
}

void ServerTridentPickupComponent::OnTridentPickupSensorTrigger(PhysicsComponent& visitor) {
    PlayerComponent* thrower = visitor.playerComponent;
    // Others may walk over it without any effect.
    if (!thrower || thrower->gameObject->serverObjectID != ownerID) return;
    thrower->objectNetworkHandler->sharedAbilityHandler->ResetStatisticValue(StatisticType::SPECIAL_ATTACK_CHARGE);
    GiveTo(*thrower);
}

}  // namespace zandrel
