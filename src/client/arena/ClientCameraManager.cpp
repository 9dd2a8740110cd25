/*
 * Steers the camera over the arena. Each frame it takes the watched player's place, adds a lead
 * towards the mouse and a shift for the running lesson, and glides part of the way there. Shake
 * and kickback come from tweens whose callbacks only store an offset, which the frame update adds
 * on top, outside the glide. Without anybody to watch, the camera stays where it is.
 */
#include "client/arena/ClientCameraManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/tutorial/TutorialMarks.h"
#include "client/tutorial/TutorialUI.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

namespace zandrel {

ClientCameraManager::ClientCameraManager() : mainCamera(&object.Add<Camera>()) {
    mainCamera->SeeAllBut({"Map", "Start"});
    SetBackgroundColorToMatchTerrainSkin(TerrainSkin::DEFAULT);
}

void ClientCameraManager::UpdateCameraIfNecessary() {
    constexpr float SHARE_PER_SECOND = 20;
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched || (!IsMatch(gameManager.gameState) && gameManager.gameState != GameState::DEATH)) return;
    const Vector2 place = watched->object.transform.Position().Flat();
    if (ClientNetworkPositionHandler::IsOffscreen(place)) return;

    const Vector2 target = place + LookAhead() + LookAtLesson(place);
    const Vector2 before = transform.Position().Flat();
    // At 60 frames a second this is a third of the way each frame. From 0.05 seconds a frame
    // upwards it is the whole way, and the clamp keeps the camera from shooting past.
    const float share = std::clamp(scene.time.delta * SHARE_PER_SECOND, 0.0F, 1.0F);
    transform.SetPosition(before + (target - before) * share + shakeOffset + kickbackOffset);
}

Vector2 ClientCameraManager::LookAhead() {
    constexpr float DEAD_ZONE = 0.05F;
    constexpr float KEPT_EACH_FRAME = 0.8F;
    constexpr float CELLS = 1.5F;
    const Vector2 mouse = scene.input.MousePosition();
    // A mouse that has never been moved lies in the corner.
    const bool leads = !gameManager.inputManager->PlaysByTouch() && !(mouse == Vector2{});
    const Vector2 fromMiddle = leads ? mainCamera->ScreenToViewport(mouse) - Vector2{0.5F, 0.5F} : Vector2{};
    if (fromMiddle.Length() <= DEAD_ZONE) {
        // Fades instead of snapping back: 0.4 becomes 0.32, then 0.256. Touch players and an
        // unmoved mouse end here too.
        mouseOffset *= KEPT_EACH_FRAME;
    } else {
        mouseOffset = fromMiddle - Vector2{DEAD_ZONE, DEAD_ZONE};
    }
    return mouseOffset * CELLS;
}

/// From the middle of the view up to what is said, in cells.
float ClientCameraManager::HeightBelowLesson() const {
    const Rectangle card = gameManager.tutorialManager->tutorialUI->CoveredArea();
    // Without a card the whole upper half is free.
    if (card.Empty()) return mainCamera->halfHeight;
    return mainCamera->ScreenToWorld(card.Min()).y - mainCamera->WorldArea().Centre().y;
}

/// What a lesson speaks of stands below the words and between the thumbs, and so does whoever learns.
Vector2 ClientCameraManager::LookAtLesson(Vector2 player) {
    constexpr Vector2 MIDDLE_BETWEEN_THUMBS{-0.7F, -0.5F};  // from that of the screen, in cells
    constexpr Vector2 FARTHEST{3, 1.2F};
    constexpr float BESIDE_THUMB = 5.2F;  // from the edge of the screen, in cells
    constexpr float UP_TO_ARROW = 2.4F;   // from whoever stands below it
    constexpr float ABOVE_EDGE = 0.75F;   // the player's feet, however far below the spot
    constexpr float SHARE_PER_SECOND = 3;
    const std::optional<Vector2> spot = gameManager.tutorialManager->Marks().Spot();
    Vector2 wish;
    if (spot && gameManager.inputManager->PlaysByTouch()) {
        const Vector2 halfWay = (*spot - player) * 0.5F;
        // A view 20 cells wide would allow 4.8, cut to 3; one 12 wide leaves 0.8, and one 10 wide
        // nothing.
        const float farthest = std::clamp(mainCamera->WorldArea().width / 2 - BESIDE_THUMB, 0.0F, FARTHEST.x);
        wish = Vector2{std::clamp(halfWay.x, -farthest, farthest), std::clamp(halfWay.y, -FARTHEST.y, FARTHEST.y)} -
               MIDDLE_BETWEEN_THUMBS;
        // How far the view must rise for the arrow to clear the words. With the spot 2 above the
        // player and 1.5 between middle and card: 2 + 2.4 - 1.5 = 2.9.
        const float belowWords = spot->y + UP_TO_ARROW - player.y - HeightBelowLesson();
        // std::clamp needs a lower bound no greater than the upper one. wish.y is at most 1.2 +
        // 0.5 = 1.7 here, so the half height has to be 2.45 or more.
        if (gameManager.tutorialManager->Marks().HasArrow())
            wish.y = std::clamp(belowWords, wish.y, mainCamera->halfHeight - ABOVE_EDGE);
    }
    // Slower than the camera itself, about a twentieth each frame at 60 a second. Without a spot
    // the wish is zero and the view drifts back.
    lessonOffset += (wish - lessonOffset) * std::min(scene.time.delta * SHARE_PER_SECOND, 1.0F);
    return lessonOffset;
}

void ClientCameraManager::ResetOffsets() {
    shakeOffset = kickbackOffset = lessonOffset = {};
}

void ClientCameraManager::KickbackCamera(Vector2 direction, bool isMelee) {
    // A blow has half the strength and half the time: 0.015 for 0.01 seconds with the default
    // values.
    const float part = isMelee ? 0.5F : 1;
    kickbackOffset = {};
    Punch(object, direction * (-kickback.strength * part), kickback.seconds * part, kickback.vibrato, 0,
          [this](Vector3 offset) { kickbackOffset = offset.Flat(); });
}

void ClientCameraManager::Shake(const Shaking& shaking) {
    // Two shakes would both write shakeOffset, so the old one goes first.
    shakeTween.Kill();
    shakeTween =
        zandrel::Shake(object, {shaking.strength, shaking.strength}, shaking.seconds, shaking.vibrato,
                       shaking.randomness, shaking.fadesOut, [this](Vector3 offset) { shakeOffset = offset.Flat(); });
    shakeTween.SetDelay(shaking.delay);
}

void ClientCameraManager::StopShaking() {
    shakeTween.Complete();
    // After Complete, so that no last offset from the tween remains.
    shakeOffset = {};
}

void ClientCameraManager::SetBackgroundColorToMatchTerrainSkin(TerrainSkin skin) {
    switch (skin) {
        case TerrainSkin::LAVA:
            mainCamera->background = Color::Hex(0x444874);
            break;
        case TerrainSkin::SNOW:
            mainCamera->background = Color::Hex(0xC0CFE5);
            break;
        case TerrainSkin::DESERT:
            mainCamera->background = Color::Hex(0xD5AB79);
            break;
        case TerrainSkin::DEFAULT:
        case TerrainSkin::WAITING_AREA:
            mainCamera->background = Color::Hex(0x3F7B45);
            break;
    }
}

}  // namespace zandrel
