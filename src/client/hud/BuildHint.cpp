#include "client/hud/BuildHint.h"

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"

namespace zandrel {

void BuildHint::OnCreated() {
    Build();
    modeChanges = gameManager.BuildModeChangedEvent.Subscribe([this] { Refresh(); });
    wayChanges = gameManager.inputManager->WayOfPlayingChanged.Subscribe([this] { Refresh(); });
}

bool BuildHint::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && gameManager.isBuildModeActive &&
           !gameManager.inputManager->PlaysByTouch();
}

}  // namespace zandrel
