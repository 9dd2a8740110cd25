/*
 * Sends a deletion event, stamped with the current server time, through the object's network
 * handler when it despawns; without a handler nothing is sent.
 */
#include "simulation/objects/ServerMarkComponent.h"

#include "protocol/events/DeleteObjectEvent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerMarkComponent::OnDespawn() {
    if (!gameObject->networkHandler) return;
    gameObject->networkHandler->SendDeletionEvent(DeleteObjectEvent{gameObject->serverObjectID, Zandrel().serverTime});
}

}  // namespace zandrel
