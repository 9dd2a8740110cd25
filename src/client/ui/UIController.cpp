/*
 * Shows and hides a panel by switching its object; Close pops the top of the lobby's stack without
 * naming a panel.
 */
#include "client/ui/UIController.h"

#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void UIController::Show() {
    object.SetActive(true);
}

void UIController::Hide() {
    object.SetActive(false);
}

void UIController::Close() {
    gameManager.lobbyUIManager->PopUI();
}

}  // namespace zandrel
