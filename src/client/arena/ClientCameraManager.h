#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Camera;

/// The camera that shows the arena, and whom it follows.
class ClientCameraManager final : public ClientManager {
public:
    explicit ClientCameraManager(GameManager& hub);

    /// Each frame, after everybody has moved.
    void UpdateCameraIfNecessary();
    void ResetOffsets();
    /// A punch that fades out.
    void Shake(float strength, float seconds);
    void StopShaking();

    Camera* mainCamera = nullptr;
};

}  // namespace zandrel
