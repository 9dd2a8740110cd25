#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/hud/AbilityButtonPanelNEW.h"
#include "client/hud/AbilityDescriptionsUINew.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/TactraInGameUI.h"
#include "client/ui/UIManager.h"

namespace zandrel {

void ComposeHud(GameManager& hub) {
    auto& hud = hub.uiManager->Layer(ScreenLayer::HUD).Child("Hud").Add<InGameUIControllerNEW>();
    hub.uiManager->inGameUIController = &hud;
    auto* sticks = hud.AddPanel<TactraInGameUI>(HudPlace::SCREEN);
    hud.AddPanel<AbilityDescriptionsUINew>(HudPlace::BOTTOM_LEFT);
    hud.AddPanel<AbilityButtonPanelNEW>(HudPlace::BOTTOM, *sticks);
}

}  // namespace zandrel
