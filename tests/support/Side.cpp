/*
 * Fills one SharedGameManager with objects and takes them out again. Fighter and Put describe an
 * object by a CreateObjectEvent; both end in Add, which registers it with the manager and the
 * grids, then builds its SideObject and keeps it in objects by server ID. Enter clears the field
 * before it changes mode and state, and Remove takes back what Add registered.
 */
#include "Side.h"

#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

Side::Side(const ::Configuration::Configuration& configuration) : Surroundings(configuration) {
    // Add and SideObject ask the game data what a type is, so it is loaded before an object can be
    // made.
    shared.LoadGameDataFromFolder("GameData");
}

// The member objects is declared after shared and so is destroyed first: each SideObject still
// finds the physics world when it takes its body out.
Side::~Side() = default;

void Side::Enter(NetworkRoomMode room, const SetGameModeAndGameStateEvent& change) {
    for (auto next = objects.begin(); next != objects.end();) {
        // The iterator moves on before Remove erases the element, which would invalidate it.
        SideObject& object = *(next++)->second;
        if (!object.sharedPlayer) Remove(object);
    }
    shared.InitializeWorldStateIfNecessary(room, change.networkGameMode, change.networkGameState, false, false);
    shared.ChangeGameModeAndGameState(change.networkGameMode, change.networkGameState, change.startTime,
                                      change.endTime);
    shared.InitializeItemBags();
    shared.SetSeedForModeChange(change.randomSeed);
    shared.ChooseAndPlaceCastleTemplate(change.numPlayers);
}

void Side::EnterField() {
    Enter(NetworkRoomMode::HOLD_THE_GOLD, {.networkGameMode = NetworkGameMode::WAITING_KILLS,
                                           .networkGameState = NetworkGameState::WAITING_FOR_PLAYERS,
                                           .randomSeed = 1,
                                           .numPlayers = 1});
}

// The actor number serves as object ID and as owner, so a fighter owns itself. The guardian has to
// be a player type, as sharedPlayer is null for others.
SideObject& Side::Fighter(std::uint16_t actorNumber, KessVec2 position, ObjectType guardian) {
    SideObject& fighter = Add({.serverObjectID = actorNumber,
                               .objectType = guardian,
                               .xStartPosition = position.x,
                               .yStartPosition = position.y,
                               .teamID = SharedGameManager::NO_TEAM_ID,
                               .ownerID = actorNumber,
                               .metaLevel = 1});
    fighter.sharedPlayer->SetServerObjectIDAndTeamID(actorNumber, fighter.teamID);
    fighter.sharedPlayer->playerState = PlayerState::ALIVE;
    shared.AddPlayer(actorNumber, *fighter.sharedPlayer);
    return fighter;
}

SideObject& Side::Put(ObjectType type, KessVec2 position, std::uint16_t owner) {
    // An owner that is not found in objects leaves the thing without a team.
    const auto player = objects.find(owner);
    const int team = player == objects.end() ? SharedGameManager::NO_TEAM_ID : player->second->teamID;
    CreateObjectEvent event{.objectType = type,
                            .xStartPosition = position.x,
                            .yStartPosition = position.y,
                            .teamID = static_cast<std::uint16_t>(team),
                            .ownerID = owner,
                            .metaLevel = 1};
    return *objects.at(CreateServerBuildableObject(event));
}

// Overwrites the event's ID with a new one, whatever it held before. Put comes this way too, and
// looks the object up by the returned ID.
std::uint16_t Side::CreateServerBuildableObject(CreateObjectEvent& event) {
    event.serverObjectID = shared.GetNewServerObjectID();
    shared.AdjustOwnershipIfNecessary(event);
    Add(event);
    return event.serverObjectID;
}

SideObject& Side::Add(const CreateObjectEvent& event) {
    const KessVec2 position{event.xStartPosition, event.yStartPosition};
    const ObjectType type = event.objectType;
    GridManager& grids = *shared.gridManager;
    shared.NotifyOfObjectCreation(event.serverObjectID, position, type);
    if (shared.gameData->IsGameGridObjectType(type)) {
        grids.AddObjectPositionToGrid(event.serverObjectID, type, position);
    } else if (shared.gameData->IsTerrainObjectType(type)) {
        grids.terrainGrid.Set(position, static_cast<std::uint16_t>(GameData::GetTerrainTypeFromObjectType(type)));
    }
    return *(objects[event.serverObjectID] = std::make_unique<SideObject>(shared, event));
}

void Side::Remove(SideObject& object) {
    // Copies, because erase destroys the object that the reference names. The start position is
    // taken since Add entered the grid there, wherever the body is now.
    const std::uint16_t id = object.creation.serverObjectID;
    const ObjectType type = object.creation.objectType;
    const KessVec2 position{object.creation.xStartPosition, object.creation.yStartPosition};
    shared.NotifyOfObjectDeletion(id, position, type);
    shared.gridManager->RemoveObjectPositionFromGrid(id, type, position);
    shared.RemovePlayer(id);
    objects.erase(id);
}

bool Side::IsObjectOpaque(std::uint16_t serverObjectID) const {
    return shared.gameData->IsObjectTypeOpaque(shared.ObjectTypeForServerID(serverObjectID));
}

}  // namespace zandrel
