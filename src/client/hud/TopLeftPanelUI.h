#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class Image;

/// What is no part of the fight: sound, full screen, the way out.
class TopLeftPanelUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void OnCreated() override;

private:
    void Build();
    void SetOptionsTrayMuteButtonState(bool isMuted);
    void ToggleFullscreen();

    // Laid out by `Build`.
    SceneObject* optionsTray = nullptr;
    Image* soundIcon = nullptr;

    Subscription muteChanges;
};

}  // namespace zandrel
