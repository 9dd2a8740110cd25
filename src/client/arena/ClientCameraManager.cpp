#include "client/arena/ClientCameraManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Scene.h"

namespace zandrel {

ClientCameraManager::ClientCameraManager() : mainCamera(&object.Add<Camera>()) {
    mainCamera->SeeAllBut({"Map"});
    SetBackgroundColorToMatchTerrainSkin(TerrainSkin::DEFAULT);
}

void ClientCameraManager::UpdateCameraIfNecessary() {
    constexpr float SHARE_PER_SECOND = 10;
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched || (!IsMatch(gameManager.gameState) && gameManager.gameState != GameState::DEATH)) return;
    const Vector2 target = watched->object.transform.Position().Flat();
    if (ClientNetworkPositionHandler::IsOffscreen(target)) return;

    const Vector2 before = transform.Position().Flat();
    const float share = std::clamp(scene.time.delta * SHARE_PER_SECOND, 0.0F, 1.0F);
    transform.SetPosition(before + (target - before) * share + shakeOffset);
}

void ClientCameraManager::ResetOffsets() {
    shakeOffset = {};
}

void ClientCameraManager::Shake(float strength, float seconds) {
    constexpr int VIBRATO = 100;
    constexpr float RANDOMNESS = 80;
    shakeTween.Kill();
    shakeTween = zandrel::Shake(object, {strength, strength}, seconds, VIBRATO, RANDOMNESS, true,
                                [this](Vector3 offset) { shakeOffset = offset.Flat(); });
}

void ClientCameraManager::StopShaking() {
    shakeTween.Complete();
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
