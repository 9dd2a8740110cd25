#include "client/lobby/ModeSelectionController.h"

#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"

namespace zandrel {

void ModeSelectionController::ApplyConfig(const ModeInformation& mode) {
    gameManager.lobbyUIManager->SetDesiredMode(mode);
    Close();
}

}  // namespace zandrel
