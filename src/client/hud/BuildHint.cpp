/*
 * Shows the building hint only while someone builds with an unswapped mouse.
 */
#include "client/hud/BuildHint.h"

#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/controls/InputManager.h"

namespace zandrel {

void BuildHint::OnCreated() {
    Build();
    // Build mode and the way of playing both decide the answer of IsShownIn, so each change calls
    // for a refresh.
    modeChanges = gameManager.BuildModeChangedEvent.Subscribe([this] { Refresh(); });
    wayChanges = gameManager.inputManager->WayOfPlayingChanged.Subscribe([this] { Refresh(); });
}

// Its words are untrue for whoever has swapped the buttons.
bool BuildHint::IsShownIn(UIState state) const {
    const bool isSwapped = gameManager.playerPrefsManager->GetPrefInt(PlayerPrefKey::INPUT_MOUSE_FLIP) == 1;
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && gameManager.isBuildModeActive &&
           !gameManager.inputManager->PlaysByTouch() && !isSwapped;
}

}  // namespace zandrel
