/*
 * Keeps the card of the defense mode up to date with the wave, the enemies and the time left.
 * Changes of phase and of enemies arrive as signals from the ClientDefenseModeManager, while the
 * countdown is worked out anew in each frame. Nothing of the phase is stored here except the
 * second last shown, so ShowPhase can rebuild the words at any time, as it does whenever the card
 * is enabled.
 */
#include "client/hud/WaveCard.h"

#include <cmath>
#include <string>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/ui/UIUtility.h"
#include "engine/scene/Scene.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// The card stays while the player is dead, but the match itself must be in its playing state.
bool WaveCard::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::DEATH) && Shared().IsDefenseMode() &&
           Shared().currentGameState == NetworkGameState::PLAYING;
}

// Build comes first, since the handlers and FitToScreen use what it creates. The last call is
// needed because the signal tells only of later changes of the screen.
void WaveCard::OnCreated() {
    Build();
    phases = waves.PhaseChanged.Subscribe([this] { ShowPhase(); });
    statuses = waves.StatusChanged.Subscribe([this] { ShowEnemies(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { FitToScreen(); });
    FitToScreen();
}

/// On a phone its edges lie close to the words, so that what is announced below it ends above the fighter.
void WaveCard::FitToScreen() {
    // Negative padding makes the row smaller than its content: with 7 spared at both edges, a
    // height of 80 becomes 66.
    const float spared = gameManager.screenManager->IsScreenSmall() ? 7 : 0;
    LayoutGroup::Padding& padding = object.Get<RowLayout>().padding;
    padding.top = padding.bottom = -spared;
}

// Adds up the counts of all groups, so groups of 3 and 5 show 8. The number and the stage's name
// share one place, and exactly one of them is active.
void WaveCard::ShowEnemies() {
    int number = 0;
    for (const ClientDefenseModeManager::Enemy& enemy : waves.Enemies())
        number += enemy.count;
    enemies->SetActive(number > 0);
    stageName->object.SetActive(number == 0);
    numEnemies->SetText(std::to_string(number));
}

void WaveCard::ShowPhase() {
    const SetDefenseModeStateEvent& phase = waves.Phase();
    ShowEnemies();
    // Before the mode is set up there is no stage to name, so both texts are emptied instead of
    // looking up the stageId.
    if (phase.defenseModeState == DefenseModeState::UNINITIALIZED) {
        stateText->SetText("");
        return stageName->SetText("");
    }
    const std::string name = gameManager.localizationManager->MakeStageNameLocId(phase.stageId);
    stageName->SetText(Translate(object, name));
    switch (phase.defenseModeState) {
        case DefenseModeState::RESULTS:
            // Waves are counted from 0: waveNumber 2 is told as wave 3.
            return stateText->SetText(Translate(object, "InGame/Instructions/WaveOver",
                                                {{"currentWave", std::to_string(phase.waveNumber + 1)}}));
        case DefenseModeState::VICTORY:
            return stateText->SetText(Translate(object, "Generic/YouWin"));
        case DefenseModeState::DESTROYED:
            return stateText->SetText(Translate(object, "Generic/YouLose"));
        default:
            return stateText->SetText(waves.WaveTitle());
    }
}

// A phase without an end has one far away.
void WaveCard::OnFrame() {
    constexpr float FAR = 1000;
    const float left = waves.Phase().endTime - gameManager.smoothPredictionTime;
    // Rounded up, so 4.2 seconds count as 5 and 0 never comes up while time is left. A phase that
    // is over, or ends in 1000 seconds or more, gives -1, which hides the timer.
    const int seconds = left > 0 && left < FAR ? static_cast<int>(std::ceil(left)) : -1;
    // Stores the new second and compares it with the old one, so the text is set only when the
    // second changes.
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    timerText->object.SetActive(seconds >= 0);
    if (seconds >= 0) UIUtility::UpdateCountDownTimer("", *timerText, left);
}

}  // namespace zandrel
