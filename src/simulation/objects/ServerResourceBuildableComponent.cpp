/*
 * Moves a fixed amount of wood or stone from this object to a player and tells the players in
 * view. The object is removed once its own stock is used up.
 */
#include "simulation/objects/ServerResourceBuildableComponent.h"

#include "protocol/events/InteractionCompleteEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerResourceBuildableComponent::GatherFor(const PlayerComponent& collector) {
    // Every type other than TREE yields stone.
    const StatisticType resource = Type() == ObjectType::TREE ? StatisticType::WOOD : StatisticType::STONE;
    const float amount = Data().resourceCollectionAmount;
    const float* limit = Data().playerMaxResourceStats.Find(resource);
    SharedAbilityHandler& carried = *collector.objectNetworkHandler->sharedAbilityHandler;
    // Without a configured limit nothing can be gathered. The check looks at the stock before the
    // gain: with a limit of 100, a player who carries 95 still passes.
    if (!limit || carried.GetStatisticValueIfExists(resource, 0) >= *limit) return;
    carried.ChangeStatistic(resource, amount);
    if (Numbers().ChangeStatistic(resource, -amount) <= 0) RemoveBuildableObjectFromScene();
    Zandrel().networkManager->SendReliableEventToPlayersWithinViewOfPosition(
        InteractionCompleteEvent{collector.gameObject->serverObjectID, gameObject->serverObjectID}, Position());
}

}  // namespace zandrel
