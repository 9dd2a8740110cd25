/*
 * Moves an orb on a circle around its owner and hurts opponents close to it at a fixed rhythm. The
 * numbers are read on spawn, the handler, body and creation time on joining the scene, and each
 * fixed step then ages the orb, places it and lets it strike. Its place is worked out afresh from
 * server time and the owner's position, not from where it was a step before.
 */
#include "simulation/combat/OrbComponent.h"

#include <cmath>

#include "protocol/events/DeleteObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void OrbComponent::OnSpawn() {
    const auto startValue = [this](StatisticType statistic) {
        return Data().GetStartStatisticForObjectType(gameObject->objectType, statistic);
    };
    ownerPlayer = Zandrel().GetPlayerComponent(gameObject->creationEvent->ownerID);
    range = startValue(StatisticType::RANGE);
    speed = startValue(StatisticType::SPEED);
    radius = startValue(StatisticType::RADIUS);
    damage = startValue(StatisticType::DAMAGE);
    lifetime = startValue(StatisticType::LIFETIME);
    // Zero lets the orb strike on its first step instead of waiting out an interval.
    framesTilDamage = 0;
}

void OrbComponent::OnAddedToScene() {
    objectNetworkHandler = gameObject->networkHandler;
    physicsComponent = gameObject->physics;
    // The factory stamps the object only after this.
    creationTime = Zandrel().serverTime;
}

// Writes through objectNetworkHandler, so OnAddedToScene must have run before. The field steers
// the motion here, while the statistic puts the same angle among the object's replicated numbers.
void OrbComponent::SetAngle(float newAngle) {
    angle = newAngle;
    objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::ORB_ANGLE, newAngle);
}

void OrbComponent::OnDespawn() {
    objectNetworkHandler->SendDeletionEvent(
        DeleteObjectEvent{.serverObjectID = gameObject->serverObjectID, .endSimulationTime = Zandrel().serverTime});
}

void OrbComponent::FixedUpdate() {
    constexpr KessVec2 ABOVE_THE_FEET{0, 0.5F};
    lifetime -= ZandrelManager::PHYSICS_FIXED_UPDATE_TIME;
    // The return matters: everything below reads ownerPlayer, which may be null here.
    if (lifetime <= 0 || !ownerPlayer || !ownerPlayer->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) {
        Zandrel().objectManager->RemoveObjectFromScene(*gameObject);
        return;
    }
    // With an angle of 0, a speed of 2 and 4 seconds gone, 8 radians wrap to about 1.72.
    const float turned = std::fmod(angle + speed * (Zandrel().serverTime - creationTime), KessMath::TWO_PI);
    physicsComponent->SetTransform(
        ownerPlayer->gameObject->transform.position + ABOVE_THE_FEET + KessMath::Polar(turned) * range, 0);
    HurtWhatIsNear();
}

void OrbComponent::HurtWhatIsNear() {
    constexpr int FRAMES_BETWEEN_HITS = 5;
    // The counter is compared before it drops. After a strike sets it to 5, the next five steps
    // see 5 to 1 and leave, and the sixth sees 0 and strikes.
    if (framesTilDamage-- > 0) return;
    framesTilDamage = FRAMES_BETWEEN_HITS;
    const KessamarManager& physics = *Shared().kessamarManager;
    const auto isPrey = [&](const KessBody& body) {
        return physics.OpponentBodyOrChestFilterDual(physicsComponent->body, body);
    };
    const Hit hit{.ownerID = static_cast<std::uint16_t>(ownerPlayer->actorNumber),
                  .changeInHealth = -damage,
                  .metaLevel = objectNetworkHandler->GetMetaLevel(),
                  .sourceAbility = objectNetworkHandler->sourceAbility};
    for (KessBody* body : physics.world->QueryCircle(physicsComponent->GetPosition(), radius, isPrey)) {
        // The id is read through userData, so that test has to come first. The owner is left out
        // even if the filter lets its body pass.
        if (!body->userData || body->userData->GetServerID() == ownerPlayer->actorNumber) continue;
        Zandrel().damageManager->DoDamageIfNecessary(*body, hit);
    }
}

}  // namespace zandrel
