#include "client/hud/TopLeftPanelUI.h"

#include "client/app/GameManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/PrivateRoomLinkManager.h"
#include "client/people/ChatRights.h"
#include "client/settings/SettingsUI.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/OptionsTray.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/LineLayout.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool TopLeftPanelUI::IsShownIn(UIState state) const {
    return gameManager.tutorialManager->IsShown(TutorialUIVisibility::Settings) &&
           (IsSpectator() || state == UIState::PLAYING || state == UIState::WAITING_AREA || state == UIState::DEATH);
}

void TopLeftPanelUI::OnCreated() {
    Build();
    interfaceStates =
        gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) { UpdateButtons(now); });
}

void TopLeftPanelUI::OnDisabled() {
    tray->SetActive(false);
}

void TopLeftPanelUI::Build() {
    object.Add<RowLayout>(8);
    Button& button = AddIconButton(object, "icons/options");
    tray = &object.Child("Options");
    tray->Add<OptionsTray>();
    Button& report = AddIconButton(*tray, "icons/flag");
    report.Clicked.Add([this] {
        ShowSettingsDialog(gameManager, SettingsUIState::Report);
        tray->SetActive(false);
    });
    reportButton = &report.object;
    Button& invite = AddIconButton(*tray, "icons/link");
    invite.Clicked.Add([this] { gameManager.lobby->privateRoomLinkManager->ShowInviteLink(); });
    inviteButton = &invite.object;
    tray->SetActive(false);
    button.Clicked.Add([this] {
        UpdateButtons(gameManager.uiManager->uiState);
        tray->SetActive(!tray->IsActive());
    });
}

void TopLeftPanelUI::UpdateButtons(UIState state) {
    const bool isAmongPlayers = state == UIState::PLAYING || state == UIState::WAITING_AREA;
    reportButton->SetActive(isAmongPlayers && !IsSpectator() && !IsChatDisabled(gameManager));
    inviteButton->SetActive(state == UIState::WAITING_AREA && Shared().isPrivateRoom);
}

}  // namespace zandrel
