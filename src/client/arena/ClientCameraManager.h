#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/arena/TerrainSkin.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Vector3.h"

namespace zandrel {

class Camera;

/// The camera that shows the arena, and whom it follows.
class ClientCameraManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::CAMERA;

    ClientCameraManager();

    /// Each frame, after everybody has moved.
    void UpdateCameraIfNecessary();
    void ResetOffsets();
    /// Jerks the picture about, less and less. A running shake ends.
    void Shake(float strength, float seconds);
    void StopShaking();
    /// What lies around the arena looks like its ground.
    void SetBackgroundColorToMatchTerrainSkin(TerrainSkin skin);

    Camera* mainCamera = nullptr;

    void OnFrame() override { UpdateCameraIfNecessary(); }

private:
    Tween shakeTween;
    Vector2 shakeOffset;
};

}  // namespace zandrel
