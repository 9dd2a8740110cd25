#include "client/objects/ClientNetworkPositionHandler.h"

#include <limits>

#include "client/objects/ClientObjectNetworkHandler.h"

namespace zandrel {

void ClientNetworkPositionHandler::OnCreated() {}
void ClientNetworkPositionHandler::OnFrame() {}
void ClientNetworkPositionHandler::OnDestroyed() {}

void ClientNetworkPositionHandler::ConsumeObjectStateUpdate(const ObjectState& /*state*/, float /*serverTime*/,
                                                            std::uint32_t /*lastProcessedCommandIndex*/,
                                                            float /*playerXVelocity*/, float /*playerYVelocity*/) {}
bool ClientNetworkPositionHandler::IncrementOutOfViewCount() {
    return ++outOfViewCount >= MAX_OUT_OF_VIEW_COUNT;
}
void ClientNetworkPositionHandler::SetOutOfView() {}
void ClientNetworkPositionHandler::MoveOffScreenAnDisableGraphics() {}
void ClientNetworkPositionHandler::SetShimmyEffect(float /*seconds*/, Vector3 /*direction*/) {}
void ClientNetworkPositionHandler::SetServerIsControllingPosition(bool /*control*/) {}
void ClientNetworkPositionHandler::RestartClientSidePrediction(float /*smoothPredictionTime*/) {}
void ClientNetworkPositionHandler::ResetStateForContinuedPlay() {}

bool ClientNetworkPositionHandler::IsOffscreen(Vector2 position) {
    return position.x == OFF_SCREEN_POSITION.x && position.y == OFF_SCREEN_POSITION.y;
}
Vector2 ClientNetworkPositionHandler::GetLastObjectStatePosition() const {
    constexpr float NOWHERE = std::numeric_limits<float>::max();
    return timeStampedUpdates.empty() ? Vector2{NOWHERE, NOWHERE}
                                      : Vector2{timeStampedUpdates.back().objectState.xPosition,
                                                timeStampedUpdates.back().objectState.yPosition};
}
int ClientNetworkPositionHandler::GetServerID() const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->serverObjectID : 0;
}
ObjectType ClientNetworkPositionHandler::GetObjectType() const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->objectType : ObjectType::UNINITIALIZED;
}

}  // namespace zandrel
