/*
 * Tells between two waves what the last one brought. A change of phase makes the panel check again
 * whether it shows, which it does during RESULTS, and Populate reads the wave, score and reward
 * whenever it is enabled.
 */
#include "client/hud/DefenseRoundEndPanel.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StringFormatManager.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/startup/ClientConfigManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool DefenseRoundEndPanel::IsShownIn(UIState state) const {
    return state == UIState::PLAYING && Shared().IsDefenseMode() &&
           waves.Phase().defenseModeState == DefenseModeState::RESULTS;
}

void DefenseRoundEndPanel::OnCreated() {
    Build();
    phases = waves.PhaseChanged.Subscribe([this] { Refresh(); });
}

void DefenseRoundEndPanel::Populate() {
    const SetDefenseModeStateEvent& phase = waves.Phase();
    // Waves are counted from 0 in the phase, so waveNumber 4 reads as wave 5.
    titleLabel->SetTranslation("InGame/WaveVictory", {{"waveNumber", std::to_string(phase.waveNumber + 1)}});
    scoreValue->SetText(gameManager.stringFormatManager->FormatInt(phase.score));
    // Rewards of the wave before would otherwise pile up. The row stays hidden until AddReward has
    // something to show.
    rewardSet->DestroyChildren();
    rewardSet->SetActive(false);
    if (gameManager.IsPractice() || Shared().isPrivateRoom) return;
    // As whoever hosts the match pays, which may be more than the stages of this client say.
    const auto reward = gameManager.configManager->gameConfig.GetRewardsForDefenseWave(phase.stageId, phase.waveNumber);
    if (!reward) return;
    AddReward("icons/key", reward->regularKeys);
    AddReward("icons/victory-key", reward->victoryKeys);
}

}  // namespace zandrel
