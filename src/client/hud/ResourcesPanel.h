#pragma once

#include <vector>

#include "client/hud/HudPanel.h"
#include "protocol/events/StatisticValue.h"

namespace zandrel {

class Bar;
class ResourceUI;
class Text;

/// What the player can spend: mana, and gold where it buys something.
class ResourcesPanel final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }
    void UpdateResourceUI(const std::vector<StatisticValue>& changed);

    void OnCreated() override;
    void OnEnabled() override;

private:
    void Build();
    void ShowMana(float mana);

    Bar* manaSlider = nullptr;
    Text* manaText = nullptr;
    ResourceUI* gold = nullptr;
    int shownMana = -1;
};

}  // namespace zandrel
