#include "client/effects/BulletBehavior.h"

#include "client/app/GameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "protocol/events/DeleteAbilityEvent.h"

namespace zandrel {

void BulletBehavior::OnDeletionEventForBullet(const DeleteAbilityEvent& event) {
    gameManager.objectManager->RemoveNonPlayerObject(event.serverObjectID);
}
void BulletBehavior::BulletDestroyed(KessVec2 /*position*/) {}

}  // namespace zandrel
