/*
 * Brings objects into the world on the server's or the map's word and takes them out again,
 * keeping the registries by server ID, the building grid and the light in step. Creation sorts
 * events into bullets, moving and standing things and sends them through Spawn; what a map holds
 * may instead be entered in the registries at once and handed to the active map manager. Deletion
 * undoes the entries first and then lets the object die or returns it to the pool.
 * isDeletingKnownObjects marks the clearing of a whole map, in which effects, remembered positions
 * and light are left out.
 */
#include "client/objects/ClientObjectManager.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <vector>

#include "ObjectData.pb.h"

#include "client/app/GameManager.h"
#include "client/arena/ActiveMapManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/TerrainManager.h"
#include "client/effects/BulletBehavior.h"
#include "client/effects/PolishManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/AudioHandler.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/ClientPrefabManager.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ParentTransformType.h"
#include "client/objects/Scaveno.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/DeleteAbilityEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/ProjectileKinds.h"
#include "rules/map/GridManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr Color MINE_OF_OTHERS{1, 0.92F, 0.016F, 1};

KessVec2 StartOf(const CreateObjectEvent& event) {
    return {event.xStartPosition, event.yStartPosition};
}

bool HasBody(const ::ObjectData::ObjectData& definition) {
    // Tells ground that is finished with its tile from ground that needs an object of its own as
    // well.
    return ConfigurationManager::GetComponentData(definition, ::ComponentData::ComponentData::kPhysicsComponent);
}

/// Their own ends show what became of them, and take them away.
bool EndsItself(ObjectType type) {
    // For these DeleteObjectFromEvent asks EndByItself before it removes anything.
    return type == ObjectType::EXPLODING_BARREL || type == ObjectType::MAIN_TOWER || type == ObjectType::HIDDEN_MINE;
}

/// Where it stands nothing else can be built, and perhaps nobody sees through.
void OccupyGrid(const ClientObjectManager& objects, const SharedGameManager& shared, const CreateObjectEvent& event) {
    const GameData& data = *shared.gameData;
    if (!data.IsGameGridObjectType(event.objectType)) return;
    shared.gridManager->AddObjectPositionToGrid(event.serverObjectID, event.objectType, StartOf(event));
    // Passed on also for what is not opaque, so the cell is set either way.
    objects.SetOpaque(StartOf(event), data.IsObjectTypeOpaque(event.objectType));
}

bool BurstsOnDeletion(ObjectType type) {
    return type == ObjectType::TURRET || type == ObjectType::HEALING_TOTEM || type == ObjectType::RETRACTABLE_TURRET ||
           type == ObjectType::MAIN_TOWER;
}

}  // namespace

// --- Coming ---------------------------------------------------------------------------------------------------------

// Both sides number what a map holds, each by itself: what does not draw its id here shifts all that follow.
std::uint16_t ClientObjectManager::CreateServerBuildableObject(CreateObjectEvent& event) {
    // An unknown kind throws before a number is drawn or anything is entered.
    if (!Shared().configurationManager->FindObjectData(event.objectType)) {
        throw std::runtime_error(
            Format("Error creating object based on CreateObjectEvent: {0}", UpdateEvent(event).ToString()));
    }
    if (event.isFromMapTemplate) {
        // Written into the caller's event, so the caller sees the number and the adjusted owner
        // too.
        event.serverObjectID = Shared().GetNewServerObjectID();
        Shared().AdjustOwnershipIfNecessary(event);
    }
    // Only what comes from a map may wait; what the server creates during play is made at once.
    if (event.isFromMapTemplate && gameManager.useActiveMapManager) {
        CreateLater(event);
    } else {
        CreateObjectFromEvent(event);
    }
    if (event.isFromMapTemplate && event.objectType == ObjectType::DOOR_BLOCKER) {
        // Each door of a map brings a sensor at the same place. The copy is still marked as from
        // the map, so it draws a number of its own, right after the door's. Its kind is no longer
        // DOOR_BLOCKER, which ends the recursion here.
        CreateObjectEvent sensor = event;
        sensor.objectType = ObjectType::DOOR_SENSOR;
        CreateServerBuildableObject(sensor);
    }
    return event.serverObjectID;
}

// What the rules read of the map has to be there at once: the ground, and what stands where. The things themselves may
// follow.
void ClientObjectManager::CreateLater(const CreateObjectEvent& event) {
    const TerrainType terrain = GameData::GetTerrainTypeFromObjectType(event.objectType);
    Shared().NotifyOfObjectCreation(event.serverObjectID, StartOf(event), event.objectType);
    if (terrain != TerrainType::UNINITIALIZED) {
        CreateTile(event, terrain);
        // Bare ground is complete with its tile and is not handed on.
        if (!HasBody(Shared().configurationManager->GetObjectData(event.objectType))) return;
    }
    // A deletion can come before the object is made. It needs the kind from here and, as there is
    // no body yet, the position from the next line.
    gameManager.allGameObjectTypes.Set(event.serverObjectID, event.objectType);
    lastObjectPositionByID[event.serverObjectID] = StartOf(event);
    OccupyGrid(*this, Shared(), event);
    gameManager.activeMapManager->AddCreateObjectEvent(event);
}

void ClientObjectManager::CreateObjectFromEvent(const CreateObjectEvent& event) {
    const GameData& data = *Shared().gameData;
    const ObjectType type = event.objectType;
    Shared().NotifyOfObjectCreation(event.serverObjectID, StartOf(event), type);
    // Bullets leave here: they are not counted as built and do not raise ObjectCreated.
    if (data.IsBulletType(type)) return CreateBulletFromEvent(event);
    if (data.IsAIObjectType(type) || data.IsPlayerType(type)) {
        CreateMovingObjectFromEvent(event);
    } else {
        CreateStandingObjectFromEvent(event);
    }
    if (gameManager.IsLocalPlayerID(event.ownerID)) {
        if (data.IsBuiltObjectType(type)) ++gameManager.localPlayer->numItemsBuilt;
        // The counterpart is the -1 in LeaveGrid; listeners that add these up rely on both testing
        // the same kinds and owner.
        if (data.IsCountedObjectType(type)) OwnedObjectCountChanged.Raise(type, 1);
    }
    ObjectCreated.Raise(event);
}

void ClientObjectManager::CreateBulletFromEvent(const CreateObjectEvent& event) {
    constexpr float LONGEST_DELAY = 0.65F;
    // No place can be worked out from NaN, so the bullet is dropped.
    if (std::isnan(event.xStartPosition) || std::isnan(event.yStartPosition)) {
        Log().Warn("GameManager CreateBulletFromEvent has NaN xstart or ystart position");
        return;
    }
    // On this machine, too, news wait for their turn when much has come into view; that is no matter of the connection.
    const float delay = std::abs(gameManager.smoothLocalServerTime - event.startSimulationTime);
    // Only a warning; the bullet is spawned all the same. A start at 9.2 with the clock at 10 is
    // 0.8 apart and is reported.
    if (delay > LONGEST_DELAY && !gameManager.offlineMode) {
        Log().Warn(
            "GameManager CreateBulletFromEvent deltaTime large which shouldn't happen if smoothLocalServerTime working. "
            "Was there a bad connection? client side smoothLocalServerTime: {0} bullet start time (in serverTime): {1}",
            gameManager.smoothLocalServerTime, event.startSimulationTime);
    }
    Spawn(gameManager.prefabManager->GetBulletPrefab(event.objectType), event);
}

void ClientObjectManager::CreateMovingObjectFromEvent(const CreateObjectEvent& event) {
    const Template* model = gameManager.prefabManager->GetPrefabFromObjectType(event.objectType);
    if (!model) return;
    SceneObject& made = Spawn(*model, event);
    // The spawn does not take over the event's statistics by this path, so they are applied once
    // the object exists.
    gameManager.UpdateStatisticsFromEvent({event.serverObjectID, event.statistics});
    // Before the local player exists nobody is hidden here. That is made up for below when it
    // comes.
    if (!gameManager.localPlayer) return;

    // Until the next news of where they are, nobody else is shown.
    const auto hide = [](ClientNetworkPositionHandler& handler) {
        // The same state as after SetOutOfView: the next state from the server brings the object
        // back.
        handler.outOfViewCount = ClientNetworkPositionHandler::MAX_OUT_OF_VIEW_COUNT + 1;
        handler.MoveOffScreenAnDisableGraphics();
    };
    auto* own = made.Find<ClientNetworkPositionHandler>();
    // Covers either order of coming. Whoever comes after the local player is hidden alone; when
    // the local player comes, those who were there before are hidden together. With A, then the
    // player, then B, A is hidden by the loop and B by this branch.
    if (&gameManager.localPlayer->object != &made) {
        if (own) hide(*own);
    } else {
        for (auto& [id, handler] : gameManager.clientNetworkPositionHandlers) {
            // The loop would otherwise hide the player's own figure, which has registered itself
            // during the spawn.
            if (handler != own) hide(*handler);
        }
        // The server lets nobody of that name play either.
        if (gameManager.GetPlayerNameForConnection() == "DemoMode") gameManager.localPlayer->SetDemoMode();
    }
    // What merely comes into view was there before and makes no sound of arrival.
    if (made.Get<ZandrelObjectComponent>().IsNew()) Sound(made, &AudioHandler::OnSpawning);
}

void ClientObjectManager::CreateStandingObjectFromEvent(const CreateObjectEvent& event) {
    const ObjectType type = event.objectType;
    const TerrainType terrain = GameData::GetTerrainTypeFromObjectType(type);
    if (terrain != TerrainType::UNINITIALIZED) {
        CreateTile(event, terrain);
        // Ground without a body has no object, only the tile and its entries.
        if (!HasBody(Shared().configurationManager->GetObjectData(type))) return;
    }

    const Template* model = gameManager.prefabManager->GetPrefabFromObjectType(type);
    if (!model) {
        Log().Error("Could not find prefab for ObjectType {0}", static_cast<int>(type));
        return;
    }
    SceneObject& made = Spawn(*model, event);
    if (type == ObjectType::ORB_DAMAGE) gameManager.UpdateStatisticsFromEvent({event.serverObjectID, event.statistics});
    const bool isNew = made.Get<ZandrelObjectComponent>().IsNew();
    if (type == ObjectType::POISON_CLOUD && isNew) Sound(made, &AudioHandler::OnSpawning);
    if (type == ObjectType::GOLDMINE && Shared().gameData->CanGoldMinesBeDamaged() && gameManager.localPlayer) {
        const bool isOwn = gameManager.IsLocalPlayerID(event.ownerID);
        // Set for both cases, since the object is reused and may still wear the colour of another
        // owner.
        made.Get<GraphicsHandler>().SetBaseColor(isOwn ? WHITE : MINE_OF_OTHERS);
    }
    OccupyGrid(*this, Shared(), event);
    if (isNew) ShowBuilder(event);
}

void ClientObjectManager::CreateTile(const CreateObjectEvent& event, TerrainType terrain) {
    const Vector2 position = ToEngine(StartOf(event));
    const bool isInside = terrain == TerrainType::CASTLE_FLOOR;
    if (isInside) gameManager.clientLightingManager->EnsureFogSpawned(position);
    gameManager.terrainManager->SetTileAtPosition(position, terrain, event.serverObjectID, isInside, event.extraBits);
    // Bare ground has no entry among the objects, so this one is what lets a deletion or the
    // clearing of the map find it.
    gameManager.allGameObjectTypes.Set(event.serverObjectID, event.objectType);
}

void ClientObjectManager::ShowBuilder(const CreateObjectEvent& event) const {
    const ObjectType type = event.objectType;
    PlayerHandler* builder = gameManager.GetPlayer(event.ownerID);
    // The gesture is shown for others only, and only once there is a local player to see it.
    if (!builder || !gameManager.localPlayer || builder == gameManager.localPlayer) return;
    // These appear through a player without being built by hand, so they call for no gesture.
    const bool isLeftBehind = type == ObjectType::LOOT || type == ObjectType::POISON_CLOUD ||
                              type == ObjectType::PICKUP_TRIDENT || Shared().gameData->IsDroppedItem(type);
    if (!isLeftBehind) builder->PlayCollectAnimation(type);
}

SceneObject& ClientObjectManager::Spawn(const Template& model, const CreateObjectEvent& event) {
    float degrees = 0;
    if (Shared().gameData->IsBulletType(event.objectType)) {
        // A bullet looks along its way: from (0, 0) to (0, 5) the angle is 90 degrees. Other
        // objects are spawned unturned.
        degrees = DEGREES_PER_RADIAN *
                  std::atan2(event.yDestination - event.yStartPosition, event.xDestination - event.xStartPosition);
    }
    // What has a look finds its place in the scene by itself.
    const bool isGround = GameData::GetTerrainTypeFromObjectType(event.objectType) != TerrainType::UNINITIALIZED;
    SceneObject* parent = isGround ? &gameManager.ParentOf(ParentTransformType::TERRAIN) : nullptr;
    // Handed to the pool instead of being done afterwards, because spawn handlers such as
    // BuildableBehavior::OnSpawned read the creation event. It holds the event by reference, so it
    // must not be kept beyond this call.
    const auto introduce = [&event](SceneObject& object) { object.Get<ZandrelObjectComponent>().Initialize(event); };
    return gameManager.scaveno->Spawn(model, ToEngine(StartOf(event)), degrees, introduce, parent);
}

// For whoever is watched; those who are watched later look around anew.
void ClientObjectManager::SetOpaque(KessVec2 position, bool isOpaque) const {
    // With nobody being watched there is no light to correct.
    const PlayerHandler* viewer = gameManager.GetPlayerBeingWatched();
    if (viewer) viewer->sharedPlayerComponent->sharedLightingManager->SetOpacityAtWorldPosition(position, isOpaque);
}

void ClientObjectManager::Sound(const SceneObject& object, void (AudioHandler::*sound)()) const {
    const NetworkGameState state = Shared().currentGameState;
    const bool isPlaying = state == NetworkGameState::PLAYING || state == NetworkGameState::WAITING_FOR_PLAYERS;
    // Keeps the setting up and clearing away of a map silent: outside of play, or while the state
    // changes, nothing is heard.
    if (gameManager.changingState || !isPlaying) return;
    if (auto* audio = object.Find<AudioHandler>()) (audio->*sound)();
}

// --- Going ----------------------------------------------------------------------------------------------------------

void ClientObjectManager::DeleteObjectFromEvent(const DeleteObjectEvent& event) {
    const int id = event.serverObjectID;
    // Comes before the kind is looked up, so the map manager hears of the deletion even if the ID
    // is unknown here.
    gameManager.activeMapManager->AddDeleteObjectEvent(id);
    const ObjectType* known = gameManager.allGameObjectTypes.Find(id);
    // A player or animal that was never seen has no kind here, but may still be in the lists of
    // players and has to leave them.
    if (!known) return ForgetMovingObject(id);
    const ObjectType type = *known;
    const bool isTile = GameData::GetTerrainTypeFromObjectType(type) != TerrainType::UNINITIALIZED;
    if (isTile) gameManager.terrainManager->DeleteTile(id, isDeletingKnownObjects);

    // Read before RemoveObject erases the body's entry. For what was never made it is the position
    // kept by CreateLater.
    const KessVec2 position = GetLastPositionByServerID(id);
    Shared().NotifyOfObjectDeletion(event.serverObjectID, position, type);
    // Two cases are told apart: no entry means that the object was not made, an entry with an
    // empty Ref that it is already gone.
    const Ref<SceneObject>* entry = gameManager.allGameObjects.Find(id);
    SceneObject* gone = entry ? entry->Get() : nullptr;
    if (gone) {
        // Before the object is asked to end by itself, so its place is free and its count lowered
        // even while its end is still being shown.
        LeaveGrid(*gone, id, type, position);
        if (!gameManager.changingState && !isDeletingKnownObjects && EndsItself(type)) {
            // Leaves with the object still registered. Whoever answers true has to remove it
            // later, as RemoveNonPlayerObject does.
            if (auto* behaviour = gone->Find<BuildableBehavior>(); behaviour && behaviour->EndByItself()) return;
        }
        Sound(*gone, &AudioHandler::OnDeath);
    }
    const GameData& data = *Shared().gameData;
    // CreateLater has put it on the grid although it was not made. LeaveGrid has not run for it,
    // so its place is cleared here.
    const bool wasStillToCome = !entry && data.IsGameGridObjectType(type);
    if (wasStillToCome) {
        Shared().gridManager->RemoveObjectPositionFromGrid(event.serverObjectID, type, position);
        if (data.IsObjectTypeOpaque(type)) SetOpaque(position, false);
    }
    if (data.IsAIObjectType(type) || data.IsPlayerType(type)) ForgetMovingObject(id);
    RemoveObject(id);
}

void ClientObjectManager::LeaveGrid(const SceneObject& gone, int id, ObjectType type, KessVec2 position) {
    const GameData& data = *Shared().gameData;
    const auto* identity = gone.Find<ZandrelObjectComponent>();
    // Comes before the grid test, since the count concerns kinds that stand on no grid as well.
    if (identity && gameManager.IsLocalPlayerID(identity->ownerID) && data.IsCountedObjectType(type)) {
        OwnedObjectCountChanged.Raise(type, -1);
    }
    if (!data.IsGameGridObjectType(type)) return;
    Shared().gridManager->RemoveObjectPositionFromGrid(static_cast<std::uint16_t>(id), type, position);
    // While a map is cleared the grid entry still goes, but neither burst nor light is worth the
    // work.
    if (isDeletingKnownObjects) return;
    if (BurstsOnDeletion(type)) {
        gameManager.polishManager->SpawnDeathEffect(gone.transform.Position(), MetaID::UNINITIALIZED, false, false);
    }
    if (data.IsObjectTypeOpaque(type)) SetOpaque(position, false);
}

void ClientObjectManager::DeleteBulletFromEvent(const DeleteAbilityEvent& event, bool deleteImmediatelyForCleanup) {
    const Ref<SceneObject>* entry = gameManager.allGameObjects.Find(event.serverObjectID);
    SceneObject* bullet = entry ? entry->Get() : nullptr;
    if (!bullet) return;
    auto* behaviour = bullet->Find<BulletBehavior>();
    // A cleanup does not wait for the bullet's own ending, and what has no bullet behaviour could
    // not show one.
    if (!behaviour || deleteImmediatelyForCleanup) return RemoveNonPlayerObject(event.serverObjectID);
    const ObjectType* type = gameManager.allGameObjectTypes.Find(event.serverObjectID);
    // The kind decides who ends the flight: one that explodes later is ended here at the given
    // place, the others work out their end from the event.
    if (type && ProjectileKindOf(*type).explodesLater) {
        behaviour->BulletDestroyed({event.xEndPosition, event.yEndPosition});
    } else {
        behaviour->OnDeletionEventForBullet(event);
    }
}

void ClientObjectManager::RemoveNonPlayerObject(int serverID) {
    RemoveObject(serverID);
}

/// Whoever has left counts no more for anybody, also for who has never seen them. Only the screen that follows a match
/// still names all who were there at its end.
void ClientObjectManager::ForgetMovingObject(int serverID) {
    if (gameManager.localPlayer) gameManager.localPlayer->trackedMovingObjects.Erase(serverID);
    // Cleared first, so that an ID which left alive earlier and now leaves dead does not stay in
    // the set.
    leftAlive.erase(serverID);
    const PlayerHandler* player = gameManager.GetPlayer(serverID);
    if (player && player->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) {
        leftAlive.insert(serverID);
    }
    gameManager.allPlayersObjectIds.Erase(serverID);
    const NetworkGameState state = Shared().currentGameState;
    if (state == NetworkGameState::ENDING_SCREEN) return;
    gameManager.metagameManager->RemoveSharedPlayerDataByServerObjectID(serverID);
    // Before the match begins, whoever leaves also goes from the leaderboard; once it runs, the
    // entry there stays.
    if (state != NetworkGameState::WAITING_FOR_PLAYERS) return;
    Shared().sharedLeaderBoardManager->RemovePlayer(static_cast<std::uint16_t>(serverID));
}

void ClientObjectManager::RemoveObject(int serverID) {
    // Has to come before the erasing below, since the position is read from the registered physics
    // component.
    if (!isDeletingKnownObjects) SavePosition(serverID);
    const Ref<SceneObject>* entry = gameManager.allGameObjects.Find(serverID);
    // A copy, because the pointer leads into the map and is worth nothing after the Erase below.
    const Ref<SceneObject> gone = entry ? *entry : Ref<SceneObject>();
    // The ID is struck off before the death animation starts, so lookups no longer find an object
    // that is only still being seen.
    gameManager.clientNetworkPositionHandlers.Erase(serverID);
    gameManager.clientPhysicsComponents.Erase(serverID);
    gameManager.allGameObjects.Erase(serverID);
    gameManager.allGameObjectTypes.Erase(serverID);
    if (gone) PlayDeathAnimationAndRemove(*gone);
}

void ClientObjectManager::PlayDeathAnimationAndRemove(SceneObject& gone) {
    Scaveno& pool = *gameManager.scaveno;
    const NetworkGameState state = Shared().currentGameState;
    const bool isPlaying = state == NetworkGameState::PLAYING || state == NetworkGameState::WAITING_FOR_PLAYERS;
    // Outside of play, or when a whole map goes, nobody waits for an animation.
    if (!isPlaying || isDeletingKnownObjects) return pool.Despawn(&gone);
    const auto* graphics = gone.Find<GraphicsHandler>();
    AnimationHandler* animation = graphics ? graphics->GetAnimationHandler() : nullptr;
    if (!animation || !animation->HasDeathAnimation()) return pool.Despawn(&gone);
    // What is dying stands in nobody's way.
    if (auto* physics = gone.Find<ClientPhysicsComponent>()) physics->RemoveBody();
    if (auto* handler = gone.Find<ClientObjectNetworkHandler>()) {
        // Stops the position handler, which would otherwise go on moving the figure.
        handler->updatesEnabled = false;
        // Set before HandleStatisticsChanged below, so that it finds the health at 0 and not at
        // the last value reported.
        if (handler->sharedAbilityHandler) handler->sharedAbilityHandler->SetStatisticValue(StatisticType::HEALTH, 0);
    }
    if (auto* moving = gone.Find<ClientMovingObjectHandler>()) moving->HandleStatisticsChanged();
    // A Ref becomes empty when its object is gone; clearing those out here keeps the list from
    // growing through a match.
    std::erase_if(dyingObjects, [](const Ref<SceneObject>& dying) { return !dying; });
    // No registry knows the object any more. This list lets DeleteKnownObjects take it away when
    // the map goes before the animation has ended.
    dyingObjects.emplace_back(&gone);
    // The callback holds a Ref and not a bare pointer, as the object can vanish before the
    // animation is through.
    animation->PlayDeathAnimation([&pool, dying = Ref<SceneObject>(&gone)] { pool.Despawn(dying.Get()); });
}

// --- A whole map goes -----------------------------------------------------------------------------------------------

void ClientObjectManager::DeleteKnownObject(int serverID, bool deletePlayers) {
    const ObjectType* known = gameManager.allGameObjectTypes.Find(serverID);
    // Also the case of an ID that was listed twice: the first pass erased its kind, and the second
    // finds nothing left to remove.
    if (!known) return RemoveObject(serverID);
    const GameData& data = *Shared().gameData;
    if (data.IsPlayerType(*known) && !deletePlayers) return;
    // Bullets are on no grid and in no count, so they skip the longer way.
    if (data.IsBulletType(*known)) return RemoveObject(serverID);
    DeleteObjectFromEvent({static_cast<std::uint16_t>(serverID), gameManager.lastReceivedServerTime});
}

/// The newest first: each stands at the end of the scene, and leaves it without moving thousands of others. But players
/// go before all else, so that nobody looks at what is left.
std::vector<int> ClientObjectManager::GetKnownObjectsToDelete() const {
    std::vector<int> known;
    for (const auto& [id, type] : gameManager.allGameObjectTypes) {
        // Ground and things not yet made are known by their kind alone and would be missed by the
        // two loops below.
        if (!gameManager.allGameObjects.Contains(id)) known.push_back(id);
    }
    for (const auto& [id, object] : gameManager.allGameObjects)
        known.push_back(id);
    for (const auto& [id, player] : gameManager.allPlayersObjectIds)
        known.push_back(id);
    // Players are added last and so come first. With 7 known by kind only, objects 1 and 2, and 2
    // also a player, the list 7, 1, 2, 2 becomes 2, 2, 1, 7.
    std::ranges::reverse(known);
    return known;
}

void ClientObjectManager::DeleteKnownObjects(bool deletePlayers) {
    // Has to stand before the next line, because stopping also clears the flag.
    StopPreDeleteKnownObjects();
    isDeletingKnownObjects = true;
    // Works on a list made beforehand, since each deletion changes the maps that it was gathered
    // from.
    for (const int id : GetKnownObjectsToDelete())
        DeleteKnownObject(id, deletePlayers);
    // Those still dying have left the registries already, so the loop above has not met them.
    for (const Ref<SceneObject>& dying : std::exchange(dyingObjects, {}))
        gameManager.scaveno->Despawn(dying.Get());
    // Wipes what single deletions may have left, such as the places of objects that were skipped.
    Shared().gridManager->CleanUp();
    lastObjectPositionByID.clear();
    isDeletingKnownObjects = false;
    // Players that were spared would be reported as remains, so the check is made only when they
    // had to go too.
    if (deletePlayers) WarnOfRemains();
}

void ClientObjectManager::WarnOfRemains() const {
    const std::size_t components = gameManager.clientPhysicsComponents.Size();
    const std::size_t players = gameManager.allPlayersObjectIds.Size();
    const std::size_t objects = gameManager.allGameObjects.Size();
    const std::size_t bodies = Shared().kessamarManager->world->Bodies().size();
    // The sizes are unsigned, so the sum is 0 only if each of them is.
    if (components + players + objects + bodies == 0) return;
    Log().Warn(
        "GameManager DeleteKnownObjects deletePlayers is true but objects remain. clientPhysicsComponents.Count: {0} "
        "allPlayers.Count: {1} allGameObjects.Count: {2} sharedGameManager.kessamarManager.world.Count(): {3}",
        components, players, objects, bodies);
}

void ClientObjectManager::StartPreDeleteKnownObjects() {
    // An earlier run must end first, or two of them would share one flag and one handle.
    StopPreDeleteKnownObjects();
    gameManager.Start(PreDeleteKnownObjects(), preDeletion);
}

void ClientObjectManager::StopPreDeleteKnownObjects() {
    preDeletion.Stop();
    // A routine that is stopped does not reach its own last line, so the flag is cleared here for
    // it.
    isDeletingKnownObjects = false;
}

Routine ClientObjectManager::PreDeleteKnownObjects() {
    constexpr int OBJECTS_PER_FRAME = 100;
    // Stays set across the frames in between, so other deletions that fall into this time are
    // treated as part of the clearing.
    isDeletingKnownObjects = true;
    int numDeleted = 0;
    // Gathered once. What goes by other ways during the pauses is simply not found any more when
    // its turn comes.
    const std::vector<int> known = GetKnownObjectsToDelete();
    for (const int id : known) {
        // Players stay, as the match is still on the screen while this runs ahead of the full
        // clearing.
        DeleteKnownObject(id, false);
        // Spreads the work: 250 objects pause after the 100th and the 200th and are done in the
        // third frame.
        if (++numDeleted % OBJECTS_PER_FRAME == 0) co_await EndOfFrame();
    }
    isDeletingKnownObjects = false;
}

void ClientObjectManager::CleanUp() {
    DeleteKnownObjects(true);
    // Buildings enter this list at each spawn, so it still holds those that no registry names any
    // more.
    for (const Ref<SceneObject>& left : std::exchange(nonPlayerObjects, {}))
        gameManager.scaveno->Despawn(left.Get());
    nonBlockingGraphics.clear();
    leftAlive.clear();
}

// --- What is remembered ---------------------------------------------------------------------------------------------

void ClientObjectManager::SavePosition(int serverID) {
    const ClientPhysicsComponent* component = gameManager.GetPhysicsComponentByServerID(serverID);
    // Without a body the older position stays, which keeps the one from CreateLater alive.
    if (component && component->body) lastObjectPositionByID[serverID] = component->body->Position();
}

KessVec2 ClientObjectManager::GetLastPositionByServerID(int serverID) const {
    const ClientPhysicsComponent* component = gameManager.GetPhysicsComponentByServerID(serverID);
    // The body knows best; the remembered place is for what has none, and an ID known to neither
    // gets a default vector.
    if (component && component->body) return component->body->Position();
    const auto remembered = lastObjectPositionByID.find(serverID);
    return remembered == lastObjectPositionByID.end() ? KessVec2{} : remembered->second;
}

void ClientObjectManager::AddNonPlayerObject(SceneObject& object) {
    const bool isFull = nonPlayerObjects.size() == nonPlayerObjects.capacity();
    // Empty entries are sought only when the vector would have to grow. With room for 64, the 65th
    // object clears them out first, which is cheaper than a search at each spawn.
    if (isFull) std::erase_if(nonPlayerObjects, [](const Ref<SceneObject>& known) { return !known; });
    nonPlayerObjects.emplace_back(&object);
}

void ClientObjectManager::AddNonBlockingGraphics(GraphicsHandler& graphics) {
    // The list does not own what it points to; graphics have to be taken out again before they are
    // destroyed.
    nonBlockingGraphics.push_back(&graphics);
}

void ClientObjectManager::RemoveNonBlockingGraphics(GraphicsHandler& graphics) {
    std::erase(nonBlockingGraphics, &graphics);
}

void ClientObjectManager::UpdateSpectatorCount(int serverID, PlayerState state) {
    const bool watches = state == PlayerState::SPECTATING;
    // No change means no entry and no event, so an ID stands in the list at most once however
    // often its state is reported.
    if (watches == IsSpectatorID(serverID)) return;
    if (watches) {
        spectatorIDs.push_back(serverID);
    } else {
        std::erase(spectatorIDs, serverID);
    }
    SpectatorCountUpdatedEvent.Raise(GetNumSpectators());
}

bool ClientObjectManager::IsSpectatorID(int serverID) const {
    return std::ranges::find(spectatorIDs, serverID) != spectatorIDs.end();
}

}  // namespace zandrel
