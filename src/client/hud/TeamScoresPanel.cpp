#include "client/hud/TeamScoresPanel.h"

#include "client/hud/ScoreList.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

void TeamScoresPanel::AddScores() {
    const std::vector<ScoreUINEW::Values> lines = scores->CampLines(isOwnCamp);
    scores->ShowLines(lines);
    mvpParent->SetActive(!lines.empty());
    if (lines.empty()) return;
    const ScoreUINEW::Player& best = lines.front().players.front();
    mvpPlayerName->SetText(best.name);
    mvpPlayerName->color = lines.front().color;
    mvpImage->SetDrawing(best.picture);
    Start(KeepOwnLineInSight());
}

/// As soon as the list has its size. On a phone it has room for four.
Routine TeamScoresPanel::KeepOwnLineInSight() {
    co_await NextUpdate();
    if (const SceneObject* line = scores->OwnLineShown()) list->Reveal(*line);
}

}  // namespace zandrel
