/*
 * A panel that listens to the phases of the defense mode and fills itself anew each time it is
 * enabled.
 */
#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class ClientDefenseModeManager;
class LumoLocalizedText;
class Text;

/// Between two waves: what the last one has brought.
class DefenseRoundEndPanel final : public HudPanel {
public:
    explicit DefenseRoundEndPanel(ClientDefenseModeManager& defense) : waves(defense) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { Populate(); }

private:
    void Build();
    void Populate();
    void AddReward(const char* picture, int amount);

    // Kept by reference, so it must outlive the panel.
    ClientDefenseModeManager& waves;
    LumoLocalizedText* titleLabel = nullptr;
    Text* scoreValue = nullptr;
    SceneObject* rewardSet = nullptr;
    // Taken in OnCreated; its callback uses this panel.
    Subscription phases;
};

}  // namespace zandrel
