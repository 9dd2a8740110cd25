#include "client/controls/MouseControls.h"

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void MouseControls::Update(PlayerHandler& player) {
    CheckForRightMouseButtonPressed(player);
    if (input.WasPrimaryButtonPressed()) isPressSpent = input.WasPressedOnInterface();
    if (gameManager.sharedGameManager->AutoAimShotsOnly()) {
        AutoAimIfMouseClicked(player);
    } else {
        CheckForMouseClick(player);
    }
}

void MouseControls::CheckForRightMouseButtonPressed(PlayerHandler& player) {
    if (!input.WasSecondaryButtonPressed() || input.IsPointerOverInterface()) return;
    if (player.playerMode == PlayerHandler::PlayerMode::BUILDING || gameManager.isNextShotModeActive) {
        return player.CancelShotAndBuild();
    }
    input.PerformRMBAction();
    const bool hasChosen = player.playerMode == PlayerHandler::PlayerMode::BUILDING || gameManager.isNextShotModeActive;
    if (hasChosen) player.OnTouchOrClickAtLocation(input.GetMouseWorldPosition());
}

void MouseControls::CheckForMouseClick(PlayerHandler& player) {
    const bool isPressed = input.WasPrimaryButtonPressed();
    primaryButtonHeldTime = isPressed ? 0 : primaryButtonHeldTime + player.scene.time.delta;
    if (input.IsPrimaryButtonDown(false)) {
        if (isPressSpent || !(isPressed || IsShootingAgain(player))) return;
        primaryButtonHeldTime = 0;
        isPressSpent = !player.OnTouchOrClickAtLocation(input.GetMouseWorldPosition());
    } else if (input.WasPrimaryButtonReleased() && player.playerMode == PlayerHandler::PlayerMode::NORMAL) {
        player.ReleaseShotIfChargingTowardsPosition(input.GetMouseWorldPosition());
    }
}

bool MouseControls::IsShootingAgain(const PlayerHandler& player) const {
    return primaryButtonHeldTime >= gameManager.sharedGameManager->gameData->basicAttackCooldown &&
           player.scene.time.now > player.nextAttackTime;
}

void MouseControls::AutoAimIfMouseClicked(PlayerHandler& player) {
    if (input.IsPrimaryButtonDown(false) && !isPressSpent) player.AutoAimAction(true);
}

}  // namespace zandrel
