/*
 * Runs the card at the top of the match: the mode's name, the space below it and the time left.
 * OnCreated builds the parts first, then hooks them to events: a change of UI state or screen size
 * arranges the card again, and each time sync updates the clock. The zone, survivors and rank
 * pills are only created here and left for others to fill.
 */
#include "client/hud/MatchCard.h"

#include <array>
#include <cstdio>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/hud/InfoPill.h"
#include "client/hud/MatchClock.h"
#include "client/ui/UIManager.h"
#include "core/Rounding.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void MatchCard::OnCreated() {
    Build();
    // Both steps depend on the screen size and the match mode, so both events run the pair. They
    // use the text and the layout that Build adds, so Build has to come first.
    const auto arrange = [this] {
        ShowModeName(gameManager.uiManager->uiState);
        KeepClearOfCamps();
    };
    gameManager.uiManager->UIStateChangedEvent.Add([arrange](UIState, UIState) { arrange(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([arrange](int, int) { arrange(); });
    gameManager.SyncTimeEvent.Add([this](float now, float end) { ShowTimeLeft(now, end); });
}

// In the defense mode all of it would be empty.
bool MatchCard::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::DEATH) && !Shared().IsDefenseMode();
}

void MatchCard::ShowModeName(UIState state) {
    const SharedGameManager& match = Shared();
    // Narrower than IsShownIn: in the DEATH state the card stays while the name goes.
    const bool isShown = state == UIState::PLAYING && !gameManager.screenManager->IsScreenSmall() &&
                         !match.IsDefenseMode() && !match.IsTutorialMode() && !match.HasRedAndBlueTeams();
    modeNameText->object.SetActive(isShown);
    if (isShown) modeNameText->SetText(gameManager.CurrentModeTitle());
}

/// The scores beside it reach lower, and what is announced stands below them.
void MatchCard::KeepClearOfCamps() {
    const float overhang = gameManager.screenManager->IsScreenSmall() ? 12 : 18;
    object.Get<ColumnLayout>().padding.bottom = Shared().HasRedAndBlueTeams() ? overhang : 0;
}

void MatchCard::ShowTimeLeft(float now, float countdownEnd) {
    constexpr float SOON = 30;
    const std::optional<float> left = SecondsLeftInMatch(Shared(), now, countdownEnd);
    // Time left is never below 0, so -1 can stand for no time at all.
    const int seconds = left ? RoundHalfToEven(*left) : -1;
    // Set before the early return, because the limit applies to the unrounded time: 30.2 and 29.8
    // both show as 30, yet only the second is red.
    if (left) roundTimer->time->color = *left < SOON ? Hsv(style::RED, 0.6, 1) : Hsv(style::GOLD, 0.6, 1);
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    if (!left) return roundTimer->Hide();
    std::array<char, 16> text{};
    // With 125 seconds left this gives 02:05.
    std::snprintf(text.data(), text.size(), "%02d:%02d", seconds / 60, seconds % 60);
    roundTimer->Show("", text.data());
}

}  // namespace zandrel
