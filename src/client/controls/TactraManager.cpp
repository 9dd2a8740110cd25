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

/// Of a stick's length: a thumb trembles by 8 points of a phone.
constexpr float RESTS_WITHIN = 0.13F;

}  // namespace

bool TactraManager::IsPlaying() const {
    const UIState shown = gameManager.uiManager->uiState;
    return IsMatch(gameManager.gameState) && gameManager.localPlayer && gameManager.cameraManager->mainCamera &&
           (shown == UIState::PLAYING || shown == UIState::WAITING_AREA);
}

void TactraManager::Update() {
    const Input& input = gameManager.scene.input;
    if (IsPlaying()) {
        if (!playingSince) playingSince = gameManager.scene.time.realNow;
        TakeFingers();
    } else {
        playingSince.reset();
        aimStick.reset();
    }
    FollowMoveStick(moveStick ? input.FindTouch(moveStick->finger) : nullptr);
    FollowAimStick(aimStick ? input.FindTouch(aimStick->finger) : nullptr);
}

// A thumb that waited for the match, or to be back in it, walks from the first moment.
void TactraManager::TakeFingers() {
    for (const Touch& touch : gameManager.scene.input.Touches()) {
        if (touch.finger == Touch::MOUSE || gameManager.scene.System<Interface>().IsOver(touch.finger)) continue;
        const bool begins = touch.phase == TouchPhase::BEGAN;
        const bool walks = touch.start.x < gameManager.scene.screen.Size().x / 2;
        if (walks && !moveStick && (begins || touch.startTime < *playingSince)) {
            moveStick = Stick{touch.finger, touch.start, touch.position};
        } else if (!walks && !aimStick && begins) {
            BeginToAim(touch);
        } else if (!walks && !aimStick && touch.phase == TouchPhase::ENDED && IsTap(touch)) {
            TapRecognizedEvent.Raise(true);  // a lesson without that stick hears of it, too
        }
    }
}

void TactraManager::BeginToAim(const Touch& touch) {
    AbilityButtonUIManager& abilities = *gameManager.abilityButtonUIManager;
    AbilityButtonNEW* button = abilities.GetAbilityButtonAtPoint(touch.start);
    // A lesson may show the dash before the stick beside which it lies.
    if (!button && !gameManager.tutorialManager->IsShown(TutorialUIVisibility::RightStick)) return;
    aimStick = Stick{touch.finger, touch.start, touch.position};
    if (button) abilities.OnAbilityButtonDown(*button);
}

Vector2 TactraManager::WorldWay(const Stick& stick) const {
    const Camera& camera = *gameManager.cameraManager->mainCamera;
    return camera.ScreenToWorld(stick.position) - camera.ScreenToWorld(stick.start);
}

void TactraManager::FollowMoveStick(const Touch* touch) {
    if (!touch || touch->HasEnded()) {
        if (touch && touch->phase == TouchPhase::ENDED && IsTap(*touch)) TapRecognizedEvent.Raise(false);
        moveStick.reset();
        joystickDirection = {};
        return;
    }
    moveStick->position = touch->position;
    // Who keeps the finger there while they are out walks on as soon as they are back.
    const bool canWalk = IsPlaying() && gameManager.tutorialManager->IsShown(TutorialUIVisibility::LeftStick);
    joystickDirection = canWalk ? DrawMoveStick() : Vector2{};
}

// Its base follows a thumb that went too far, which can so turn round at once.
Vector2 TactraManager::DrawMoveStick() {
    const Vector2 way = WorldWay(*moveStick);
    const float share = way.Length() / maxJoystickMagnitudeWorld;
    if (share < RESTS_WITHIN) return {};
    if (share <= 1) return way;
    moveStick->start = moveStick->position - (moveStick->position - moveStick->start) / share;
    return way / share;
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
