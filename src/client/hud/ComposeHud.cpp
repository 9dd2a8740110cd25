#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/hud/CrownLeaderManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/PoisonCenterArrowManager.h"
#include "client/hud/TeammateIndicatorManager.h"
#include "client/map/LargeMap.h"
#include "client/map/MinimapManager.h"
#include "client/map/SmallMap.h"
#include "client/map/SpawnSelection.h"
#include "client/ui/UIManager.h"

namespace zandrel {

namespace {

void ComposeMap(GameManager& hub, InGameUIControllerNEW& hud) {
    hub.minimapManager = &hub.object.Child("Map").Add<MinimapManager>();
    hud.AddPanel<SmallMap>(HudPlace::TOP_RIGHT);
    SceneObject& panels = hub.uiManager->Layer(ScreenLayer::PANELS);
    panels.Child("LargeMap").Add<LargeMap>();
    panels.Child("SpawnSelection").Add<SpawnSelection>();
    SceneObject& arrows = hub.object.Child("EdgeArrows");
    arrows.Add<TeammateIndicatorManager>();
    arrows.Add<CrownLeaderManager>();
    arrows.Add<PoisonCenterArrowManager>();
}

}  // namespace

void ComposeHud(GameManager& hub) {
    auto& hud = hub.uiManager->Layer(ScreenLayer::HUD).Child("Hud").Add<InGameUIControllerNEW>();
    hub.uiManager->inGameUIController = &hud;
    ComposeMap(hub, hud);
}

}  // namespace zandrel
