#include "client/ui/ExitGamePanelManager.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "client/ui/UIManager.h"
#include "engine/input/Input.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void ExitGamePanelManager::OnFrame() {
    if (!scene.input.WentDown(Key::ESCAPE)) return;
    if (gameManager.dialogManager->CloseablesCount() > 0) {
        gameManager.dialogManager->OnScrimClicked();
    } else if (gameManager.lobbyUIManager->IsPanelOpen()) {
        gameManager.lobbyUIManager->PopUI();
    } else {
        ShowQuitDialogIfPossible();
    }
}

void ExitGamePanelManager::ShowQuitDialogIfPossible() {
    if (gameManager.dialogManager->CloseablesCount() > 0) return;
    if (gameManager.uiManager->uiState == UIState::CHOOSING_SPAWN) return;
    auto& texts = scene.System<LumoLocalization>();
    DialogUI::Label toLobby;
    if (gameManager.gameState != GameState::LOBBY) toLobby = texts.GetTranslationText("Generic/Lobby");
    DialogUI& dialog = gameManager.dialogManager->ShowThreeButton(
        texts.GetTranslationText("Lobby/Dialog/QuitGameTitle"),
        texts.GetTranslationText("Lobby/Dialog/QuitGameMessage"), toLobby, texts.GetTranslationText("Generic/Quit"),
        texts.GetTranslationText("Generic/Cancel"), true,
        [this](DialogUI& answered) {
            if (answered.button1Pressed) OnLobbyButtonHit();
            if (answered.button2Pressed) OnQuitButtonHit();
        },
        [this](DialogUI&) { quitDialog = {}; });
    dialog.buttons[1]->SetColor(style::DANGER);
    quitDialog = Ref<DialogUI>(&dialog);
}

void ExitGamePanelManager::HideQuitDialogIfPossible() {
    if (quitDialog) quitDialog->Close(true);
}

void ExitGamePanelManager::OnLobbyButtonHit() {
    gameManager.LeaveGame();
}

void ExitGamePanelManager::OnQuitButtonHit() {
    gameManager.LeaveGame();
    Start(QuitSoon());
}

// What the end of the match has set going, such as its result on the way to the account, gets the time for it.
Routine ExitGamePanelManager::QuitSoon() {
    co_await Seconds(0.5);
    if (gameManager.services.application) gameManager.services.application->Quit();
}

}  // namespace zandrel
