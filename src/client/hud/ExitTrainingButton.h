#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class BasicButton;

/// The look of a button in the corner of a match by which somebody who practises goes on.
BasicButton& AddWayOut(SceneObject& panel, const char* textID);

/// Leads home from a training match. While a lesson runs, there is a button to skip that instead.
class ExitTrainingButton final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
};

}  // namespace zandrel
