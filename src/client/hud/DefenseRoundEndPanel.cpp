#include "client/hud/DefenseRoundEndPanel.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StringFormatManager.h"
#include "client/hud/ClientDefenseModeManager.h"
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
    titleLabel->SetTranslation("InGame/WaveVictory", {{"waveNumber", std::to_string(phase.waveNumber + 1)}});
    scoreValue->SetText(gameManager.stringFormatManager->FormatInt(phase.score));
    const DefenseStage* stage = waves.Stage();
    const bool isKnown = stage && phase.waveNumber < stage->waves.size();
    ShowRewards(isKnown ? stage->waves[phase.waveNumber].rewardPerPlayer : RewardSet{});
}

void DefenseRoundEndPanel::ShowRewards(const RewardSet& rewards) {
    rewardSet->DestroyChildren();
    AddReward("items/coins", rewards.coins);
    AddReward("interface/icon-gem", rewards.gems);
    AddReward("icons/key", rewards.regularKeys);
    AddReward("icons/victory-key", rewards.victoryKeys);
}

}  // namespace zandrel
