#include "client/hud/CrystalHealthPanel.h"

#include <cmath>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/ui/Bar.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool CrystalHealthPanel::IsShownIn(UIState state) const {
    return state == UIState::PLAYING && Shared().IsDefenseMode() && !waves.CrystalHealth().empty();
}

void CrystalHealthPanel::OnCreated() {
    Build();
    statuses = waves.StatusChanged.Subscribe([this] {
        UpdateStatus();
        Refresh();
    });
}

void CrystalHealthPanel::UpdateStatus() {
    const std::vector<float>& health = waves.CrystalHealth();
    while (crystalHealth.size() < health.size())
        crystalHealth.push_back(AddDisplay());
    for (std::size_t index = 0; index < crystalHealth.size(); ++index) {
        crystalHealth[index].object->SetActive(index < health.size());
        Arrange(crystalHealth[index]);
        if (index < health.size()) UpdateHP(crystalHealth[index], health[index], waves.OriginalCrystalHealth());
    }
}

void CrystalHealthPanel::UpdateHP(CrystalHealthDisplay& display, float newCrystalHP, float maxHP) const {
    const float before = std::exchange(display.currentHP, newCrystalHP);
    if (before == newCrystalHP) return;
    const StringFormatManager& numbers = *gameManager.stringFormatManager;
    const auto write = [&numbers](float health) { return numbers.FormatInt(static_cast<int>(std::lround(health))); };
    display.crystalHPText->SetText(Translate(object, "Generic/HP") + ": " + write(newCrystalHP) + " / " + write(maxHP));
    display.crystalHPSlider->SetShare(maxHP > 0 ? newCrystalHP / maxHP : 0);
    if (before >= 0) display.hitAt = scene.time.now;
}

void CrystalHealthPanel::OnFrame() {
    constexpr Color DAMAGED = Color::Hex(0xFF2624);
    constexpr double DAMAGED_SECONDS = 0.3;
    for (const CrystalHealthDisplay& display : crystalHealth)
        display.crystalImage->color = scene.time.now < display.hitAt + DAMAGED_SECONDS ? DAMAGED : WHITE;
}

}  // namespace zandrel
