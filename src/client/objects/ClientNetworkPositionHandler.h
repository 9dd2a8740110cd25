#pragma once

#include <cstdint>
#include <memory>

#include "client/app/FrameOrder.h"
#include "client/objects/ObjectPart.h"
#include "client/objects/PlaybackBuffer.h"
#include "engine/scene/Vector3.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class MovementPrediction;

/// Places a moving object. What others do is shown a little late, gliding from one state that the server told to the
/// next; the player's own figure answers at once and is corrected by what the server says later.
class ClientNetworkPositionHandler final : public ObjectPart {
public:
    static constexpr int PRIORITY = frame_order::POSITIONS;
    static constexpr int MAX_OUT_OF_VIEW_COUNT = 2;
    static constexpr Vector3 OFF_SCREEN_POSITION{10000, 10000, 0};

    ClientNetworkPositionHandler();
    ~ClientNetworkPositionHandler() override;

    // --- What the server tells --------------------------------------------------------------------------------------

    /// The command and the velocity count for the local player only.
    void ConsumeObjectStateUpdate(const ObjectState& state, std::uint32_t lastProcessedCommandIndex,
                                  float playerXVelocity, float playerYVelocity);
    /// An update came without this object. True once it is out of view.
    bool IncrementOutOfViewCount();
    void SetOutOfView();
    void MoveOffScreenAnDisableGraphics();
    void SetTeleportedByServerUpdate() { teleportedByServerUpdate = true; }
    void SetShimmyEffect(float seconds, Vector3 direction);
    void SetServerIsControllingPosition(bool control);

    // --- The local player -------------------------------------------------------------------------------------------

    void RestartClientSidePrediction(float smoothPredictionTime);
    void ResetStateForContinuedPlay();

    // ----------------------------------------------------------------------------------------------------------------

    static bool IsOffscreen(Vector2 position);
    /// The largest float in both coordinates while there is no state.
    Vector2 GetLastObjectStatePosition() const;
    /// The same, or where it is shown before the server has told any.
    Vector2 LastServerPosition() const;
    int GetServerID() const;
    ObjectType GetObjectType() const;
    /// Where the object is seen, but for its shaking.
    Vector2 ShownPosition() const { return shownPosition; }
    /// Of players; none for others.
    const MovementPrediction* Prediction() const { return prediction.get(); }

    int outOfViewCount = 0;

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void OnSpawned();
    void OnAddedToScene();
    void OnDespawned();
    void ResetInterpolationData();
    bool IsLocalPlayer() const;

    void ReturnIntoView();
    void TeleportToLastReceivedServerPosition();
    void UpdatePositionBasedOnObjectStates();
    void MoveLocalPlayer();
    void MoveSmoothlyTowardsLastServerControlledPosition();
    void SendCommands();
    void Show(Vector2 position);
    void MoveBody(Vector2 position);
    void MoveAndAnimate(Vector2 position);

    PlaybackBuffer playback;
    std::unique_ptr<MovementPrediction> prediction;  // of players
    Vector2 shownPosition;                           // without the shaking
    bool teleportedByServerUpdate = false;
    bool stillMovingTowardsLastServerControlledPosition = false;
    float shimmyTimeLeft = 0;
    Vector3 shimmyDirection{-1, 0, 0};
};

}  // namespace zandrel
