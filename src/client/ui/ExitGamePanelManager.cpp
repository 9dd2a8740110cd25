/*
 * Decides what the Escape key cancels and leads the player out of a match or out of the game. Each
 * frame the key goes to the first taker: an open dialog, a lobby panel, the large map or a corner
 * sheet, and at last the question whether to quit. That dialog is remembered in quitDialog while
 * it is open, so that its warning can follow the match. Both ways out end in LeaveGame; quitting
 * then waits briefly before the application stops.
 */
#include "client/ui/ExitGamePanelManager.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/collection/LoadoutDialogs.h"
#include "client/connection/LocalServerManager.h"
#include "client/controls/InputManager.h"
#include "client/hud/CornerSheet.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/map/MinimapManager.h"
#include "client/player/PlayerHandler.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogFrame.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "client/ui/UIManager.h"
#include "engine/input/Input.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

void ExitGamePanelManager::OnCreated() {
    gameStates = gameManager.GameStateChangedEvent.Subscribe([this](GameState state) {
        // Outside a match the question has lost its ground, so it is closed along with the match.
        if (!IsMatch(state)) HideQuitDialogIfPossible();
    });
    if (Application* application = gameManager.services.application) {
        // A request to close the application takes the same way as the Quit button, so the open
        // settings are kept and the match is left first.
        application->onCloseAsked = [this] { OnQuitButtonHit(); };
    }
}

void ExitGamePanelManager::OnDestroyed() {
    // The callback holds this manager's pointer, so it is taken back before the manager is gone.
    if (Application* application = gameManager.services.application) application->onCloseAsked = {};
}

void ExitGamePanelManager::OnFrame() {
    if (quitDialog) {  // the match may begin while the player thinks
        quitDialog->body->SetMarkedText(Translate(object, WhatLeavingCosts()));
        // The new warning may be longer or shorter than the last, so the frame is fitted to it
        // again.
        quitDialog->dialogFrame->ResizeToContents();
    }
    // While the player is choosing a key for a control, Escape belongs to that choice and must not
    // close the screen around it.
    if (!scene.input.WentDown("Cancel") || gameManager.inputManager->TakesKeyForBinding()) return;
    // One press does one thing. With a dialog over an open lobby panel, the first press goes to
    // the dialog and the panel waits for the next.
    if (gameManager.dialogManager->CloseablesCount() > 0) {
        gameManager.dialogManager->OnEscape();
    } else if (gameManager.lobbyUIManager->IsPanelOpen()) {
        gameManager.lobbyUIManager->PopUI();
    } else if (!CloseWhatLiesOverMatch()) {
        ShowQuitDialogIfPossible();
    }
}

bool ExitGamePanelManager::CloseWhatLiesOverMatch() const {
    MinimapManager& map = *gameManager.minimapManager;
    // The map counts as open only when it is both large and visible; otherwise the press goes on
    // to the corner sheets, whose result tells the caller whether the quit question is still due.
    if (!map.IsMinimapExpanded() || !map.GetMinimapVisible()) {
        return CornerSheet::CloseAll(gameManager.uiManager->inGameUIController->object);
    }
    map.ShowMiniMap();
    return true;
}

void ExitGamePanelManager::ShowQuitDialogIfPossible() {
    // The question is never laid over another dialog, which also keeps a second copy of itself
    // from appearing.
    if (gameManager.dialogManager->CloseablesCount() > 0) return;
    if (gameManager.uiManager->uiState == UIState::CHOOSING_SPAWN) return;
    // Left as none in the lobby, which hides the first button; the other two keep their places, so
    // Quit is button 2 in both cases.
    DialogUI::Label toLobby;
    if (gameManager.gameState != GameState::LOBBY) toLobby = Translate(object, "Generic/Lobby");
    DialogUI& dialog = gameManager.dialogManager->ShowThreeButton(
        Translate(object, "Lobby/Dialog/QuitGameTitle"), Translate(object, WhatLeavingCosts()), toLobby,
        Translate(object, "Generic/Quit"), Translate(object, "Generic/Cancel"), true,
        [this](DialogUI& answered) {
            // The third button needs no branch: pressing it closes the dialog and nothing else
            // follows.
            if (answered.button1Pressed) OnLobbyButtonHit();
            if (answered.button2Pressed) OnQuitButtonHit();
        },
        [this](DialogUI&) { quitDialog = {}; });
    dialog.buttons[1]->SetColor(style::DANGER);
    // From here on OnFrame renews the text, until the onClose callback above empties the reference
    // after any end.
    quitDialog = Ref<DialogUI>(&dialog);
}

void ExitGamePanelManager::HideQuitDialogIfPossible() {
    if (quitDialog) quitDialog->Close();
}

/// As the server counts it: what is over, only for practice or among friends costs nothing, and neither does a match in
/// which the player is out for good.
const char* ExitGamePanelManager::WhatLeavingCosts() const {
    const SharedGameManager& match = Shared();
    const bool isOpen =
        gameManager.gameState != GameState::LOBBY && match.currentGameState == NetworkGameState::PLAYING;
    const bool isPaid = !match.isPrivateRoom && !gameManager.IsPractice() && !match.IsTutorialMode();
    const PlayerHandler* player = gameManager.localPlayer;
    // Without a local player nothing can be lost, so the harmless message is chosen. A player who
    // is dead for now still counts as long as the match lets players return.
    const bool couldPlayOn = player && (match.CanRespawnWithoutTeam() ||
                                        player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning());
    // All three must hold for a warning. A running match in a private room is open but not paid,
    // so it gives NothingIsLost; a public one with a living player gives one of the two messages
    // below.
    if (!isOpen || !isPaid || !couldPlayOn) return "Lobby/Dialog/NothingIsLost";
    return match.IsDefenseMode() ? "Lobby/Dialog/QuitDefenseMessage" : "Lobby/Dialog/QuitGameMessage";
}

void ExitGamePanelManager::OnLobbyButtonHit() {
    gameManager.LeaveGame();
}

/// What was set or chosen in a dialog is kept when it closes. To close another one could be an answer.
void ExitGamePanelManager::OnQuitButtonHit() {
    const SceneObject& dialogs = gameManager.dialogManager->object;
    // These close before LeaveGame, while the match and its managers are still there to take what
    // was chosen.
    if (auto* settings = dialogs.FindBelow<SettingsUI>()) settings->Close();
    if (auto* loadout = dialogs.FindBelow<LoadoutDialog>()) loadout->Close();
    gameManager.LeaveGame();
    Start(QuitSoon());
}

/// Others are still told that the player goes, and the result of the match that was left is on its way to the account.
Routine ExitGamePanelManager::QuitSoon() {
    constexpr double UNTIL_TOLD = 0.5;
    constexpr double LONGEST_WAIT = 3;
    // Counted from the start, so the first half second is part of the three: sending can hold the
    // player up for at most about 2.5 seconds more. Real time is used so that the scene's own
    // clock has no say in it.
    const double latest = scene.time.realNow + LONGEST_WAIT;
    const std::function<bool()> isBooked = [this, latest] {
        // The deadline ends the wait even if the result never gets through, so quitting cannot
        // hang.
        return !gameManager.localServerManager->results.IsSending() || scene.time.realNow >= latest;
    };
    co_await RealSeconds(UNTIL_TOLD);
    co_await Until(isBooked);
    if (gameManager.services.application) gameManager.services.application->Quit();
}

}  // namespace zandrel
