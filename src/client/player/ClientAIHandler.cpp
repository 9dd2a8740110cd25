#include "client/player/ClientAIHandler.h"

namespace zandrel {

void ClientAIHandler::OnAddedToScene() {
    AfterSpawn();
}

void ClientAIHandler::OnDespawned() {
    ClientMovingObjectHandler::OnDespawned();
}

void ClientAIHandler::SetVisible(bool /*isVisible*/) {}

}  // namespace zandrel
