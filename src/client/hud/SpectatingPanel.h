#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class DeathUIManager;
class Text;

/// Whom the player watches who does not play any more, and the way to the next one.
class SpectatingPanel final : public HudPanel {
public:
    /// As long as that screen lies over the match, this one waits.
    explicit SpectatingPanel(DeathUIManager& deathScreen) : death(deathScreen) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { UpdateWatchingState(); }

    void UpdateWatchingState();

private:
    void Build();
    bool IsSpectateOptionEnabled() const;
    void OnSpectateButtonClicked(bool forward);

    // Laid out by `Build`.
    Text* watchingText = nullptr;
    SceneObject* spectateNextButton = nullptr;
    SceneObject* spectatePrevButton = nullptr;

    DeathUIManager& death;
    Subscription followedPlayer;
    Subscription watching;
};

}  // namespace zandrel
