/*
 * Decides what the mouse buttons and the attack key do to the player in a frame. NoticePress has
 * to run before Update: it records whether the attack came from the key, which aims at the nearest
 * target, or from the mouse, which aims at the pointer, and whether the press is already used up.
 * Update then handles the second button first and the attack after it.
 */
#include "client/controls/MouseControls.h"

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/KessExtensions.h"
#include "client/player/AutoAim.h"
#include "client/player/PlayerHandler.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void MouseControls::NoticePress() {
    // When mouse and key are both held and one of them is let go, the other one goes on.
    const bool goesOn = input.WasPrimaryButtonReleased() && input.IsPrimaryButtonDown(false);
    if (!input.WasPrimaryButtonPressed() && !goesOn) return;
    const Key key = input.Bindings().KeyFor(PlayerPrefKey::INPUT_ATTACK);
    const Input& hands = gameManager.scene.input;
    // If the mouse is let go while the key is still held, the key takes over and the aim changes
    // to the nearest target; the other way round it returns to the pointer.
    aimsAtNearest = goesOn ? hands.IsHeld(key) : hands.WentDown(key);
    // Only a mouse press can be meant for the interface, so the key attacks wherever the pointer
    // is.
    isPressSpent = !aimsAtNearest && input.IsPointerOverInterface();
}

void MouseControls::Update(PlayerHandler& player) {
    CheckForRightMouseButtonPressed(player);
    if (gameManager.sharedGameManager->AutoAimShotsOnly()) {
        AutoAimIfMouseClicked(player);
    } else {
        CheckForMouseClick(player);
    }
}

void MouseControls::CheckForRightMouseButtonPressed(PlayerHandler& player) {
    if (!input.WasSecondaryButtonPressed() || input.IsSecondaryPressTaken()) return;
    // Cancelling comes before the button's own action, so one press never both cancels and
    // chooses.
    if (player.playerMode == PlayerHandler::PlayerMode::BUILDING || gameManager.isNextShotModeActive) {
        return player.CancelShotAndBuild();
    }
    input.PerformRMBAction();
    // Asked again because the action may just have started building or a special shot. The same
    // click then also uses it at the pointer.
    const bool hasChosen = player.playerMode == PlayerHandler::PlayerMode::BUILDING || gameManager.isNextShotModeActive;
    if (hasChosen) player.OnTouchOrClickAtLocation(input.GetMouseWorldPosition());
}

void MouseControls::CheckForMouseClick(PlayerHandler& player) {
    const bool isPressed = input.WasPrimaryButtonPressed();
    const bool isHeld = input.IsPrimaryButtonDown(false);
    // Counts on from the last press or attack, so a held button repeats only once the basic
    // cooldown has passed.
    primaryButtonHeldTime = isPressed ? 0 : primaryButtonHeldTime + player.scene.time.delta;
    if (!isPressSpent && (isPressed || (isHeld && IsShootingAgain(player)))) {
        primaryButtonHeldTime = 0;
        // A press that did something other than shoot is then spent, so holding on after placing a
        // wall does not start shooting.
        const bool hasShot = Attack(player, isPressed);
        // Whoever was shooting already goes on after having placed a wall.
        if (isPressed) isPressSpent = !hasShot;
    }
    // On a slow machine a press may end in the frame in which it began.
    if (!isHeld && input.WasPrimaryButtonReleased() && player.playerMode == PlayerHandler::PlayerMode::NORMAL) {
        // Reached only when neither mouse nor key holds the attack any more. The target is looked
        // up now, not taken from the press.
        player.ReleaseShotIfChargingTowardsPosition(PlaceOfHeldAttack(player));
    }
}

/// False when it has done something else.
bool MouseControls::Attack(PlayerHandler& player, bool isPressed) const {
    if (!aimsAtNearest) return player.OnTouchOrClickAtLocation(input.GetMouseWorldPosition(), isPressed);
    return player.AutoAimAction(true, isPressed);
}

Vector2 MouseControls::PlaceOfHeldAttack(PlayerHandler& player) const {
    if (!aimsAtNearest) return input.GetMouseWorldPosition();
    const AutoAim aim(gameManager, player);
    const ClientPhysicsComponent* nearest = aim.Find().attacked;
    return nearest ? ToEngine(nearest->GetPosition()) : aim.PlaceAhead();
}

bool MouseControls::IsShootingAgain(const PlayerHandler& player) const {
    // Both must hold: the time since the last attack here, and the player's own nextAttackTime.
    return primaryButtonHeldTime >= gameManager.sharedGameManager->gameData->basicAttackCooldown &&
           player.scene.time.now > player.nextAttackTime;
}

void MouseControls::AutoAimIfMouseClicked(PlayerHandler& player) {
    // The press is asked for as well, since one that ends within its frame is no longer held. Here
    // the mouse also aims at the nearest target.
    const bool isAttacking = input.IsPrimaryButtonDown(false) || input.WasPrimaryButtonPressed();
    if (isAttacking && !isPressSpent) player.AutoAimAction(true);
}

}  // namespace zandrel
