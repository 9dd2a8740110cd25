#pragma once

#include <vector>

#include "client/hud/CornerSheet.h"
#include "client/hud/HudPanel.h"

namespace zandrel {

/// Lets the player show a feeling: a button that opens those that were chosen for the guardian. On a phone they stand
/// with all else that one can say.
class EmoteUI final : public HudPanel {
public:
    static std::vector<PictureChoice> Choices(GameManager& hub);

    bool IsShownIn(UIState state) const override;

    void OnCreated() override;
    void OnEnabled() override;

private:
    CornerSheet* emoteButtonPanel = nullptr;
};

}  // namespace zandrel
