#pragma once

#include <array>
#include <utility>
#include <vector>

#include "client/app/GameManager.h"
#include "client/hud/HudPanel.h"
#include "client/ui/UIManager.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class InstructionPanelManager;
class MatchCard;

/// Where panels stand: in a column that grows from there towards the middle. Those of `SCREEN` fill all of it.
enum class HudPlace { TOP_LEFT, TOP, TOP_RIGHT, LEFT, MIDDLE, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT, SCREEN };

/// All that lies over a match. It shows and hides its panels as the state of the interface changes.
class InGameUIControllerNEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

    /// Panels of one place stand in the order in which they were added, the first at the edge.
    template <class Panel, class... Args>
    Panel* AddPanel(HudPlace place, Args&&... args) {
        return Keep(Column(place).Child("Panel").template Add<Panel>(std::forward<Args>(args)...));
    }

    /// One that reaches to the edges of the screen, behind all others.
    template <class Panel>
    Panel* AddBackdrop() {
        return Keep(gameManager.uiManager->Layer(ScreenLayer::BACKDROP).Child("Panel").template Add<Panel>());
    }

    /// For those who have something to say there.
    MatchCard* matchCard = nullptr;
    InstructionPanelManager* instructionPanel = nullptr;

private:
    template <class Panel>
    Panel* Keep(Panel& panel) {
        panels.push_back(&panel);
        panel.Refresh();
        return &panel;
    }
    SceneObject& Column(HudPlace place);

    std::array<SceneObject*, 9> columns{};
    std::vector<HudPanel*> panels;
    Subscription stateChanges;
};

}  // namespace zandrel
