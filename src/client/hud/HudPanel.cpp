/*
 * Decides whether a panel's object is active, from the state of the interface and from whether a
 * film is being recorded.
 */
#include "client/hud/HudPanel.h"

#include "client/app/GameManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"

namespace zandrel {

void HudPanel::Refresh() {
    const UIManager& ui = *gameManager.uiManager;
    object.SetActive(IsShownIn(ui.uiState) && (IsShownInFilms() || !ui.inGameUIController->IsHiddenForRecording()));
}

bool HudPanel::IsSpectator() const {
    // As long as there is no local player, nobody counts as a spectator.
    return gameManager.localPlayer && gameManager.localPlayer->IsSpectator();
}

}  // namespace zandrel
