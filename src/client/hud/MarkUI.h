#pragma once

#include <vector>

#include "client/hud/CornerSheet.h"
#include "client/hud/HudPanel.h"

namespace zandrel {

class Text;

/// Lets the player leave a mark on the ground. On a phone they stand with all else that one can say.
class MarkUI final : public HudPanel {
public:
    static std::vector<PictureChoice> Choices(GameManager& hub);

    bool IsShownIn(UIState state) const override;

    void OnCreated() override;
    void OnEnabled() override;

private:
    CornerSheet* markSelectionPanel = nullptr;
    Text* noMarksTip = nullptr;
};

}  // namespace zandrel
