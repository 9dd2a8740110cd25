#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/arena/TerrainSkin.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Vector3.h"

namespace zandrel {

class Camera;

/// The camera that shows the arena. It glides after whoever is watched, and looks ahead to where the mouse points.
class ClientCameraManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::CAMERA;

    ClientCameraManager();

    /// Each frame, after everybody has moved.
    void UpdateCameraIfNecessary();
    void ResetOffsets();
    /// Jerks the picture about, less and less. A running shake ends.
    void Shake(float strength, float seconds) { Shake({.strength = strength, .seconds = seconds}); }
    struct Shaking {
        float strength = 0;
        float seconds = 0;
        int vibrato = 100;
        float randomness = 80;  // degrees
        bool fadesOut = true;
        float delay = 0;
    };
    void Shake(const Shaking& shaking);
    void StopShaking();
    /// Who strikes or shoots is thrown back a little; a blow less than a shot.
    void KickbackCamera(Vector2 direction, bool isMelee);
    struct Kickback {
        float strength = 0.03F;
        float seconds = 0.02F;
        int vibrato = 0;
    };
    Kickback kickback;
    /// What lies around the arena looks like its ground.
    void SetBackgroundColorToMatchTerrainSkin(TerrainSkin skin);

    Camera* mainCamera = nullptr;

    void OnFrame() override { UpdateCameraIfNecessary(); }

private:
    Vector2 LookAhead();
    Vector2 LookAtLesson(Vector2 player);
    float HeightBelowLesson() const;

    Tween shakeTween;
    Vector2 shakeOffset;
    Vector2 kickbackOffset;
    Vector2 mouseOffset;  // a share of the screen
    Vector2 lessonOffset;
};

}  // namespace zandrel
