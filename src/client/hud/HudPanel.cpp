#include "client/hud/HudPanel.h"

#include "client/app/GameManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"

namespace zandrel {

void HudPanel::Refresh() {
    object.SetActive(IsShownIn(gameManager.uiManager->uiState));
}

bool HudPanel::IsSpectator() const {
    return gameManager.localPlayer && gameManager.localPlayer->IsSpectator();
}

}  // namespace zandrel
