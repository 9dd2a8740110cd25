#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class CornerSheet;

/// Lets the player leave a mark on the ground. There is no button for who has none.
class MarkUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void OnCreated() override;
    void OnEnabled() override;

private:
    CornerSheet* markSelectionPanel = nullptr;
};

}  // namespace zandrel
