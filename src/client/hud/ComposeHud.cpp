#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/ui/UIManager.h"

namespace zandrel {

void ComposeHud(GameManager& hub) {
    auto& hud = hub.uiManager->Layer(ScreenLayer::HUD).Child("Hud").Add<InGameUIControllerNEW>();
    hub.uiManager->inGameUIController = &hud;
    hud.AddPanel<InstructionPanelManager>(HudPlace::TOP);
}

}  // namespace zandrel
