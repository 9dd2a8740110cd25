#include "client/controls/TactraManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/Touch.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Interface.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Whoever lets go of an ability sooner has tapped it.
constexpr double LONGEST_TAP_ON_ABILITY = 0.5;

}  // namespace

bool TactraManager::IsPlaying() const {
    const UIState shown = gameManager.uiManager->uiState;
    return IsMatch(gameManager.gameState) && gameManager.localPlayer && gameManager.cameraManager->mainCamera &&
           (shown == UIState::PLAYING || shown == UIState::WAITING_AREA);
}

void TactraManager::Update() {
    const Input& input = gameManager.scene.input;
    if (IsPlaying()) {
        for (const Touch& touch : input.Touches()) {
            if (touch.phase == TouchPhase::BEGAN && touch.finger != Touch::MOUSE) Begin(touch);
        }
    } else {
        aimStick.reset();
    }
    FollowMoveStick(moveStick ? input.FindTouch(moveStick->finger) : nullptr);
    FollowAimStick(aimStick ? input.FindTouch(aimStick->finger) : nullptr);
}

void TactraManager::Begin(const Touch& touch) {
    if (gameManager.scene.System<Interface>().IsOver(touch.finger)) return;
    const bool aims = touch.start.x >= gameManager.scene.screen.Size().x / 2;
    std::optional<Stick>& stick = aims ? aimStick : moveStick;
    if (stick) return;
    AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    AbilityButtonNEW* button = aims ? abilities.GetAbilityButtonAtPoint(touch.start) : nullptr;
    // A lesson may show the dash before the stick beside which it lies.
    if (aims && !button && !gameManager.tutorialManager->IsShown(TutorialUIVisibility::RightStick)) return;
    stick = Stick{touch.finger, touch.start, touch.position};
    if (button) abilities.OnAbilityButtonDown(*button);
}

Vector2 TactraManager::WorldWay(const Stick& stick) const {
    const Camera& camera = *gameManager.cameraManager->mainCamera;
    return camera.ScreenToWorld(stick.position) - camera.ScreenToWorld(stick.start);
}

void TactraManager::FollowMoveStick(const Touch* touch) {
    if (!touch || touch->HasEnded()) {
        moveStick.reset();
        joystickDirection = {};
        return;
    }
    moveStick->position = touch->position;
    // Who keeps the finger there while they are out walks on as soon as they are back.
    const bool canWalk = IsPlaying() && gameManager.tutorialManager->IsShown(TutorialUIVisibility::LeftStick);
    joystickDirection = canWalk ? WorldWay(*moveStick) : Vector2{};
}

void TactraManager::FollowAimStick(const Touch* touch) {
    if (!touch || touch->phase == TouchPhase::CANCELLED) {
        aimStick.reset();
        // The screen belongs to another program now: what was aimed would wait for the next touch.
        if (touch && gameManager.localPlayer) gameManager.localPlayer->CancelShotAndBuild();
        return CancelAim();
    }
    const bool wasForced = !isRightDPadDown && touch->phase != TouchPhase::BEGAN;
    if (wasForced && touch->HasEnded()) aimStick.reset();
    if (wasForced) return;

    isRightDPadDown = true;
    aimStick->position = touch->position;
    const bool onlyTaps = gameManager.sharedGameManager->AutoAimShotsOnly() ||
                          gameManager.tutorialManager->AimStickMode() == TutorialAimStickMode::TapOnly;
    const Vector2 way = onlyTaps ? Vector2{} : WorldWay(*aimStick);
    aimstickDirection = way.Normalized() * std::min(way.Length(), maxJoystickMagnitudeWorld);

    AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    const bool usesAbility = abilities.currentAbilityButton != nullptr;
    if (usesAbility) {
        abilities.UpdateAbilityButtonAsAimstick(aimstickDirection.Length());
    } else if (!touch->HasEnded()) {
        gameManager.localPlayer->OnAimStickUpdate(aimstickDirection);
    }
    if (!touch->HasEnded()) return;
    aimStick.reset();
    const double held = gameManager.scene.time.realNow - touch->startTime;
    ReleaseAimStick(usesAbility ? held < LONGEST_TAP_ON_ABILITY : onlyTaps || IsTap(*touch));
}

// Short, and in one place.
bool TactraManager::IsTap(const Touch& touch) const {
    constexpr double LONGEST = 0.25;
    constexpr float FARTHEST = 0.2F;  // inches
    const Vector2 way = touch.position - touch.start;
    const float farthest = FARTHEST * gameManager.scene.screen.pixelsPerInch;
    return gameManager.scene.time.realNow - touch.startTime <= LONGEST && std::abs(way.x) <= farthest &&
           std::abs(way.y) <= farthest;
}

void TactraManager::ReleaseAimStick(bool isTap) {
    // The player asks whether the attack is still held.
    isRightDPadDown = false;
    if (isTap) TapRecognizedEvent.Raise(true);
    AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    if (abilities.currentAbilityButton) {
        abilities.OnAbilityButtonUp(isTap);
    } else if (gameManager.localPlayer) {
        gameManager.localPlayer->OnAimStickComplete(aimstickDirection, isTap);
    }
    aimstickDirection = {};
}

void TactraManager::ForceRightDPadComplete() {
    if (isRightDPadDown) ReleaseAimStick(false);
}

void TactraManager::CancelAim() {
    isRightDPadDown = false;
    aimstickDirection = {};
    gameManager.abilityButtonUIManager->ResetCurrentAbilityButton();
}

}  // namespace zandrel
