#include "client/hud/TopLeftPanelUI.h"

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace zandrel {

bool TopLeftPanelUI::IsShownIn(UIState state) const {
    return IsSpectator() || state == UIState::PLAYING || state == UIState::WAITING_AREA || state == UIState::DEATH;
}

void TopLeftPanelUI::OnCreated() {
    Build();
    optionsTray->SetActive(false);
    muteChanges = gameManager.audioManager->MuteStateChangedEvent.Subscribe(
        [this](bool isMuted) { SetOptionsTrayMuteButtonState(isMuted); });
    SetOptionsTrayMuteButtonState(gameManager.audioManager->IsMuted());
}

void TopLeftPanelUI::SetOptionsTrayMuteButtonState(bool isMuted) {
    soundIcon->color.a = isMuted ? 0.35F : 1;
}

void TopLeftPanelUI::ToggleFullscreen() {
    gameManager.screenManager->OnFullscreenToggleChanged(!gameManager.screenManager->IsFullscreen());
}

}  // namespace zandrel
