#pragma once

#include "client/hud/HudPanel.h"

namespace zandrel {

class Image;

/// The edges of the screen turn red as the player's health goes down. They flicker when it gets worse, and breathe as
/// long as it stays bad.
class DamageVignette final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    /// As a share of what the player begins with.
    void OnLocalPlayerHealthChanged(float healthPercent);
    float Strength() const;

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    void Build();

    Image* image = nullptr;
    int band = -1;  // how bad it is; -1: not at all
    bool gotWorse = false;
    float strengthBefore = 0;
    double changedAt = 0;  // scene time
    double diedAt = -1;
};

}  // namespace zandrel
