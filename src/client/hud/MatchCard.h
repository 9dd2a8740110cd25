#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class InfoPill;
class Text;

/// The one card at the top: what is played, what goes on, and how long.
class MatchCard final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }

    /// For whoever knows of the poison.
    InfoPill* zone = nullptr;
    /// For whoever counts them, where a phone has no room for lists.
    InfoPill* survivors = nullptr;
    InfoPill* rank = nullptr;

    void OnCreated() override;

private:
    void Build();
    void ShowModeName(UIState state);
    void KeepClearOfCamps();
    void ShowTimeLeft(float now, float countdownEnd);

    InfoPill* roundTimer = nullptr;
    Text* modeNameText = nullptr;
    int shownSeconds = -1;
    Subscription sizes;  // of the screen
};

}  // namespace zandrel
