/*
 * Ties an object of the match to the id that the server gave it, and keeps the tables of ids in
 * step with its uses. Initialize copies the server's event; the spawn signals then check the id
 * and enter the object into the tables, and the despawn signal takes it out and clears the id. The
 * remaining methods compare the stored ids and times with the watched player, the local player and
 * the server's clock.
 */
#include "client/objects/ZandrelObjectComponent.h"

#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ZandrelObjectComponent::OnCreated() {
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::IDENTITY, &ZandrelObjectComponent::OnSpawned,
                   &ZandrelObjectComponent::OnAddedToScene, &ZandrelObjectComponent::OnDespawned);
    }
}

void ZandrelObjectComponent::Initialize(const CreateObjectEvent& event) {
    objectType = event.objectType;
    serverObjectID = event.serverObjectID;
    ownerID = event.ownerID;
    teamID = event.teamID;
    metaLevel = event.metaLevel;
    objectData = Shared().configurationManager->FindObjectData(event.objectType);
    creationEvent = event;
}

void ZandrelObjectComponent::OnSpawned() {
    // This works for a second use too, because OnDespawned puts the invalid id back. It only logs,
    // and the spawn goes on.
    if (serverObjectID != INVALID_SERVER_OBJECT_ID) return;
    Log().Error("Prefab: {0} was spawned without ZandrelObjectComponent.Initialize() being called first.", object.name);
}

void ZandrelObjectComponent::OnAddedToScene() {
    gameManager.allGameObjects.Set(serverObjectID, &object);
    gameManager.allGameObjectTypes.Set(serverObjectID, objectType);
    Shared().NotifyOfObjectCreation(serverObjectID, ToKess(transform.Position()), objectType);
}

// The ids of the next map begin anew, so the entry may be another object's by now.
void ZandrelObjectComponent::OnDespawned() {
    const Ref<SceneObject>* entry = gameManager.allGameObjects.Find(serverObjectID);
    if (entry && *entry == &object) {
        gameManager.allGameObjects.Erase(serverObjectID);
        gameManager.allGameObjectTypes.Erase(serverObjectID);
        Shared().NotifyOfObjectDeletion(serverObjectID, ToKess(transform.Position()), objectType);
    }
    // Cleared last, since the erasures and the notice above still need the id.
    creationEvent.reset();
    serverObjectID = INVALID_SERVER_OBJECT_ID;
}

bool ZandrelObjectComponent::IsFriendly() const {
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched) return true;
    // Tested before the teams are compared, or two sides without a team would both hold 65535 and
    // count as friends.
    if (teamID == NO_TEAM_ID) return watched->ServerObjectID() == ownerID;
    return watched->NetworkHandler().teamID == teamID;
}

float ZandrelObjectComponent::Age() const {
    return creationEvent ? gameManager.GetServerTime() - creationEvent->startSimulationTime : 0;
}

bool ZandrelObjectComponent::IsNew() const {
    constexpr float SECONDS_NEW = 2;
    // Without an event Age gives 0, which would pass for new. Created at 30 and asked at 31.5, the
    // age is 1.5 and the object is new; from 32 on it is not.
    return creationEvent && Age() < SECONDS_NEW;
}

bool ZandrelObjectComponent::IsLocalPlayer() const {
    constexpr int OFFLINE_PLAYER = 1;
    return serverObjectID ==
           (gameManager.offlineMode ? OFFLINE_PLAYER : gameManager.gameServerManager->LocalPlayerID());
}

}  // namespace zandrel
