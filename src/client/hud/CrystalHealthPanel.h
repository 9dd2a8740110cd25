#pragma once

#include <vector>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class Bar;
class ClientDefenseModeManager;
class Image;
class Text;

/// How much is left of each crystal that the players defend, by its name; a part of the wave card.
class CrystalHealthPanel final : public HudPanel {
public:
    explicit CrystalHealthPanel(ClientDefenseModeManager& defense) : waves(defense) {}

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnFrame() override;

private:
    struct CrystalHealthDisplay {
        SceneObject* object = nullptr;
        Text* name = nullptr;
        Image* crystalImage = nullptr;
        Text* crystalHPText = nullptr;
        Bar* crystalHPSlider = nullptr;
        float currentHP = -1;
        double hitAt = -1000;  // scene time
    };

    void Build();
    CrystalHealthDisplay AddDisplay();
    void UpdateStatus();
    void UpdateHP(CrystalHealthDisplay& display, float newCrystalHP, float maxHP) const;
    float WidthOfEach() const;

    ClientDefenseModeManager& waves;
    std::vector<CrystalHealthDisplay> crystalHealth;
    Subscription statuses;
};

}  // namespace zandrel
