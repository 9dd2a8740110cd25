/*
 * Keeps a list of the enemies of a wave in step with the defense mode. A change of phase or status
 * first decides whether the panel is shown and then updates its lines. While it is hidden the
 * lines are left as they are, and OnEnabled catches up.
 */
#include "client/hud/EnemyList.h"

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/objects/PictureName.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool EnemyList::IsShownIn(UIState state) const {
    // On a phone the wave card tells how many there are.
    return state == UIState::PLAYING && Shared().IsDefenseMode() && !waves.Enemies().empty() &&
           !gameManager.screenManager->IsScreenSmall();
}

void EnemyList::OnCreated() {
    Build();
    const auto update = [this] {
        Refresh();
        // When Refresh has just shown the panel, OnEnabled may have updated the lines already; the
        // comparison in ShowEnemies then makes this call end at once.
        if (object.IsActiveInHierarchy()) ShowEnemies();
    };
    phases = waves.PhaseChanged.Subscribe(update);
    statuses = waves.StatusChanged.Subscribe(update);
}

void EnemyList::ShowEnemies() {
    if (shown == waves.Enemies()) return;
    shown = waves.Enemies();
    // Lines are made when needed and never removed. After three kinds of enemy, two leave the
    // third line inactive, and four wake it and add one more.
    while (lines.size() < shown.size())
        lines.push_back(AddLine());
    for (std::size_t index = 0; index < lines.size(); ++index) {
        const Line& line = lines[index];
        line.object->SetActive(index < shown.size());
        if (index >= shown.size()) continue;
        const ClientDefenseModeManager::Enemy& enemy = shown[index];
        line.enemyImage->SetDrawing("creatures/" + PictureName(enemy.type));
        line.levelText->SetText(std::to_string(enemy.level));
        line.amountText->SetText(" x " + std::to_string(enemy.count));
    }
}

}  // namespace zandrel
