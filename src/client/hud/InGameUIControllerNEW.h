#pragma once

#include <array>
#include <utility>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class ClientTeamLeaderboardManager;
class DeathUIManager;
class InstructionPanelManager;
class MatchCard;

/// Where panels stand: in a column that grows from there towards the middle.
enum class HudPlace { TOP_LEFT, TOP, TOP_RIGHT, LEFT, MIDDLE, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT };

/// All that lies over a match. It shows and hides its panels as the state of the interface changes.
class InGameUIControllerNEW final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

    /// Panels of one place stand below each other, in the order in which they were added.
    template <class Panel, class... Args>
    Panel* AddPanel(HudPlace place, Args&&... args) {
        return Keep(Column(place).Child("Panel").template Add<Panel>(std::forward<Args>(args)...));
    }

    /// One that is part of something else, such as a row of buttons.
    template <class Panel>
    Panel* AddPanelTo(SceneObject& parent) {
        return Keep(parent.Child("Panel").template Add<Panel>());
    }

    /// The panels of one place.
    SceneObject& Column(HudPlace place);

    /// For filming.
    void SetHiddenForRecording(bool isHidden);
    bool IsHiddenForRecording() const { return isRecording; }

    /// For those who have something to say there.
    MatchCard* matchCard = nullptr;
    InstructionPanelManager* instructionPanel = nullptr;
    DeathUIManager* deathPanel = nullptr;
    ClientTeamLeaderboardManager* clientTeamLeaderboardManager = nullptr;

private:
    void KeepMargin() const;
    void Refresh();
    template <class Panel>
    Panel* Keep(Panel& panel) {
        panels.push_back(&panel);
        panel.Refresh();
        return &panel;
    }

    std::array<SceneObject*, 9> columns{};
    std::vector<HudPanel*> panels;
    bool isRecording = false;
    Subscription stateChanges;
    Subscription sizes;         // a small screen has room for less
    Subscription playerStates;  // who begins to watch has neither abilities nor resources
};

}  // namespace zandrel
