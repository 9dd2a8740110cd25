/*
 * Makes the interface of a match: managers on objects of the hub, panels in the places of the hud
 * or on layers of the screen. A panel that another one takes by reference is made first and kept
 * in a local variable, so the lines can't be reordered freely. Pointers that are looked up later
 * are stored in the hub, the UI manager or the hud as soon as their objects exist.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/hud/AbilityButtonPanelNEW.h"
#include "client/hud/AbilityDescriptionsUINew.h"
#include "client/hud/AirdropTimerUI.h"
#include "client/hud/BuildHint.h"
#include "client/hud/CastleLayoutPanel.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/hud/ClientLeaderboardManagerNEW.h"
#include "client/hud/ClientTeamLeaderboardManager.h"
#include "client/hud/ConnectionSigns.h"
#include "client/hud/CrownLeaderManager.h"
#include "client/hud/CrystalHealthPanel.h"
#include "client/hud/DamageVignette.h"
#include "client/hud/DeathUIManager.h"
#include "client/hud/DefenseRoundEndPanel.h"
#include "client/hud/DemoTitlePanel.h"
#include "client/hud/EmoteUI.h"
#include "client/hud/EnemyList.h"
#include "client/hud/ErrorMessageText.h"
#include "client/hud/ExitTrainingButton.h"
#include "client/hud/InGameChatPanelController.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/hud/KillMessageListUI.h"
#include "client/hud/MapPoisonTimerUI.h"
#include "client/hud/MarkUI.h"
#include "client/hud/MatchCard.h"
#include "client/hud/MatchNotices.h"
#include "client/hud/OverheadPanels.h"
#include "client/hud/PoisonCenterArrowManager.h"
#include "client/hud/QuickChatUI.h"
#include "client/hud/ResourcesPanel.h"
#include "client/hud/SpectatingPanel.h"
#include "client/hud/TactraInGameUI.h"
#include "client/hud/TeammateIndicatorManager.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/hud/WaitingAreaUI.h"
#include "client/hud/WaveCard.h"
#include "client/map/LargeMap.h"
#include "client/map/MinimapManager.h"
#include "client/map/SmallMap.h"
#include "client/map/SpawnSelection.h"
#include "client/tutorial/TutorialManager.h"
#include "client/tutorial/TutorialUI.h"
#include "client/ui/UIManager.h"

namespace zandrel {

namespace {

// Only the small map takes a place in the hud; the large map and the spawn selection lie on the
// PANELS layer, and the three arrow managers share one object. ComposeHud calls this midway, so at
// the top right the small map is made after the castle layout and before the airdrop timer.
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
    hub.object.Child("PoisonTimer").Add<MapPoisonTimerUI>();
}

}  // namespace

void ComposeHud(GameManager& hub) {
    // Its tutorialUI is set only near the end, because that panel needs the sticks and the skip
    // button.
    hub.tutorialManager = &hub.object.Add<TutorialManager>();
    // CrownLeaderManager uses this pointer in its OnFrame without a check, so it has to be set
    // before the first frame.
    hub.overheadPanels = &hub.object.Child("OverheadPanels").Add<OverheadPanels>();

    auto& hud = hub.uiManager->Layer(ScreenLayer::HUD).Child("Hud").Add<InGameUIControllerNEW>();
    // CornerSheet finds the upper left column through this pointer when it places an open sheet.
    hub.uiManager->inGameUIController = &hud;

    hud.AddPanelTo<DamageVignette>(hub.uiManager->Layer(ScreenLayer::BACKDROP));
    auto* corner = hud.AddPanel<TopLeftPanelUI>(HudPlace::TOP_LEFT);
    // These three sit on the corner panel's own object instead of a place of the hud, so that
    // panel has to exist before them.
    hud.AddPanelTo<QuickChatUI>(corner->object);
    hud.AddPanelTo<EmoteUI>(corner->object);
    hud.AddPanelTo<MarkUI>(corner->object);
    hud.AddPanel<DemoTitlePanel>(HudPlace::TOP);
    hud.matchCard = hud.AddPanel<MatchCard>(HudPlace::TOP);
    hud.AddPanel<ClientLeaderboardManagerNEW>(HudPlace::TOP_LEFT);
    const auto* waitingArea = hud.AddPanel<WaitingAreaUI>(HudPlace::TOP);
    hud.AddPanel<InGameChatPanelController>(HudPlace::TOP_LEFT, *waitingArea);
    // Shared by four panels below; CrystalHealthPanel keeps it as a reference, so it has to
    // outlive that panel.
    auto& waves = hub.object.Child("Defense").Add<ClientDefenseModeManager>();
    auto* waveCard = hud.AddPanel<WaveCard>(HudPlace::TOP, waves);
    // Made in a place that is shown: what is made in a hidden one hears of nothing until it is seen.
    hud.AddPanel<CrystalHealthPanel>(HudPlace::TOP, waves)->object.SetParent(&waveCard->object);
    hud.AddPanel<DefenseRoundEndPanel>(HudPlace::TOP, waves);
    // Added to the layer itself, since its Build stretches it over its parent to set the camps on
    // both sides of the middle.
    hud.clientTeamLeaderboardManager =
        hud.AddPanelTo<ClientTeamLeaderboardManager>(hub.uiManager->Layer(ScreenLayer::HUD));
    hud.instructionPanel = hud.AddPanel<InstructionPanelManager>(HudPlace::TOP);
    hud.AddPanel<ConnectionSigns>(HudPlace::TOP);
    hud.AddPanel<MatchNotices>(HudPlace::TOP);
    auto* skip = hud.AddPanel<TutorialSkipButton>(HudPlace::TOP_RIGHT);
    hud.AddPanel<ExitTrainingButton>(HudPlace::TOP_RIGHT);
    hud.AddPanel<CastleLayoutPanel>(HudPlace::TOP_RIGHT);
    ComposeMap(hub, hud);
    hud.AddPanel<EnemyList>(HudPlace::TOP_LEFT, waves);
    hud.AddPanel<AirdropTimerUI>(HudPlace::TOP_RIGHT);
    hud.AddPanel<KillMessageListUI>(HudPlace::TOP_RIGHT, *waitingArea);
    // Stored in the hud and taken as a reference in one step, as the spectating panel needs it
    // next.
    DeathUIManager& death = *(hud.deathPanel = hud.AddPanel<DeathUIManager>(HudPlace::MIDDLE));
    hud.AddPanel<SpectatingPanel>(HudPlace::BOTTOM, death);
    hud.AddPanel<ErrorMessageText>(HudPlace::BOTTOM);
    hud.AddPanel<ResourcesPanel>(HudPlace::BOTTOM);
    auto* sticks = hud.AddPanelTo<TactraInGameUI>(hub.uiManager->Layer(ScreenLayer::HUD));
    hud.AddPanel<AbilityButtonPanelNEW>(HudPlace::BOTTOM, *sticks);
    hub.tutorialManager->tutorialUI = hud.AddPanel<TutorialUI>(HudPlace::TOP, *sticks, *skip);
    hub.tutorialManager->tutorialUI->object.MakeFirstSibling();  // what it speaks of may stand below
    hud.AddPanel<BuildHint>(HudPlace::BOTTOM_LEFT);
    hud.AddPanel<AbilityDescriptionsUINew>(HudPlace::BOTTOM_LEFT);
}

}  // namespace zandrel
