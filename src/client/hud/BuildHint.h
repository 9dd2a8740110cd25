#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

/// Says how to build with the mouse, while somebody does.
class BuildHint final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void OnCreated() override;

private:
    void Build();

    Subscription modeChanges;
    Subscription wayChanges;
};

}  // namespace zandrel
