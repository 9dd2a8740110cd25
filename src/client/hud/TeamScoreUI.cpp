/*
 * Writes the figures of one camp into the texts, bar and flag that Add laid out, so Add has to
 * come first. The team's ID is held by crystalDisplay alone: SetTeam puts it there and TeamID
 * reads it back. The last score is remembered only to notice a change.
 */
#include "client/hud/TeamScoreUI.h"

#include <utility>

#include "client/hud/TeamCrystalHealthDisplay.h"
#include "client/ui/Bar.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void TeamScoreUI::SetScore(int score, int percent) {
    constexpr float SWOLLEN = 1.75F;
    constexpr float SECONDS = 0.15F;
    // The new score is stored in any case, but a return to 0 does not swell.
    if (std::exchange(lastScore, score) != score && score != 0) {
        SceneObject& number = scoreText->object;
        // A swelling still under way is finished first, or the next one would start from a swollen
        // size and come back to that.
        CompleteTweens(number);
        ScaleTo(number, SWOLLEN, SECONDS).SetLoops(2, Loop::BACK_AND_FORTH);
    }
    scoreText->SetText(std::to_string(score));
    healthText->SetText(std::to_string(percent) + "%");
    bar->SetShare(static_cast<float>(percent) / 100);
}

void TeamScoreUI::SetTeam(std::uint16_t teamID, const std::string& name) {
    flag->sprite = scene.sprites.Find(teamID == SharedGameManager::LUMA_TEAM_ID ? "teams/luma" : "teams/sola");
    nameText->SetText(name);
    crystalDisplay->teamID = teamID;
}

std::uint16_t TeamScoreUI::TeamID() const {
    return crystalDisplay->teamID;
}

void TeamScoreUI::SetNumberOfPlayers(int humans, int bots) {
    people->SetActive(humans + bots > 0);
    humansText->SetText(std::to_string(humans));
    botsText->SetText(std::to_string(bots));
}

}  // namespace zandrel
