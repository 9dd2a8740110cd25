#include "simulation/objects/ServerResourceBuildableComponent.h"

#include "protocol/events/InteractionCompleteEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerResourceBuildableComponent::CollectResourceFromObject(float amountToCollect,
                                                                 std::uint16_t collectorObjectID) {
    const StatisticType resource = ZandrelManager::GetResourceStatForObjectType(Type());
    if (Numbers().ChangeStatistic(resource, -amountToCollect) <= 0) RemoveBuildableObjectFromScene();
    Zandrel().networkManager->SendReliableEventToPlayersWithinViewOfPosition(
        InteractionCompleteEvent{collectorObjectID, gameObject->serverObjectID}, Position());
}

}  // namespace zandrel
