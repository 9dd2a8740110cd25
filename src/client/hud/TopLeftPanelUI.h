#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

/// What is no part of the fight. It folds away, so that it takes no room.
class TopLeftPanelUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    TutorialUIVisibility ShownWith() const override { return TutorialUIVisibility::Settings; }
    void OnCreated() override;
};

}  // namespace zandrel
