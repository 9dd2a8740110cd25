#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

/// The game's name, over a match that nobody here plays.
class DemoTitlePanel final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override { return state == UIState::DEMO_MODE; }
    void OnCreated() override;
};

}  // namespace zandrel
