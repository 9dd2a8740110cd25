#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/hud/AirdropTimerUI.h"
#include "client/hud/ConnectionSigns.h"
#include "client/hud/DamageVignette.h"
#include "client/hud/EmoteUI.h"
#include "client/hud/ErrorMessageText.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/KillMessageListUI.h"
#include "client/hud/MatchCard.h"
#include "client/hud/MatchNotices.h"
#include "client/hud/OverheadPanels.h"
#include "client/hud/ResourcesPanel.h"
#include "client/ui/UIManager.h"

namespace zandrel {

void ComposeHud(GameManager& hub) {
    hub.overheadPanels = &hub.object.Child("OverheadPanels").Add<OverheadPanels>();

    auto& hud = hub.uiManager->Layer(ScreenLayer::HUD).Child("Hud").Add<InGameUIControllerNEW>();
    hub.uiManager->inGameUIController = &hud;
    hud.AddBackdrop<DamageVignette>();
    hud.matchCard = hud.AddPanel<MatchCard>(HudPlace::TOP);
    hud.AddPanel<ConnectionSigns>(HudPlace::TOP);
    hud.AddPanel<MatchNotices>(HudPlace::TOP);
    hud.AddPanel<EmoteUI>(HudPlace::TOP_LEFT);
    hud.AddPanel<AirdropTimerUI>(HudPlace::TOP_RIGHT);
    hud.AddPanel<KillMessageListUI>(HudPlace::TOP_RIGHT);
    hud.AddPanel<ResourcesPanel>(HudPlace::BOTTOM);
    hud.AddPanel<ErrorMessageText>(HudPlace::BOTTOM);
}

}  // namespace zandrel
