/*
 * Fills a sheet in the corner with the lines of the menu: settings, help, sound, full screen,
 * report, invitation and leaving. Build makes the lines once and keeps pointers to those that
 * change later. A click on the button of the sheet runs UpdateLines, which shows or hides lines by
 * the state of the game at that moment. The sound line follows the audio manager instead, through
 * a subscription and ShowMuteState.
 */
#include "client/hud/TopLeftPanelUI.h"

#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/hud/CornerSheet.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/PrivateRoomLinkManager.h"
#include "client/people/ChatRights.h"
#include "client/settings/SettingsUI.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/UIManager.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// The tutorial can hide the panel in any state. Past that, a spectator sees it always, a player
// only in the three states named here.
bool TopLeftPanelUI::IsShownIn(UIState state) const {
    return gameManager.tutorialManager->IsShown(TutorialUIVisibility::Settings) &&
           (IsSpectator() || state == UIState::PLAYING || state == UIState::WAITING_AREA || state == UIState::DEATH);
}

void TopLeftPanelUI::OnCreated() {
    // Has to come first, since ShowMuteState writes to the icon that Build finds.
    Build();
    muteChanges =
        gameManager.audioManager->MuteStateChangedEvent.Subscribe([this](bool isMuted) { ShowMuteState(isMuted); });
    // The event tells only of changes, so the state at the start is fetched by hand.
    ShowMuteState(gameManager.audioManager->IsMuted());
}

void TopLeftPanelUI::Build() {
    constexpr float GAP = 8;
    object.Add<RowLayout>(GAP);
    sheet = &CornerSheet::Add(object, "icons/options");
    sheet->object.Get<Button>().Clicked.Add([this] { UpdateLines(); });
    // Two cells of 182 with a gap and padding of 8 make the sheet 8 + 182 + 8 + 182 + 8 = 388
    // wide.
    auto& grid = sheet->content->Add<GridLayout>(Vector2{182, CornerSheet::CELL}, Vector2{GAP, GAP});
    grid.columns = 2;
    grid.padding = LayoutGroup::Padding::All(GAP);
    grid.fitsWidth = grid.fitsHeight = true;

    ScreenManager& screen = *gameManager.screenManager;
    AddLine("icons/options", "Generic/Settings", [this] { ShowSettingsDialog(gameManager); });
    AddLine("icons/help", "Settings/Help", [this] { ShowSettingsDialog(gameManager, SettingsUIState::Help); });
    // The icon is found by the name of its object in the line, so that name must stay "Icon".
    soundIcon = AddLine("icons/sound", "Settings/Sound", [this] { gameManager.audioManager->OnLobbyMuteButton(); })
                    .FindChild("Icon")
                    ->Find<Image>();
    // On a phone or tablet the pointer stays null, and UpdateLines has to check it.
    if (!gameManager.services.device.IsMobile()) {
        // The capture refers to the ScreenManager itself, not to the local name, so it stays valid
        // after Build returns as long as the manager lives.
        fullScreenLine = &AddLine("icons/full-screen", "InGame/Menu/FullScreen",
                                  [&screen] { screen.OnFullscreenToggleChanged(!screen.IsFullscreen()); });
    }
    reportLine =
        &AddLine("icons/flag", "Settings/Report", [this] { ShowSettingsDialog(gameManager, SettingsUIState::Report); });
    inviteLine = &AddLine("icons/link", "Social/Invite",
                          [this] { gameManager.lobby->privateRoomLinkManager->ShowInviteLink(); });
    SceneObject& leave = AddLine("icons/leave", "InGame/Menu/Leave",
                                 [this] { gameManager.exitGamePanelManager->ShowQuitDialogIfPossible(); });
    leave.Get<Image>().color = style::DANGER;
}

// The returned line lets the caller keep it, colour it or look for its icon.
SceneObject& TopLeftPanelUI::AddLine(const char* picture, const char* text, std::function<void()> chosen) {
    SceneObject& line = sheet->AddLine(*sheet->content, picture, text);
    line.Get<Button>().Clicked.Add(std::move(chosen));
    return line;
}

void TopLeftPanelUI::UpdateLines() {
    const UIState state = gameManager.uiManager->uiState;
    const bool isAmongPlayers = state == UIState::PLAYING || state == UIState::WAITING_AREA;
    // Reporting is for players among others: not for spectators, nor where chat is disabled.
    reportLine->SetActive(isAmongPlayers && !IsSpectator() && !IsChatDisabled(gameManager));
    if (fullScreenLine) fullScreenLine->SetActive(!gameManager.screenManager->IsScreenSmall());
    // Only a private room that still waits for players has a link worth sending.
    inviteLine->SetActive(state == UIState::WAITING_AREA && Shared().isPrivateRoom);
}

void TopLeftPanelUI::ShowMuteState(bool isMuted) {
    soundIcon->color.a = isMuted ? 0.35F : 1;
}

}  // namespace zandrel
