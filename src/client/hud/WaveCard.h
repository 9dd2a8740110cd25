#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class ClientDefenseModeManager;
class Text;

/// The card at the top of the defense mode: which wave, how many still come, how long until the next thing, and beside
/// that what is left of the crystals.
class WaveCard final : public HudPanel {
public:
    explicit WaveCard(ClientDefenseModeManager& defense) : waves(defense) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { ShowPhase(); }
    void OnFrame() override;

private:
    void Build();
    void FitToScreen();
    void ShowPhase();
    /// How many are still to be beaten; the name of the stage while nobody comes.
    void ShowEnemies();

    ClientDefenseModeManager& waves;
    Text* stateText = nullptr;
    Text* stageName = nullptr;
    SceneObject* enemies = nullptr;
    Text* numEnemies = nullptr;
    Text* timerText = nullptr;
    int shownSeconds = -1;
    Subscription phases;
    Subscription statuses;
    Subscription sizes;  // of the screen
};

}  // namespace zandrel
