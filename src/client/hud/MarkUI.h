#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class CornerSheet;
class Text;

/// Lets the player leave a mark on the ground.
class MarkUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void OnCreated() override;
    void OnEnabled() override;

private:
    CornerSheet* markSelectionPanel = nullptr;
    Text* noMarksTip = nullptr;
};

}  // namespace zandrel
