/*
 * Mirrors the crystals of the wave manager each time it signals a new status. UpdateStatus makes
 * displays that are lacking and hides those left over, so their number never shrinks, and UpdateHP
 * writes text and bar only when a value has changed. The time noted there lets OnFrame tint the
 * picture for a moment.
 */
#include "client/hud/CrystalHealthPanel.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/hud/ClientDefenseModeManager.h"
#include "client/ui/Bar.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool CrystalHealthPanel::IsShownIn(UIState state) const {
    return state == UIState::PLAYING && Shared().IsDefenseMode() && !waves.CrystalHealth().empty();
}

void CrystalHealthPanel::OnCreated() {
    Build();
    // IsShownIn depends on whether there are crystals, which a new status can change, hence the
    // Refresh.
    statuses = waves.StatusChanged.Subscribe([this] {
        UpdateStatus();
        Refresh();
    });
}

void CrystalHealthPanel::UpdateStatus() {
    const std::vector<float>& health = waves.CrystalHealth();
    const std::vector<const char*> names = waves.CrystalNames();
    while (crystalHealth.size() < health.size())
        crystalHealth.push_back(AddDisplay());
    for (std::size_t index = 0; index < crystalHealth.size(); ++index) {
        CrystalHealthDisplay& display = crystalHealth[index];
        display.object->SetActive(index < health.size());
        // Leftover displays have no entry in health. Past this line there is at least one crystal,
        // so WidthOfEach doesn't divide by zero.
        if (index >= health.size()) continue;
        display.object->Get<LayoutSize>().preferredWidth = WidthOfEach();
        // The list of names may be shorter than that of health; the rest share a general name.
        display.name->SetText(Translate(object, index < names.size() ? names[index] : "InGame/Crystal"));
        UpdateHP(display, health[index], waves.OriginalCrystalHealth());
    }
}

/// All of them and the wave fit between the buttons in the corners, also on a phone.
float CrystalHealthPanel::WidthOfEach() const {
    constexpr float ROOM = 388;
    constexpr float WIDEST = 168;
    // Two crystals could have 194 each and are held to 168; three get about 129 each.
    return std::min(WIDEST, ROOM / static_cast<float>(waves.CrystalHealth().size()));
}

void CrystalHealthPanel::UpdateHP(CrystalHealthDisplay& display, float newCrystalHP, float maxHP) const {
    const float before = std::exchange(display.currentHP, newCrystalHP);
    if (before == newCrystalHP) return;
    const float share = maxHP > 0 ? newCrystalHP / maxHP : 0;
    // Rounded up, so that a crystal with 1 of 400 left shows 1% and not 0%.
    display.crystalHPText->SetText(std::to_string(static_cast<int>(std::ceil(share * 100))) + "%");
    display.crystalHPSlider->SetShare(share);
    // A new display starts at -1, so its first value is written but doesn't count as a hit.
    if (before >= 0) display.hitAt = scene.time.now;
}

void CrystalHealthPanel::OnFrame() {
    constexpr Color DAMAGED = Color::Hex(0xFF2624);
    constexpr double DAMAGED_SECONDS = 0.3;
    for (const CrystalHealthDisplay& display : crystalHealth)
        display.crystalImage->color = scene.time.now < display.hitAt + DAMAGED_SECONDS ? DAMAGED : WHITE;
}

}  // namespace zandrel
