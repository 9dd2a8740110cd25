/*
 * Moves one object in each frame of a match, by either of two ways. States from the server go into
 * the playback buffer; other objects are played back from it at the smoothed server time, while
 * the local player follows the prediction, which the same states correct. Two flags step in
 * between: one asks for a jump to the newest state, the other for a glide to it before prediction
 * takes over again. outOfViewCount tells whether the object is parked off screen, and
 * shownPosition is the unshaken place from which the next motion is measured.
 */
#include "client/objects/ClientNetworkPositionHandler.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "client/app/GameManager.h"
#include "client/effects/PolishManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/MovementPrediction.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/Scene.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

// Defined here and not in the header, because the unique_ptr can destroy a MovementPrediction only
// where that type is complete.
ClientNetworkPositionHandler::ClientNetworkPositionHandler() = default;
ClientNetworkPositionHandler::~ClientNetworkPositionHandler() = default;

// --- Life -----------------------------------------------------------------------------------------------------------

void ClientNetworkPositionHandler::OnCreated() {
    ObjectPart::OnCreated();
    // Objects without a player handler have no prediction, hence the null checks in the methods
    // that both kinds share.
    if (playerHandler) prediction = std::make_unique<MovementPrediction>(gameManager, *playerHandler);
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::POSITION, &ClientNetworkPositionHandler::OnSpawned,
                   &ClientNetworkPositionHandler::OnAddedToScene, &ClientNetworkPositionHandler::OnDespawned);
    }
}

void ClientNetworkPositionHandler::OnDestroyed() {
    OnDespawned();
}

void ClientNetworkPositionHandler::OnSpawned() {
    teleportedByServerUpdate = stillMovingTowardsLastServerControlledPosition = false;
    shimmyTimeLeft = 0;
    // The spawn has already placed the transform; motion is measured from there and not from where
    // the last life ended.
    shownPosition = transform.Position().Flat();
    ResetInterpolationData();
    if (prediction) prediction->Begin();
}

// Nobody is seen before the server has told where it is.
void ClientNetworkPositionHandler::ResetInterpolationData() {
    playback.Clear();
    // The local player is shown at once. Others are parked off screen, unless they have no server
    // ID yet.
    if (IsLocalPlayer()) {
        outOfViewCount = 0;
    } else if (GetServerID() != 0) {
        SetOutOfView();
    }
}

void ClientNetworkPositionHandler::OnAddedToScene() {
    if (!identity || !identity->creationEvent) return;
    const CreateObjectEvent& creation = *identity->creationEvent;
    const float now = gameManager.lastReceivedServerTime;
    const ObjectState start{creation.xStartPosition, creation.yStartPosition, identity->serverObjectID, now};
    // The place of creation counts as the first state. It also ends the hiding that OnSpawned
    // began, so ClientObjectManager hides others again after the spawn if they shall wait for real
    // news.
    ConsumeObjectStateUpdate(start, 0, 0, 0);
    Show({start.xPosition, start.yPosition});
    // Needs a newest state in the buffer, so it has to follow the update above; otherwise it would
    // do nothing.
    RestartClientSidePrediction(gameManager.smoothPredictionTime);
    gameManager.clientNetworkPositionHandlers.Set(identity->serverObjectID, this);
}

void ClientNetworkPositionHandler::OnDespawned() {
    playback.Clear();
    auto& registered = gameManager.clientNetworkPositionHandlers;
    const int serverID = identity ? identity->serverObjectID : 0;
    // Another object may have been registered under this ID in the meantime. Erasing without the
    // comparison would cut that one off.
    if (auto* const* own = registered.Find(serverID); own && *own == this) registered.Erase(serverID);
}

void ClientNetworkPositionHandler::ResetStateForContinuedPlay() {
    SetServerIsControllingPosition(false);
    stillMovingTowardsLastServerControlledPosition = false;
    if (prediction) prediction->Idle();  // what is on its way belongs to the life before
    ResetInterpolationData();
}

// --- Answers --------------------------------------------------------------------------------------------------------

bool ClientNetworkPositionHandler::IsOffscreen(Vector2 position) {
    constexpr float TOLERANCE = 1e-5F;
    // Both sides are squared, which spares the root.
    return (position - OFF_SCREEN_POSITION.Flat()).SquaredLength() < TOLERANCE * TOLERANCE;
}

Vector2 ClientNetworkPositionHandler::GetLastObjectStatePosition() const {
    constexpr float NOWHERE = std::numeric_limits<float>::max();
    const ObjectState* newest = playback.Newest();
    return newest ? Vector2{newest->xPosition, newest->yPosition} : Vector2{NOWHERE, NOWHERE};
}

Vector2 ClientNetworkPositionHandler::LastServerPosition() const {
    return playback.Newest() ? GetLastObjectStatePosition() : shownPosition;
}

int ClientNetworkPositionHandler::GetServerID() const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->serverObjectID : 0;
}

ObjectType ClientNetworkPositionHandler::GetObjectType() const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->objectType : ObjectType::UNINITIALIZED;
}

bool ClientNetworkPositionHandler::IsLocalPlayer() const {
    return identity && identity->IsLocalPlayer();
}

// --- What the server tells ------------------------------------------------------------------------------------------

void ClientNetworkPositionHandler::ConsumeObjectStateUpdate(const ObjectState& state,
                                                            std::uint32_t lastProcessedCommandIndex,
                                                            float playerXVelocity, float playerYVelocity) {
    playback.Add(state);
    // The count goes back to 0 with each state, so single missed updates do not add up. The state
    // has to be in the buffer before this, since ReturnIntoView places the object at the newest
    // one.
    if (std::exchange(outOfViewCount, 0) >= MAX_OUT_OF_VIEW_COUNT) ReturnIntoView();
    if (!prediction || !IsLocalPlayer()) return;
    if (stillMovingTowardsLastServerControlledPosition) {
        // During the glide the server's place is what is shown, so commands it has dealt with are
        // just dropped and the prediction is not worked out anew from them.
        prediction->RemovePlayerCommandsUpToIndex(lastProcessedCommandIndex);
    } else {
        prediction->RecalculateClientSidePredictionPositions(lastProcessedCommandIndex, ToKess(LastServerPosition()),
                                                             {playerXVelocity, playerYVelocity});
    }
}

// It must not glide there from where it was last seen.
void ClientNetworkPositionHandler::ReturnIntoView() {
    playback.MoveAllToNewest();
    if (graphicsHandler) graphicsHandler->EnableGraphics();
    // Only an object parked off screen has to be put back; one still standing in the world keeps
    // its place and moves on from there.
    if (!IsOffscreen(shownPosition)) return;
    Show(LastServerPosition());
    MoveBody(LastServerPosition());
}

bool ClientNetworkPositionHandler::IncrementOutOfViewCount() {
    if (outOfViewCount >= MAX_OUT_OF_VIEW_COUNT) return true;
    // The first miss gives 1 and false, the second gives 2, hides the object and gives true. Later
    // misses leave through the line above, so hiding is not repeated.
    if (++outOfViewCount < MAX_OUT_OF_VIEW_COUNT) return false;
    MoveOffScreenAnDisableGraphics();
    return true;
}

void ClientNetworkPositionHandler::SetOutOfView() {
    // One above the limit, so the next miss finds it out of view already and has nothing to do.
    outOfViewCount = MAX_OUT_OF_VIEW_COUNT + 1;
    MoveOffScreenAnDisableGraphics();
}

void ClientNetworkPositionHandler::MoveOffScreenAnDisableGraphics() {
    if (!graphicsHandler) return;
    graphicsHandler->DisableGraphics();
    Show(OFF_SCREEN_POSITION.Flat());
    // The body goes along, or an unseen object would still stand in the way at its last place.
    MoveBody(OFF_SCREEN_POSITION.Flat());
}

void ClientNetworkPositionHandler::SetShimmyEffect(float seconds, Vector3 direction) {
    // A shorter shake does not cut a longer one: with 0.3 seconds left, a new one of 0.1 keeps the
    // 0.3 but takes the new direction.
    shimmyTimeLeft = std::max(shimmyTimeLeft, seconds);
    shimmyDirection = direction;
}

void ClientNetworkPositionHandler::SetServerIsControllingPosition(bool control) {
    if (prediction) prediction->isServerInControl = control;
    // Giving control back does not clear this flag. The glide goes on until the figure is close to
    // the server's place and then hands over to the prediction.
    if (control) stillMovingTowardsLastServerControlledPosition = true;
}

void ClientNetworkPositionHandler::RestartClientSidePrediction(float smoothPredictionTime) {
    if (prediction && playback.Newest()) prediction->Restart(ToKess(LastServerPosition()), smoothPredictionTime);
}

// --- Each frame -----------------------------------------------------------------------------------------------------

void ClientNetworkPositionHandler::OnFrame() {
    // ClientObjectManager switches updates off for what is dying, which holds it in place during
    // its death animation.
    if (!clientObjectNetworkHandler || !clientObjectNetworkHandler->updatesEnabled) return;
    if (!IsMatch(gameManager.gameState)) return;
    shimmyTimeLeft = std::max(0.F, shimmyTimeLeft - scene.time.delta);
    if (playerHandler && playerHandler->isLocalPlayer) {
        MoveLocalPlayer();
        return;
    }
    // The dummy sends commands like a player but is shown by the server's states like anybody
    // else.
    if (playerHandler && playerHandler->isOfflineDummyPlayer) SendCommands();
    if (teleportedByServerUpdate) {
        TeleportToLastReceivedServerPosition();
    } else {
        UpdatePositionBasedOnObjectStates();
    }
}

void ClientNetworkPositionHandler::MoveLocalPlayer() {
    if (!playerHandler->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) {
        // Without a life no commands are built, and nothing is shown anew.
        prediction->Idle();
        return;
    }
    // Before the commands, so that the next steps are predicted from the new place and not from
    // the old one.
    if (teleportedByServerUpdate) TeleportToLastReceivedServerPosition();
    SendCommands();
    if (stillMovingTowardsLastServerControlledPosition) {
        MoveSmoothlyTowardsLastServerControlledPosition();
    } else {
        Show(prediction->InterpolateBetweenClientSidePredictions(scene.time.delta));
    }
}

// What grows back by itself does so by the player's steps, on both sides.
void ClientNetworkPositionHandler::SendCommands() {
    const int numSteps = prediction->BuildPlayerCommandsAndPredictPositionIfNecessary();
    // Time is counted in steps and not in frames: three steps add three times FIXED_STEP, however
    // long the frame was.
    if (numSteps > 0) clientObjectNetworkHandler->UpdateStatistics(static_cast<float>(numSteps) * Scene::FIXED_STEP);
}

void ClientNetworkPositionHandler::MoveSmoothlyTowardsLastServerControlledPosition() {
    constexpr float LONGEST_WAY = 3;
    constexpr float CLOSE_ENOUGH = 0.05F;
    const Vector2 target = LastServerPosition();
    // Farther than this a glide would look like flying, so it jumps, which also ends the server's
    // control.
    if (Distance(shownPosition, target) > LONGEST_WAY) {
        TeleportToLastReceivedServerPosition();
        return;
    }
    // Half of what is left in each frame: from 2 units away it goes to 1, 0.5, 0.25, 0.125, 0.0625
    // and 0.03125, so the sixth frame comes below CLOSE_ENOUGH if the target stands still.
    MoveAndAnimate(shownPosition + (target - shownPosition) * 0.5F);
    // As long as the server is in control the glide does not end, even at the target, since the
    // target may move on.
    if (prediction->isServerInControl || Distance(shownPosition, target) >= CLOSE_ENOUGH) return;
    stillMovingTowardsLastServerControlledPosition = false;
    Show(target);
    // The prediction starts from the same place that is now shown, so the change from one to the
    // other makes no jump.
    RestartClientSidePrediction(gameManager.smoothPredictionTime);
}

void ClientNetworkPositionHandler::TeleportToLastReceivedServerPosition() {
    teleportedByServerUpdate = stillMovingTowardsLastServerControlledPosition = false;
    if (prediction) prediction->isServerInControl = false;
    // Older states would otherwise pull the object back and let it glide the way it was meant to
    // jump.
    playback.MoveAllToNewest();
    MoveAndAnimate(LastServerPosition());
    RestartClientSidePrediction(gameManager.smoothPredictionTime);
}

void ClientNetworkPositionHandler::UpdatePositionBasedOnObjectStates() {
    // Playing old states would bring a parked object back from off screen;
    // ConsumeObjectStateUpdate has to do that.
    if (outOfViewCount >= MAX_OUT_OF_VIEW_COUNT) return;
    const auto position = playback.Play(gameManager.smoothLocalServerTime, scene.time.delta);
    if (position) MoveAndAnimate(*position);
}

// --- Placing --------------------------------------------------------------------------------------------------------

void ClientNetworkPositionHandler::Show(Vector2 position) {
    shownPosition = position;
    // Jumps between its place and beside it as the time runs down: a product of 5.5 leaves 1.5 and
    // stands aside, 4.5 leaves 0.5 and does not. With no time left it is 0, so it ends in its
    // place.
    const bool isAside = std::fmod(shimmyTimeLeft * PolishManager::SHIMMY_TIME_FACTOR, 2.F) > 1;
    const Vector3 aside = isAside ? shimmyDirection * PolishManager::SHIMMY_DISTANCE : Vector3{};
    transform.SetPosition(Vector3{position} + aside);
}

void ClientNetworkPositionHandler::MoveBody(Vector2 position) {
    if (clientPhysicsComponent && clientPhysicsComponent->body) clientPhysicsComponent->body->Set(ToKess(position), 0);
}

void ClientNetworkPositionHandler::MoveAndAnimate(Vector2 position) {
    // Taken before Show, which overwrites shownPosition.
    const Vector2 way = position - shownPosition;
    Show(position);
    MoveBody(position);
    if (!clientMovingObjectHandler) return;
    // Keeps the speed below from a division by zero in a frame without length.
    const float seconds = std::max(scene.time.delta, 0.001F);
    const bool isDashing =
        playerHandler && !playerHandler->isLocalPlayer && playerHandler->IsFasterThanWalking(way.Length() / seconds);
    clientMovingObjectHandler->SetAnimationForPlayer(way, way, isDashing);
}

}  // namespace zandrel
