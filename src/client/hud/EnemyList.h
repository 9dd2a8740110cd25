#pragma once

#include <vector>

#include "client/hud/ClientDefenseModeManager.h"
#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class FigureImage;
class Text;

/// Which creeps of a wave are still to be beaten, how strong they are and how many.
class EnemyList final : public HudPanel {
public:
    explicit EnemyList(ClientDefenseModeManager& defense) : waves(defense) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { ShowEnemies(); }

private:
    struct Line {
        SceneObject* object = nullptr;
        FigureImage* enemyImage = nullptr;
        Text* levelText = nullptr;
        Text* amountText = nullptr;
    };

    void Build();
    Line AddLine();
    void ShowEnemies();

    ClientDefenseModeManager& waves;
    SceneObject* list = nullptr;
    std::vector<Line> lines;
    std::vector<ClientDefenseModeManager::Enemy> shown;
    Subscription phases;
    Subscription statuses;
};

}  // namespace zandrel
