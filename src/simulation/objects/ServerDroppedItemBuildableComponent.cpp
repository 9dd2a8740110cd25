/*
 * Lets a player walk up to an item and take its ability. Spawning reads the item from the creation
 * event and clears the timer; AfterSpawn adds the pickup sensor, or removes the item where
 * abilities do not exist. Visitors are then tested in OnDroppedItemSensorTrigger, while
 * HalfSecondUpdate ages the item.
 */
#include "simulation/objects/ServerDroppedItemBuildableComponent.h"

#include "core/Rounding.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr int LIFETIME = 120;  // half seconds
constexpr float PICKUP_RADIUS = 1;

}  // namespace

void ServerDroppedItemBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    const std::vector<MetaID>& items = gameObject->creationEvent->subItems;
    subItem = items.empty() ? MetaID::UNINITIALIZED : items.front();
    itemTimer = 0;
    // Clears the last dropper, so whoever drops the item has to fill in both fields after this has
    // run.
    lastDroppedBy = 0;
    lastDroppedAt = 0;
}

void ServerDroppedItemBuildableComponent::AfterSpawn() {
    ListenToSensor(PICKUP_RADIUS, [this](PhysicsComponent& visitor, int) { OnDroppedItemSensorTrigger(visitor); });
    if (!Shared().ShouldAbilitiesExistInGame()) RemoveBuildableObjectFromScene();
}

void ServerDroppedItemBuildableComponent::HalfSecondUpdate() {
    if (!Shared().ShouldAbilitiesVanish()) return;
    // The test comes before the count, so 120 updates pass and the 121st removes the item, after
    // about a minute.
    if (itemTimer >= LIFETIME) return RemoveBuildableObjectFromScene();
    ++itemTimer;
}

void ServerDroppedItemBuildableComponent::OnDroppedItemSensorTrigger(PhysicsComponent& visitor) {
    PlayerComponent* collector = visitor.playerComponent;
    if (!collector || !visitor.IsPlayerType()) return;
    if (collector->isServerAIPlayer && !Shared().ShouldAIPlayersPickUpAbilities()) return;
    const bool isDropper = collector->gameObject->serverObjectID == lastDroppedBy;
    // Dropped at 10.0, the item is refused to its dropper at 12.9 and open to them again at 13.0.
    if (isDropper && Zandrel().serverTime - lastDroppedAt < TIME_TO_PICKUP_AGAIN) return;
    const int uses = RoundHalfToEven(Numbers().GetStatisticValueIfExists(StatisticType::USES_REMAINING, 0));
    const AbilityType ability = Shared().configurationManager->GetAbilityType(subItem);
    // A refusal leaves the item lying for somebody else.
    if (collector->AddAbilityIfPossible(ability, objectNetworkHandler->GetMetaLevel(), uses)) GiveTo(*collector);
}

}  // namespace zandrel
