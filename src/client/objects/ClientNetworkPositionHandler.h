#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/scene/Vector3.h"
#include "protocol/ObjectState.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class ClientMovingObjectHandler;
class ClientObjectNetworkHandler;
class ClientPhysicsComponent;
class GraphicsHandler;
class KessBody;
class PlayerHandler;
class ZandrelObjectComponent;
namespace client {
class ServerNetworkHandler;
}

struct TimeStampedObjectUpdate {
    ObjectState objectState;
    float serverTime = 0;
};

/// Places a moving object. What others do is shown a little late, gliding from one state that the server told to the
/// next; the player's own figure answers at once and is corrected by what the server says later.
class ClientNetworkPositionHandler final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::POSITIONS;
    static constexpr int MAX_OUT_OF_VIEW_COUNT = 2;
    static constexpr Vector3 OFF_SCREEN_POSITION{10000, 10000, 0};

    // --- What the server tells --------------------------------------------------------------------------------------

    /// The command and the velocity count for the local player only.
    void ConsumeObjectStateUpdate(const ObjectState& state, float serverTime, std::uint32_t lastProcessedCommandIndex,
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
    void OnDeath() {}

    // ----------------------------------------------------------------------------------------------------------------

    static bool IsOffscreen(Vector2 position);
    /// The largest float in both coordinates while there is no state.
    Vector2 GetLastObjectStatePosition() const;
    int GetServerID() const;
    ObjectType GetObjectType() const;

    int outOfViewCount = 0;

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static constexpr std::size_t BUFFER_TIME_WINDOW_SIZE = 30;
    static constexpr std::size_t UPDATES_TO_KEEP = 10;
    static constexpr std::size_t MAX_UNACKED_PLAYER_COMMANDS = 80;

    void OnSpawned();
    void OnAddedToScene();
    void OnDespawned();

    TimeStampedObjectUpdate lastObjectState;
    std::vector<TimeStampedObjectUpdate> timeStampedUpdates;  // oldest first
    std::array<float, BUFFER_TIME_WINDOW_SIZE> requiredBufferTimes{};
    std::size_t bufferTimeIndex = 0;
    float playbackBufferTime = 0;
    bool teleportedByServerUpdate = false;
    float shimmyTimeLeft = 0;
    Vector3 shimmyDirection{-1, 0, 0};

    std::vector<PlayerCommandEvent> playerCommands;  // not acknowledged yet, oldest first
    std::uint32_t nextPlayerCommandIndex = 1;
    std::uint32_t lastAcknowledgedPlayerCommandIndex = 0;
    float lastPredictedTime = 0;
    bool serverIsControllingPositionAsOfLastUpdate = false;
    bool stillMovingTowardsLastServerControlledPosition = false;

    ClientMovingObjectHandler* clientMovingObjectHandler = nullptr;
    ClientObjectNetworkHandler* clientObjectNetworkHandler = nullptr;
    ClientPhysicsComponent* clientPhysicsComponent = nullptr;
    GraphicsHandler* graphicsHandler = nullptr;
    PlayerHandler* playerHandler = nullptr;
    client::ServerNetworkHandler* serverNetworkHandler = nullptr;
    ZandrelObjectComponent* identity = nullptr;
};

}  // namespace zandrel
