#include "client/tutorial/TutorialUI.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/tutorial/TutorialHand.h"
#include "client/tutorial/TutorialManager.h"

namespace zandrel {

namespace {

bool IsInMatch(UIState state) {
    return state == UIState::PLAYING || state == UIState::DEATH;
}

}  // namespace

bool TutorialSkipButton::IsShownIn(UIState state) const {
    return offered && IsInMatch(state);
}

void TutorialSkipButton::SetOffered(bool isOffered) {
    offered = isOffered;
    Refresh();
}

bool TutorialUI::IsShownIn(UIState state) const {
    return isShown && IsInMatch(state);
}

void TutorialUI::OnCreated() {
    Build();
    InputManager& input = *gameManager.inputManager;
    wayChanges = input.WayOfPlayingChanged.Subscribe([this] { ShowHint(); });
    keyChanges = input.Bindings().HotkeysChangedEvent.Subscribe([this] { ShowHint(); });
    sizeChanges = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) { ShowHint(); });
}

void TutorialUI::Show(const std::string& locID, bool showHowToHoldDevice, const TutorialHint& newHint) {
    isShown = !locID.empty();
    if (isShown) portraitPanelText->SetTranslation(locID);
    showsHowToHoldDevice = showHowToHoldDevice;
    hint = newHint;
    Refresh();
    ShowHint();
}

void TutorialUI::Hide() {
    Reset();
    isShown = false;
    skipButton.SetOffered(false);
    Refresh();
}

void TutorialUI::Reset() {
    hint = {};
    showsHowToHoldDevice = false;
    ShowHint();
}

void TutorialUI::ShowHint() {
    const bool playsByTouch = gameManager.inputManager->PlaysByTouch();
    holdDevicePanel->SetActive(showsHowToHoldDevice && playsByTouch);
    hand->Show(hint);
    ShowKeys();
}

}  // namespace zandrel
