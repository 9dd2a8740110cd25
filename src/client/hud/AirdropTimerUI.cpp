/*
 * Turns the creation of an airdrop chest into a countdown. The creation event gives a server time,
 * which is converted once into a moment of scene time; each frame then only compares that moment
 * with the clock and rewrites the pill when the whole second changes.
 */
#include "client/hud/AirdropTimerUI.h"

#include <array>
#include <cmath>
#include <cstdio>
#include <utility>

#include "client/app/GameManager.h"
#include "client/hud/InfoPill.h"
#include "client/objects/ClientObjectManager.h"
#include "engine/scene/Scene.h"
#include "protocol/events/CreateObjectEvent.h"

namespace zandrel {

void AirdropTimerUI::OnCreated() {
    Build();
    gameManager.objectManager->ObjectCreated.Add([this](const CreateObjectEvent& event) {
        if (event.objectType == ObjectType::INGAME_CHEST_AIRDROP) AirdropAppearing(event.startSimulationTime);
    });
    gameManager.GameStateChangedEvent.Add([this](GameState state) {
        // A moment of 0 lies in the past, so a countdown left over from the match ends.
        if (state == GameState::LOBBY) timeWhenAppears = 0;
    });
}

bool AirdropTimerUI::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::DEATH;
}

// Who comes late hears of chests that have long been there.
void AirdropTimerUI::AirdropAppearing(float serverTime) {
    constexpr double SECONDS = 15;
    const double age = gameManager.GetServerTime() - serverTime;
    // A chest created 4 seconds ago leaves 15 - 4 = 11. One that is 20 seconds old gives a moment
    // already past, and the maximum keeps it from cutting short a later chest.
    timeWhenAppears = std::max(timeWhenAppears, scene.time.now + SECONDS - age);
}

void AirdropTimerUI::OnFrame() {
    // Rounded up, so 0.2 seconds still show as 1.
    const auto seconds = static_cast<int>(std::ceil(timeWhenAppears - scene.time.now));
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    if (seconds <= 0) return pill->Hide();
    std::array<char, 16> text{};
    if (seconds >= 60) {
        // 75 seconds give 01:15, and 9 seconds give :09 below.
        std::snprintf(text.data(), text.size(), "%02d:%02d", seconds / 60, seconds % 60);
    } else {
        std::snprintf(text.data(), text.size(), ":%02d", seconds);
    }
    pill->Show("", text.data());
}

}  // namespace zandrel
