/*
 * Holds one update of the server until the next frame and then applies it: events first, object
 * states after them, and last the moving objects and the player to follow. Numbered events are
 * applied once and in rising order, with the highest number kept both here and in the local
 * player's network handler. The time of the last update is shared with the game manager; it turns
 * away old updates and also shows, when it changes halfway, that the match has been left.
 */
#include "client/connection/ClientNetworkManager.h"

#include <exception>

#include "client/app/GameManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "protocol/Events.h"
#include "protocol/ServerUpdate.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// Nothing else counts without a number.
bool MayGetLost(UpdateEventType type) {
    switch (type) {
        case UpdateEventType::PlayerMatchResult:
        case UpdateEventType::StatisticsEvent:
        case UpdateEventType::UseAbilityEvent:
        case UpdateEventType::ApplyVelocityEvent:
        case UpdateEventType::ChatEvent:
        case UpdateEventType::EmoteEvent:
        case UpdateEventType::InteractionCompleteEvent:
        case UpdateEventType::PlayerKilledEvent:
        case UpdateEventType::UpdateStatusEffectEvent:
            return true;
        // A kind that is not listed and comes with number 0 is dropped unapplied.
        default:
            return false;
    }
}

}  // namespace

ClientNetworkManager::ClientNetworkManager(GameManager& hub) : ClientManager(hub) {}
// Defined here because the unique_ptr needs the complete ServerUpdate to delete it, and the header
// only declares that type.
ClientNetworkManager::~ClientNetworkManager() = default;

// A refused update is destroyed together with the parameter, so the caller can't offer the same
// one again.
bool ClientNetworkManager::SetNextServerUpdateToReceive(std::unique_ptr<ServerUpdate> update) {
    if (update && nextServerUpdate) return false;
    nextServerUpdate = std::move(update);
    return true;
}

void ClientNetworkManager::Update() {
    // During a change of mode the update stays in its place, and further ones are refused until it
    // is taken.
    if (!nextServerUpdate || gameManager.runningChangeGameModeAndStateCoroutine) return;
    // Whatever happens with it, it is not taken again.
    const std::unique_ptr<ServerUpdate> update = std::move(nextServerUpdate);
    ReceiveServerUpdate(*update);
}

void ClientNetworkManager::ReceiveServerUpdate(const ServerUpdate& update) {
    gameManager.clientDebugManager->OnServerUpdate();
    // After time 500, updates of 500 or 480 are repeats or late ones, and nothing in them is read.
    if (update.serverTime <= gameManager.lastReceivedServerTime) return;
    // Must be set before the events are applied, as HasLeftMatchOf compares against it.
    gameManager.lastReceivedServerTime = update.serverTime;
    const bool clockJumped = gameManager.SyncTimeIfNecessary(update);
    if (gameManager.clientDebugManager->debugNetworkUpdates) Log().Info("PrintServerUpdate: {0}", update.ToString());
    ConsumeServerUpdate(update);
    // Only after the states are applied, so that prediction starts again from the newest ones.
    if (clockJumped && gameManager.localPlayer) {
        gameManager.localPlayer->PositionHandler().RestartClientSidePrediction(gameManager.smoothPredictionTime);
    }
}

void ClientNetworkManager::ConsumeServerUpdate(const ServerUpdate& update) {
    gameManager.leaderID = update.leaderID;
    if (gameManager.localPlayer) {
        gameManager.localPlayer->PositionHandler().SetServerIsControllingPosition(update.serverControllingPosition);
        if (update.movementLimitedFlags != MovementLimitedFlags::None)
            MovementLimited.Raise(update.movementLimitedFlags);
        // Before the events: a push counts from the first update on that confirms it.
        gameManager.localPlayer->serverNetworkHandler->AcknowledgeClientToServerUpdateEventsUpToIndex(
            update.ackClientToServerEventIndex);
    }
    ConsumeEvents(update);
    // A change of mode stops the events but not the object states; only leaving the match skips
    // both.
    if (HasLeftMatchOf(update)) return;
    ConsumeObjectStates(update);
    if (!gameManager.localPlayer) return;
    TrackMovingObjects();
    FollowSomebody(update);
}

void ClientNetworkManager::ConsumeEvents(const ServerUpdate& update) {
    stopProcessingUpdateEvents = false;
    for (const UpdateEvent& event : update.updateEvents) {
        ConsumeUpdateEvent(event);
        if (stopProcessingUpdateEvents || HasLeftMatchOf(update)) return;
    }
}

/// An event may send the player home; whatever follows it belongs to a match that is over here.
bool ClientNetworkManager::HasLeftMatchOf(const ServerUpdate& update) const {
    // Both times were made equal before the events, so a difference means that handling one of
    // them has changed the game manager's time.
    return gameManager.lastReceivedServerTime != update.serverTime;
}

void ClientNetworkManager::ConsumeObjectStates(const ServerUpdate& update) {
    movingObjectsInThisUpdate.clear();
    for (const ObjectState& state : update.objectStates) {
        ClientNetworkPositionHandler* const* handler = gameManager.clientNetworkPositionHandlers.Find(state.serverID);
        if (!handler) {
            WarnOfUnknownObject(state.serverID);
            continue;
        }
        // The update carries one velocity, that of the local player; other objects get 0.
        const bool isOwn = gameManager.IsLocalPlayerID(state.serverID);
        (*handler)->ConsumeObjectStateUpdate(state, update.lastIndex, isOwn ? update.playerXVelocity : 0,
                                             isOwn ? update.playerYVelocity : 0);
        if (Shared().gameData->IsMovingObjectType((*handler)->GetObjectType())) {
            movingObjectsInThisUpdate.insert(state.serverID);
        }
    }
}

void ClientNetworkManager::WarnOfUnknownObject(int serverID) const {
    // After a change of the map, what it tells of belongs to the new one, which is not set up yet.
    if (IsOfflineMatch(gameManager.gameState) || stopProcessingUpdateEvents) return;
    const ObjectType* type = gameManager.allGameObjectTypes.Find(serverID);
    Log().Warn(
        "GameManager received object state for an object without a clientNetworkPositionHandler objectid: {0} {1}",
        serverID, type ? "type is " + NameOf(*type) : "type is not available");
}

void ClientNetworkManager::TrackMovingObjects() {
    auto& tracked = gameManager.localPlayer->trackedMovingObjects;
    for (auto& [id, handler] : tracked) {
        // An object missing from this update is counted by its handler and let go only when that
        // count says so.
        if (!movingObjectsInThisUpdate.contains(id) && handler->IncrementOutOfViewCount()) tracked.Erase(id);
    }
    for (const int id : movingObjectsInThisUpdate) {
        if (gameManager.IsLocalPlayerID(id) || tracked.Contains(id)) continue;
        if (auto* const* handler = gameManager.clientNetworkPositionHandlers.Find(id)) tracked.Set(id, *handler);
    }
}

void ClientNetworkManager::FollowSomebody(const ServerUpdate& update) {
    const bool plays = gameManager.localPlayer->sharedPlayerComponent->IsAliveOrSpawnOrRespawn();
    gameManager.ChangeFollowedPlayer(plays ? nullptr : gameManager.GetPlayer(update.playerIDToFollow));
}

void ClientNetworkManager::ConsumeUpdateEvent(const UpdateEvent& event) {
    const bool isReliable = event.eventID != 0;
    if (isReliable) {
        const PlayerHandler* player = gameManager.localPlayer;
        const std::uint32_t ofPlayer = player ? player->serverNetworkHandler->lastAcknowledgedServerToClientIndex : 0;
        // The higher of the two numbers counts: with 7 here and 9 at the player, event 9 is a
        // repeat and 10 is new.
        if (event.eventID <= std::max(gameManager.lastAcknowledgedServerToClientIndex, ofPlayer)) {
            if (player) player->serverNetworkHandler->ConfirmAgain();
            return;
        }
        const bool readsResults = gameManager.uiManager->uiState == UIState::ENDING_SCREEN;
        // Returns without acknowledging, so the number stays open while the results are on the
        // screen.
        if (readsResults && !event.As<PlayerMatchResult>()) return;
    }
    if (!isReliable && !MayGetLost(event.Type())) return;
    try {
        Apply(event);
        EventApplied.Raise(event);
    } catch (const std::exception& error) {
        // A numbered event that fails is still acknowledged below, so it does not come back to
        // fail again.
        Log().Error("ClientNetworkManager could not apply {0}: {1}", event.ToString(), error.what());
    }
    if (isReliable) Acknowledge(event);
}

void ClientNetworkManager::Acknowledge(const UpdateEvent& event) {
    // Read anew, because applying the event could have changed who the local player is.
    PlayerHandler* player = gameManager.localPlayer;
    std::uint32_t& own = gameManager.lastAcknowledgedServerToClientIndex;
    if (player) {
        own = std::max(own, player->serverNetworkHandler->lastAcknowledgedServerToClientIndex);
        // From 5 to 7 the difference is 2, which is logged; the number still moves on to 7, so a
        // later 6 counts as a repeat.
        if (event.eventID - own > 1) {
            Log().Error(
                "GameManager eventID skipped eventID ue.EventID {0} from: lastAcknowledgedServerToClientIndex{1} "
                "eventIDDif: {2} ue: {3}",
                event.eventID, own, event.eventID - own, event.ToString());
        }
        player->serverNetworkHandler->lastAcknowledgedServerToClientIndex = event.eventID;
    }
    own = event.eventID;
}

}  // namespace zandrel
