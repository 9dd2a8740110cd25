#include "client/controls/TactraManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/player/PlayerHandler.h"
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

// Parts of the screen, as if it were 800 wide and 600 high.
constexpr Vector2 DESIGN{800, 600};
constexpr Rectangle RIGHT_HALF{400, 0, 400, 600};
constexpr Rectangle BOTTOM_BUTTONS{525, 0, 275, 75};
constexpr Rectangle RIGHT_BUTTONS{730, 0, 70, 225};

}  // namespace

bool TactraManager::IsPlaying() const {
    const UIState shown = gameManager.uiManager->uiState;
    return IsMatch(gameManager.gameState) && gameManager.localPlayer && gameManager.cameraManager->mainCamera &&
           (shown == UIState::PLAYING || shown == UIState::WAITING_AREA);
}

Rectangle TactraManager::OnScreen(const Rectangle& design) const {
    const Vector2 scale = gameManager.scene.screen.Size() / DESIGN;
    return {design.x * scale.x, design.y * scale.y, design.width * scale.x, design.height * scale.y};
}

void TactraManager::Update() {
    const Input& input = gameManager.scene.input;
    if (IsPlaying()) {
        for (const Touch& touch : input.Touches()) {
            if (touch.phase == TouchPhase::BEGAN && touch.finger != Touch::MOUSE) Begin(touch);
        }
    } else {
        moveStick.reset();
        aimStick.reset();
    }
    FollowMoveStick(moveStick ? input.FindTouch(moveStick->finger) : nullptr);
    FollowAimStick(aimStick ? input.FindTouch(aimStick->finger) : nullptr);
}

void TactraManager::Begin(const Touch& touch) {
    if (gameManager.scene.System<Interface>().IsOver(touch.finger)) return;
    std::optional<Stick>& stick = OnScreen(RIGHT_HALF).Contains(touch.start) ? aimStick : moveStick;
    if (!stick) stick = Stick{touch.finger, touch.start, touch.position};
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
    joystickDirection = WorldWay(*moveStick);
}

void TactraManager::FollowAimStick(const Touch* touch) {
    if (!touch || touch->phase == TouchPhase::CANCELLED) {
        aimStick.reset();
        isRightDPadDown = false;
        aimstickDirection = {};
        return;
    }
    const bool wasForced = !isRightDPadDown && touch->phase != TouchPhase::BEGAN;
    if (wasForced && touch->HasEnded()) aimStick.reset();
    if (wasForced) return;

    isRightDPadDown = true;
    aimStick->position = touch->position;
    aimStickWorldEnd = gameManager.cameraManager->mainCamera->ScreenToWorld(touch->position);
    const Vector2 way = gameManager.sharedGameManager->AutoAimShotsOnly() ? Vector2{} : WorldWay(*aimStick);
    aimstickDirection = way.Normalized() * std::min(way.Length(), maxJoystickMagnitudeWorld);
    if (!touch->HasEnded()) return gameManager.localPlayer->OnAimStickUpdate(aimstickDirection);
    const bool isTap = IsTap(*touch);
    aimStick.reset();
    ReleaseAimStick(isTap);
}

// Short, and in one place.
bool TactraManager::IsTap(const Touch& touch) const {
    constexpr double LONGEST = 0.25;
    constexpr float FARTHEST = 0.2F;  // inches
    const Vector2 way = touch.position - touch.start;
    const float farthest = FARTHEST * gameManager.scene.screen.pixelsPerInch;
    return gameManager.scene.time.realNow - touch.startTime <= LONGEST && std::abs(way.x) <= farthest &&
           std::abs(way.y) <= farthest && !OnScreen(BOTTOM_BUTTONS).Contains(touch.position) &&
           !OnScreen(RIGHT_BUTTONS).Contains(touch.position);
}

void TactraManager::ReleaseAimStick(bool isTap) {
    // The player asks whether the attack is still held.
    isRightDPadDown = false;
    const Vector2 direction = std::exchange(aimstickDirection, {});
    if (isTap) TapRecognizedEvent.Raise(true);
    if (gameManager.localPlayer) gameManager.localPlayer->OnAimStickComplete(direction, isTap);
}

void TactraManager::ForceRightDPadComplete() {
    if (isRightDPadDown) ReleaseAimStick(false);
}

}  // namespace zandrel
