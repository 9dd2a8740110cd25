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
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool TopLeftPanelUI::IsShownIn(UIState state) const {
    return gameManager.tutorialManager->IsShown(TutorialUIVisibility::Settings) &&
           (IsSpectator() || state == UIState::PLAYING || state == UIState::WAITING_AREA || state == UIState::DEATH);
}

void TopLeftPanelUI::OnCreated() {
    Build();
    muteChanges =
        gameManager.audioManager->MuteStateChangedEvent.Subscribe([this](bool isMuted) { ShowMuteState(isMuted); });
    ShowMuteState(gameManager.audioManager->IsMuted());
}

void TopLeftPanelUI::Build() {
    object.Add<RowLayout>(8);
    sheet = &CornerSheet::Add(object, "icons/options");
    sheet->object.Get<Button>().Clicked.Add([this] { Open(); });
    auto& column = sheet->content->Add<ColumnLayout>(style::GAP / 2);
    column.padding = LayoutGroup::Padding::All(style::GAP);
    column.fitsWidth = column.fitsHeight = true;

    ScreenManager& screen = *gameManager.screenManager;
    AddLine("icons/options", "Generic/Settings", [this] { ShowSettingsDialog(gameManager); });
    soundIcon = AddLine("icons/sound", "Settings/Sound", [this] { gameManager.audioManager->OnLobbyMuteButton(); })
                    .FindChild("Icon")
                    ->Find<Image>();
    if (!gameManager.services.device.IsMobile()) {
        AddLine("icons/full-screen", "InGame/Menu/FullScreen",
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

SceneObject& TopLeftPanelUI::AddLine(const char* picture, const char* text, std::function<void()> chosen) {
    constexpr Vector2 SIZE{200, 50};
    SceneObject& line = sheet->AddLine(*sheet->content, picture, text, SIZE);
    line.Get<Button>().Clicked.Add(std::move(chosen));
    return line;
}

/// Beside the lists in the corner, and lower than the card at the top.
void TopLeftPanelUI::Open() {
    constexpr float BELOW_CARD = 64;
    UpdateLines();
    const float lists = object.Parent()->Rect().Width();
    sheet->content->Rect().SetAnchoredPosition({lists + style::GAP, -BELOW_CARD});
}

void TopLeftPanelUI::UpdateLines() {
    const UIState state = gameManager.uiManager->uiState;
    const bool isAmongPlayers = state == UIState::PLAYING || state == UIState::WAITING_AREA;
    reportLine->SetActive(isAmongPlayers && !IsSpectator() && !IsChatDisabled(gameManager));
    inviteLine->SetActive(state == UIState::WAITING_AREA && Shared().isPrivateRoom);
}

void TopLeftPanelUI::ShowMuteState(bool isMuted) {
    soundIcon->color.a = isMuted ? 0.35F : 1;
}

}  // namespace zandrel
