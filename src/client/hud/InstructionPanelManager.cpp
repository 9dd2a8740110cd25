/*
 * Plays one announcement at a time. `Show` clears the earlier one, sets the texts and starts
 * `Play`, which slides the panel in, waits and calls `Leave`; once that slide has ended, `Hide`
 * puts the panel away. `isShown` holds from `Show` to `Hide` and decides, with the state of the
 * interface, whether the panel may be seen.
 */
#include "client/hud/InstructionPanelManager.h"

#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/SoundType.h"
#include "client/hud/DeathUIManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/player/PlayerNews.h"
#include "client/ui/UIManager.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float SLIDE_SECONDS = 0.5F;
constexpr float OUTSIDE = 1000;  // of the screen, from its middle

}  // namespace

void InstructionPanelManager::OnCreated() {
    Build();
    // Instructions come as keys to translate, announcements as finished texts. An empty subtitle
    // is not looked up.
    gameManager.playerNews->InstructionShown.Add([this](const char* title, const char* subtitle, bool isShort) {
        const std::string below = *subtitle ? Translate(object, subtitle) : "";
        Show(Translate(object, title), below, isShort, false);
    });
    gameManager.playerNews->AnnouncementShown.Add([this](const std::string& title, const std::string& subtitle) {
        gameManager.audioManager->PlaySound(SoundType::ANNOUNCEMENT);
        Show(title, subtitle, false, false);
    });
}

bool InstructionPanelManager::IsShownIn(UIState state) const {
    const bool isMatch = state != UIState::LOBBY && state != UIState::CONNECTING &&
                         state != UIState::FAILED_TO_CONNECT && state != UIState::ENDING_SCREEN;
    if (!isShown || !isMatch) return false;
    // Who is out reads in the same place how that came about.
    return !gameManager.uiManager->inGameUIController->deathPanel->object.IsActive();
}

void InstructionPanelManager::Show(const std::string& title, const std::string& subTitle, bool isShortPause,
                                   bool isLongPause) {
    constexpr float SHORT_PAUSE = 1.5F;
    constexpr float USUAL_PAUSE = 3;
    constexpr float LONG_PAUSE = 7;
    // Stops the routine and slide of the earlier announcement, or its `Leave` would send the new
    // one away.
    Hide();
    titleText->SetText(title);
    subTitleText->SetText(subTitle);
    subTitleText->object.SetActive(!subTitle.empty());
    FitToWords();
    // Must be set before `Refresh`, since `IsShownIn` reads it.
    isShown = true;
    canDismiss = !isLongPause;
    Refresh();
    // If the panel may not be seen now, the announcement is dropped rather than shown later.
    if (!object.IsActiveInHierarchy()) return Hide();
    // If both flags are set, the short pause wins.
    Start(Play(isShortPause ? SHORT_PAUSE : isLongPause ? LONG_PAUSE : USUAL_PAUSE));
}

Routine InstructionPanelManager::Play(float seconds) {
    instructionsPanel->Rect().SetAnchoredPosition({-OUTSIDE, 0});
    MoveAnchoredXTo(*instructionsPanel, 0, SLIDE_SECONDS).SetEase(Ease::OUT_QUAD);
    // Counted from the start of the slide: of the usual 3 seconds, 0.5 go to coming in and 2.5 to
    // standing still.
    co_await Seconds(seconds);
    Leave();
}

void InstructionPanelManager::Leave() {
    // A further click while it leaves must not start the slide again.
    canDismiss = false;
    KillTweens(*instructionsPanel);  // it may still be coming
    MoveAnchoredXTo(*instructionsPanel, OUTSIDE, SLIDE_SECONDS).SetEase(Ease::IN_QUAD).OnComplete([this] { Hide(); });
}

void InstructionPanelManager::PanelClicked() {
    if (!canDismiss) return;
    // Ends the wait in `Play`, which would otherwise call `Leave` a second time.
    StopRoutines();
    Leave();
}

void InstructionPanelManager::Hide() {
    KillTweens(*instructionsPanel);
    StopRoutines();
    isShown = false;
    Refresh();
}

}  // namespace zandrel
