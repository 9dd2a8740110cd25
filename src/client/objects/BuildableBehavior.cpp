#include "client/objects/BuildableBehavior.h"

#include "client/app/GameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void BuildableBehavior::OnCreated() {
    clientObjectNetworkHandler = object.Find<ClientObjectNetworkHandler>();
    graphicsHandler = object.Find<GraphicsHandler>();
    identity = object.Find<ZandrelObjectComponent>();
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::BEHAVIOUR, &BuildableBehavior::OnSpawned, &BuildableBehavior::OnAddedToScene,
                   &BuildableBehavior::OnDespawned);
    }
}

void BuildableBehavior::OnSpawned() {
    ResetState();
    gameManager.objectManager->AddNonPlayerObject(object);
}
void BuildableBehavior::OnAddedToScene() {}
void BuildableBehavior::OnDespawned() {}
void BuildableBehavior::ResetState() {
    if (graphicsHandler) graphicsHandler->ResetState();
    lastHealth = maxHealth = 1;
}
void BuildableBehavior::StatisticsChanged() {}
void BuildableBehavior::PlayRepairedAnimation() {}
void BuildableBehavior::OnInteractionComplete(int /*byServerID*/, bool /*byLocalPlayer*/) {}

}  // namespace zandrel
