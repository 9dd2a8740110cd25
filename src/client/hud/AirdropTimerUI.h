#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class InfoPill;

/// Counts down to a chest that falls from the sky.
class AirdropTimerUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void AirdropAppearing(float serverTime);

    void OnCreated() override;
    void OnFrame() override;

private:
    void Build();

    InfoPill* pill = nullptr;
    double timeWhenAppears = 0;  // scene time
    int shownSeconds = 0;
};

}  // namespace zandrel
