/*
 * Puts the state of the map poison and its remaining time on the zone pill of the match card.
 * OnFrame reads both, reduces the time to a whole step and compares with what it showed last, so
 * the pill is touched only on a change. MatchCard creates that pill in Build, which has to run
 * before the first frame here.
 */
#include "client/hud/MapPoisonTimerUI.h"

#include <array>
#include <cmath>
#include <cstdio>
#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InfoPill.h"
#include "client/hud/MatchCard.h"
#include "client/map/MinimapManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float DOTS_PER_SECOND = 6;

/// Changes whenever the text does: the seconds left, or from -3 to -1 the number of dots.
int StepOf(float seconds) {
    if (seconds > 0) return static_cast<int>(std::ceil(seconds));
    // The remainder walks through the dots: 0 seconds give -1, -0.2 give -2, -0.4 give -3, and
    // -0.5 give -1 again.
    return -(static_cast<int>(-DOTS_PER_SECOND * seconds) % 3 + 1);
}

}  // namespace

std::string MapPoisonTimerUI::GetLabelForState(MapPoisonManager::State state) const {
    switch (state) {
        case MapPoisonManager::WAITING:
            return Translate(object, "InGame/PoisonFog/Waiting");
        case MapPoisonManager::WARNING:
            return Translate(object, "InGame/PoisonFog/ShrinkingIn");
        case MapPoisonManager::SHRINKING:
            return Translate(object, "InGame/PoisonFog/ClosingIn");
        case MapPoisonManager::STATIC:
            break;
    }
    return "---";
}

std::string MapPoisonTimerUI::FormatTime(float seconds) {
    // Relies on StepOf being negative from zero down: step -2 becomes two dots.
    if (seconds <= 0) return std::string(static_cast<std::size_t>(-StepOf(seconds)), '.');
    const int minutes = static_cast<int>(seconds / 60);
    const int rest = static_cast<int>(std::ceil(seconds - 60 * static_cast<float>(minutes)));
    std::array<char, 16> text{};
    if (minutes > 0) {
        std::snprintf(text.data(), text.size(), "%02d:%02d", minutes, rest);
    } else {
        std::snprintf(text.data(), text.size(), ":%02d", rest);
    }
    return text.data();
}

void MapPoisonTimerUI::OnFrame() {
    // Stays 0 while the poison is inactive, which gives step -1. No step is ever 0, so the initial
    // shownTime lets the first frame through to set up the pill.
    float seconds = 0;
    const MapPoisonManager* poison = Shared().mapPoisonManager.get();
    // Who is out watches how it goes on.
    const bool isMatch = MinimapManager::HasMap(gameManager.uiManager->uiState);
    const bool isActive = poison && isMatch && Shared().ShouldMapPoisonBeActive();
    const auto state = isActive ? std::optional(poison->GetCurrentStateInfo(seconds)) : std::nullopt;
    const int step = StepOf(seconds);
    // Stored on a line of its own: to the right of an && it could be skipped, and shownState would
    // go stale.
    const bool isSame = std::exchange(shownState, state) == state;
    if (std::exchange(shownTime, step) == step && isSame) return;

    InfoPill& pill = *gameManager.uiManager->inGameUIController->matchCard->zone;
    state ? pill.Show(GetLabelForState(*state), FormatTime(seconds)) : pill.Hide();
}

}  // namespace zandrel
