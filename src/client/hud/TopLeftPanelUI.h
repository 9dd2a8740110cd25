#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

/// What is no part of the fight. It folds away, so that it takes no room.
class TopLeftPanelUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }
    void OnCreated() override;
    /// The next match begins with it folded away.
    void OnDisabled() override;

private:
    void Build();
    /// Not everything is offered at any time.
    void UpdateButtons(UIState state);

    SceneObject* tray = nullptr;
    SceneObject* reportButton = nullptr;
    SceneObject* inviteButton = nullptr;
    Subscription interfaceStates;
};

}  // namespace zandrel
