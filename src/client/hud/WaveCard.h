#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class ClientDefenseModeManager;
class Text;

/// The card at the top of the defense mode: which wave, where, and how long until the next thing.
class WaveCard final : public HudPanel {
public:
    explicit WaveCard(ClientDefenseModeManager& defense) : waves(defense) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { ShowPhase(); }
    void OnFrame() override;

private:
    void Build();
    void ShowPhase();

    ClientDefenseModeManager& waves;
    Text* stateText = nullptr;
    Text* stageName = nullptr;
    Text* timerText = nullptr;
    int shownSeconds = -1;
    Subscription phases;
};

}  // namespace zandrel
