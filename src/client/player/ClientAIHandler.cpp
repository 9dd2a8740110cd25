/*
 * Ties a creature to its life in the scene. When added, it takes its speeds and shows its figure
 * and marks, and a falcon also registers with its owner. The owner kept from then on decides how
 * it leaves: it is released there, or a death effect is shown.
 */
#include "client/player/ClientAIHandler.h"

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ClientAIHandler::OnAddedToScene() {
    AfterSpawn();
    if (Type() == ObjectType::BIRD_FALCON && clientObjectNetworkHandler) {
        ownerPlayerHandler = gameManager.GetPlayer(clientObjectNetworkHandler->ownerID);
        if (ownerPlayerHandler) ownerPlayerHandler->SetFalconAI(this);
    }
    SetVisible(true);
}

void ClientAIHandler::OnDespawned() {
    // A falcon with a known owner goes without a death effect; one whose owner was not found goes
    // like any other creature.
    if (ownerPlayerHandler) {
        ownerPlayerHandler->SetFalconAI(nullptr);
        ownerPlayerHandler = nullptr;
    } else {
        gameManager.polishManager->SpawnDeathEffect(Position(), MetaID::UNINITIALIZED, false,
                                                    identity && identity->IsFriendly());
    }
}

void ClientAIHandler::SetVisible(bool isVisible) {
    if (!graphicsHandler) return;
    for (SpriteRenderer* sprite : {graphicsHandler->teamIndicatorSpriteRenderer, graphicsHandler->bubbleSpriteRenderer,
                                   graphicsHandler->auraSpriteRenderer}) {
        if (sprite) sprite->object.SetActive(isVisible);
    }
    if (graphicsHandler->figure) graphicsHandler->figure->object.SetActive(isVisible);
}

}  // namespace zandrel
