#include "client/player/ClientMovingObjectHandler.h"

#include "client/objects/ScavenoRecyclableObject.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ClientMovingObjectHandler::OnCreated() {
    if (auto* pool = object.Find<ScavenoRecyclableObject>()) {
        pool->Bind(*this, object_order::BEHAVIOUR, &ClientMovingObjectHandler::OnSpawned,
                   &ClientMovingObjectHandler::OnAddedToScene, &ClientMovingObjectHandler::OnDespawned);
    }
}

void ClientMovingObjectHandler::OnSpawned() {
    lastHealth = 0;
    ResetStateForContinuedPlay(true);
}

void ClientMovingObjectHandler::AfterSpawn() {}

void ClientMovingObjectHandler::ResetStateForContinuedPlay(bool /*shouldResetAbilities*/) {
    nextAttackTime = 0;
    nextCollectOrRepairTime = 0;
    commandVelocity = {};
}

void ClientMovingObjectHandler::HandleStatisticsChanged() {
    StatisticsShown.Raise();
}

void ClientMovingObjectHandler::PlayAttackAnimation(Vector2 /*bulletDirection*/) {}

void ClientMovingObjectHandler::PlayCollectAnimation(ObjectType /*collected*/) {}

void ClientMovingObjectHandler::SetAnimationForPlayer(Vector2 /*playerVelocity*/, Vector2 /*facingDirection*/,
                                                      bool /*isDashing*/) {}

}  // namespace zandrel
