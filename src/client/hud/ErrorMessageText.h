#pragma once

#include "client/hud/HudPanel.h"
#include "client/player/PlayerMessageType.h"

namespace zandrel {

class LayoutSize;
class Text;

/// Tells the player briefly why something did not happen.
class ErrorMessageText final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    /// Until a second after it was last asked for.
    void ShowErrorText(PlayerMessageType messageType);

    void OnCreated() override;
    void OnFrame() override;

private:
    void Build();

    Text* messageText = nullptr;
    LayoutSize* room = nullptr;  // for the words
    PlayerMessageType currentMessageShown = PlayerMessageType::UNINITIALIZED;
    double endTime = 0;  // scene time
};

}  // namespace zandrel
