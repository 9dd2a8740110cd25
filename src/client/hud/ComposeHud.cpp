#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/hud/ClientLeaderboardManagerNEW.h"
#include "client/hud/DeathUIManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/SpectatingPanel.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/ui/UIManager.h"

namespace zandrel {

void ComposeHud(GameManager& hub) {
    auto& hud = hub.uiManager->Layer(ScreenLayer::HUD).Child("Hud").Add<InGameUIControllerNEW>();
    hub.uiManager->inGameUIController = &hud;

    hud.AddPanel<TopLeftPanelUI>(HudPlace::TOP_LEFT);
    hud.AddPanel<ClientLeaderboardManagerNEW>(HudPlace::TOP_LEFT);
    DeathUIManager& death = *hud.AddPanel<DeathUIManager>(HudPlace::MIDDLE);
    hud.AddPanel<SpectatingPanel>(HudPlace::BOTTOM, death);
}

}  // namespace zandrel
