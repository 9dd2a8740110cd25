#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class InfoPill;

/// Says that it is the line, not the player, when the figure does not go where it should.
class ConnectionSigns final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    void ShowBadConnectionIndicator();
    void HideBadConnectionIndicator();
    /// For a second.
    void ShowMovementLimitedIndicator();

    void OnCreated() override;
    void OnEnabled() override { HideBadConnectionIndicator(); }  // it was about another match
    void OnFrame() override;

private:
    void Build();

    InfoPill* badConnection = nullptr;
    InfoPill* movementLimited = nullptr;
    double movementLimitedEnd = 0;  // scene time
};

}  // namespace zandrel
