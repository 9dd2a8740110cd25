// Players come and go.

#include "core/LoggerBase.h"
#include "core/Text.h"
#include "protocol/TextLimits.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/LeaderBoardEvent.h"
#include "protocol/events/PlayerJoinEvent.h"
#include "protocol/events/PlayerLeaveEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/match/SharedMeasureTimeManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/ITeamChooser.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/LeavingPlayer.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr const char* DEMO_PLAYER = "DemoMode";
constexpr float SECONDS_UNTIL_DISCONNECT = 5;

// Repairs first and cuts second, so the byte limit applies to the repaired text.
std::string CutName(const std::string& name) {
    return CutText(RepairText(name), MAX_NAME_BYTES);
}

}  // namespace

// Only a user id that the host vouches for tells a person; anybody can take a name.
bool ServerObjectManager::IsSamePerson(const PlayerComponent& player, const PlayerAdmission& admission) const {
    // Without the test for an empty id, two players whom nobody vouches for would both have "" and
    // count as one person. Bots and offline matches never match anybody.
    return !admission.isServerAIPlayer && !player.isServerAIPlayer && !admission.userID.empty() &&
           player.userID == admission.userID && !zandrelManager.settings.offlineMode;
}

// The number becomes the id of the player's object. Who left a moment ago still has that object until the next step.
bool ServerObjectManager::IsActorNumberFree(const PlayerAdmission& admission) const {
    // Bots and people have different upper limits. The range is tested before the number is
    // narrowed to 16 bits; otherwise 65537 would be looked up as object 1.
    const int number = admission.actorNumber;
    const int highest =
        admission.isServerAIPlayer ? SharedGameManager::HIGHEST_PLAYER_ID : SharedGameManager::HIGHEST_ACTOR_NUMBER;
    return number >= 1 && number <= highest && !zandrelManager.GetPlayerComponent(number) &&
           !zandrelManager.GetServerObject(static_cast<std::uint16_t>(number));
}

// Who returns takes its own place.
bool ServerObjectManager::IsRoomFullFor(const PlayerAdmission& admission) const {
    int numOthers = 0;
    int numDefenders = 0;
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        // Bots are not counted against the room. The earlier self of a returning player is skipped
        // as well, since it stays listed until DisconnectPlayerCoroutine has run out.
        if (player->isServerAIPlayer || IsSamePerson(*player, admission)) continue;
        ++numOthers;
        // Only players with a team hold a place in the defense; spectators have none and count
        // only towards the capacity.
        if (player->objectNetworkHandler->teamID != SharedGameManager::NO_TEAM_ID) ++numDefenders;
    }
    // A private room has places for many who watch.
    const bool isDefenseFull = Shared().IsDefenseMode() && numDefenders >= zandrelManager.matchRoom->NumPlaces();
    // With 4 places and a capacity of 10, a fifth person is refused as a defender once 4 are on
    // teams, but may still watch. Once 10 others are present, nobody else gets in, watching or
    // not.
    return numOthers >= zandrelManager.matchRoom->Capacity() || (isDefenseFull && !admission.forceSpectateMode);
}

// Goes from the cheapest refusal to the last one and logs the reason on the way. It is more than a
// question: when the mode's time has run out, it also closes the room.
bool ServerObjectManager::CanAdmit(const PlayerAdmission& admission, ObjectType character) {
    const SharedGameManager& shared = Shared();
    if (!IsActorNumberFree(admission)) {
        Log().Warn("ServerObjectManager: the actor number {0} is in use or out of range", admission.actorNumber);
        return false;
    }
    // Bots skip this test; their number is governed by aiPlayerManager.
    if (!admission.isServerAIPlayer && IsRoomFullFor(admission)) {
        Log().Warn("ServerObjectManager: the room is full, player id: {0}", admission.actorNumber);
        return false;
    }
    if (!shared.IsWaitingGame() && shared.currentGameState != NetworkGameState::WAITING_FOR_PLAYERS &&
        zandrelManager.GameModeIsOver()) {
        Log().Error(
            "ServerObjectManager CreatePlayerObject() maximum Game Duration reached. Closing room. server time: {0} "
            "modeEndTime: {1} elapsedTime: {2} playercount: {3} gamestate: {4} gamemode: {5}",
            zandrelManager.serverTime, shared.modeEndTime, zandrelManager.serverTime - shared.modeStartTime,
            zandrelManager.playerComponents.Size(), NameOf(shared.currentGameState), NameOf(shared.currentGameMode));
        zandrelManager.matchRoom->SetClosed(true);
        return false;
    }
    // Relies on the order of the states: ENDING_SCREEN and whatever follows it count as over.
    const bool isOver = shared.currentGameState >= NetworkGameState::ENDING_SCREEN;
    // A spectator may enter a running match even when players cannot drop in. After the end this
    // branch is skipped, and the spectator is refused like everybody else.
    if (admission.forceSpectateMode && !isOver) {
        Log().Warn("ServerObjectManager.CreatePlayerObject player id: {0} forcing spectatorMode, gameState {1}",
                   admission.actorNumber, NameOf(shared.currentGameState));
    } else if (isOver || !shared.CanPlayersDropIn()) {
        Log().Warn("ZandrelManager trying to add player when current gameState is: {0} returning false",
                   NameOf(shared.currentGameState));
        return false;
    }
    // What remains is the character, which must be a player type, because CreatePlayerObject needs
    // an object with a player component.
    return Data().IsPlayerType(character);
}

// Whoever only watches takes nobody's place.
std::optional<std::uint16_t> ServerObjectManager::ChooseTeamFor(const PlayerAdmission& admission) {
    if (admission.forceSpectateMode) return SharedGameManager::NO_TEAM_ID;
    // The chooser may be absent or may decline; both leave no team here, and the lines below
    // decide whether that is acceptable.
    const IReadOnlyServerTeamData* team =
        zandrelManager.teamChooser
            ? zandrelManager.teamChooser->ChooseTeam(static_cast<std::uint16_t>(admission.actorNumber),
                                                     admission.isServerAIPlayer, admission.teamName)
            : nullptr;
    if (team) return team->TeamID();
    // No team is fine for somebody who asked for none, or where teams have a single member. A
    // request for "Red" with a team size of 4 that the chooser cannot meet gives nullopt, and
    // CreatePlayerObject refuses the player; with a team size of 1 the same request is admitted
    // without a team.
    if (admission.teamName.empty() || Shared().teamSize <= 1) return SharedGameManager::NO_TEAM_ID;
    if (Shared().IsDefenseMode()) {
        Log().Warn(
            "ZandrelManager trying to add player, but startingServerTeamData was null or teamName is empty for a team "
            "mode");
    }
    return std::nullopt;
}

// Has to run before Register, while the newcomer is not yet in playerComponents; afterwards it
// would match itself and be disconnected too. The routines remove nobody until their wait is over,
// so the map does not change during this loop.
void ServerObjectManager::DisconnectDuplicatesOf(const PlayerAdmission& admission) {
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        if (!IsSamePerson(*player, admission)) continue;
        player->gameObject->StartCoroutine(
            DisconnectPlayerCoroutine(*player, DisconnectReason::Uninitialized, "Duplicate player"));
    }
}

ZandrelObject* ServerObjectManager::BuildPlayerObject(const PlayerAdmission& admission, ObjectType character,
                                                      std::uint16_t teamID) {
    // A player's object takes the actor number as its id and owns itself, unlike other objects,
    // whose ids come from GetNewServerObjectID. That lets code use one number for the actor, the
    // player and the object.
    CreateObjectEvent event;
    event.serverObjectID = static_cast<std::uint16_t>(admission.actorNumber);
    event.objectType = character;
    event.ownerID = event.serverObjectID;
    event.teamID = teamID;
    event.startSimulationTime = zandrelManager.serverTime;
    event.statistics = Data().GetAllStartStatsForObjectType(character);
    event.metaLevel = static_cast<std::uint8_t>(admission.metaLevel);
    ZandrelObject* object = CreateGameObjectFromData(event.serverObjectID, character, teamID, {}, 0, event);
    if (object && admission.isServerAIPlayer) {
        object->AddComponent<ServerPlayerAIComponent>().InitServerAIType(admission.serverAIType, Shared().simpleRNG);
    }
    return object;
}

// Everything that can refuse the player comes before the object enters the scene; from there on
// the method runs through to true. The later steps build on each other: Register makes the player
// known, EnterMatch gives it a state, and the sends then describe that state.
bool ServerObjectManager::CreatePlayerObject(const PlayerAdmission& request, const PlayerLoadout& loadout) {
    PlayerAdmission admission = request;
    admission.nickName = CutName(request.nickName);
    admission.teamName = CutName(request.teamName);
    // An overlong id is dropped and not cut, since a shortened one could equal somebody else's.
    // The player is then treated as one whom nobody vouches for.
    if (admission.userID.size() > MAX_NAME_BYTES) admission.userID.clear();
    if (!CanAdmit(admission, loadout.selectedCharacter)) return false;
    const std::optional<std::uint16_t> teamID = ChooseTeamFor(admission);
    if (!teamID) return false;
    ZandrelObject* object = BuildPlayerObject(admission, loadout.selectedCharacter, *teamID);
    // Register and EnterMatch use both parts without asking again.
    if (!object || !object->player || !object->networkHandler) return false;
    // Waits until the new object exists, so a refused attempt to return does not cost the player
    // the place it still has.
    DisconnectDuplicatesOf(admission);

    PlayerComponent& player = *object->player;
    zandrelManager.worldScene.Add(*object);
    // Comes before the placement on a team because Register clears the team name, and would wipe
    // one that was set earlier.
    Register(player, admission);
    if (zandrelManager.teamChooser) zandrelManager.teamChooser->PlaceOnTeam(player);
    EnterMatch(player, admission);
    // A bot has no client that needs to catch up.
    if (!player.isServerAIPlayer) SendPresentState(player, admission.forceSpectateMode);
    // With the present state a client begins anew, and would forget the wave.
    if (Shared().IsDefenseMode()) zandrelManager.defenseModeManager->NewPlayerAdded(player);
    // Has to follow Register, which resets the desired ability to UNINITIALIZED.
    if (Data().IsAbilityToChoose(loadout.selectedAbility)) {
        player.SetDesiredAbility(loadout.selectedAbility);
        player.AddDesiredAbilityIfPossible();
    }
    player.StoreAnonymousOrUnconfirmedPlayerDetails(player.nickName, player.userID, loadout.skinId,
                                                    loadout.selectedTombstone);
    IntroducePlayer(player);
    zandrelManager.matchRoom->AdjustWaitingTimeIfNecessary();
    return true;
}

// The object comes from a pool, so the personal fields are all written anew, including those that
// merely go back to empty. The map keeps a plain pointer, which RemovePlayerObject erases again.
void ServerObjectManager::Register(PlayerComponent& player, const PlayerAdmission& admission) {
    zandrelManager.playerComponents.Set(admission.actorNumber, &player);
    player.nickName = admission.nickName;
    player.actorNumber = admission.actorNumber;
    player.userID = admission.userID;
    player.teamName.clear();
    player.clientSerializationVersion = admission.clientGameVersion;
    player.isServerAIPlayer = admission.isServerAIPlayer;
    player.desiredAbilityType = AbilityType::UNINITIALIZED;
    player.gameObject->networkHandler->sharedAbilityHandler->isAI = admission.isServerAIPlayer;
}

void ServerObjectManager::EnterMatch(PlayerComponent& player, const PlayerAdmission& admission) {
    SharedGameManager& shared = Shared();
    const auto id = static_cast<std::uint16_t>(player.actorNumber);
    // Only people are given a connection, a time measurement and an entry in the match data.
    // RemovePlayerObject undoes the first two.
    if (!player.isServerAIPlayer) {
        zandrelManager.networkManager->AddPlayer(player.actorNumber);
        shared.sharedMeasureTimeManager->AddServerObjectIDToMeasure(id);
        player.gameObject->networkHandler->InformPlayerIfNecessary(id, true);
        zandrelManager.matchReports->matchData.AddPlayer({player.userID, player.nickName});
    }
    shared.AddPlayer(id, *player.sharedPlayerComponent);
    player.AfterSpawn(admission.forceSpectateMode);
    // The choice between picking a spawn and spawning at once matters only for those who play; a
    // spectator gets SPECTATING in either case.
    const PlayerState playing = shared.ShouldChooseSpawn() ? PlayerState::CHOOSING_SPAWN : PlayerState::SPAWNING;
    player.ChangePlayerGameStateAndMode(shared.currentGameMode, shared.currentGameState, true, true, false,
                                        admission.forceSpectateMode ? PlayerState::SPECTATING : playing);
    if (player.nickName == DEMO_PLAYER) player.EnterDemoMode();
}

// What has happened before the player came, in the order in which its client must hear it.
void ServerObjectManager::SendPresentState(PlayerComponent& player, bool forceSpectateMode) {
    const SharedGameManager& shared = Shared();
    // In other states there is nothing to catch up on.
    if (!shared.IsPlayingOrWaiting()) return;
    ServerNetworkHandler& queues = *player.serverNetworkHandler;
    queues.AddServerToClientUpdateEventToUnacknowledgedList(zandrelManager.GetCurrentChangeGameStateEvent());
    // The extents in force go out first and the coming ones second. Either may be missing, and is
    // then left out.
    for (const bool next : {false, true}) {
        if (const auto event = shared.mapPoisonManager->GenerateServerToClientMapPoisonExtents(next)) {
            queues.AddServerToClientUpdateEventToUnacknowledgedList(*event);
        }
    }
    if (forceSpectateMode) {
        player.SetSpectatorMode();
        player.SendChangePlayerStateEventToAllPlayers();
        // Counts only those who get past the test of the state at the top.
        ++zandrelManager.matchReports->numSpectatorsJoinedDuringPlaying;
    }
    // The deletions carry the present time, not the time at which each map object went.
    for (const std::uint16_t id : zandrelManager.deletedMapObjects) {
        queues.AddServerToClientUpdateEventToUnacknowledgedList(
            DeleteObjectEvent{.serverObjectID = id, .endSimulationTime = zandrelManager.serverTime});
    }
}

/// Whoever comes late reads the same names in the results.
void ServerObjectManager::IntroduceThoseWhoLeft(PlayerComponent& player) {
    // Each departed player is sent as a pair: first the data, from which the client learns the
    // name, then the deletion, so that nobody seems to be present.
    ServerNetworkHandler& queues = *player.serverNetworkHandler;
    for (const auto& [id, known] : thoseWhoLeft) {
        const bool hasPlace = Shared().sharedLeaderBoardManager->GetScoreForPlayerID(known.serverObjectID) != nullptr;
        // Those without a score appear in no results. A number in use again is skipped too: if
        // player 3 left and somebody else now holds 3, the deletion would hit the new one.
        if (!hasPlace || zandrelManager.GetPlayerComponent(id)) continue;
        queues.AddServerToClientUpdateEventToUnacknowledgedList(known);
        queues.AddServerToClientUpdateEventToUnacknowledgedList(
            DeleteObjectEvent{.serverObjectID = known.serverObjectID, .endSimulationTime = zandrelManager.serverTime});
    }
}

// Works in both directions: the newcomer's queue receives the others, then everybody receives the
// newcomer. It must run after Register and EnterMatch, because the data sent is the player's data
// at this moment.
void ServerObjectManager::IntroducePlayer(PlayerComponent& player) {
    ServerNetworkHandler& queues = *player.serverNetworkHandler;
    if (!player.isServerAIPlayer) IntroduceThoseWhoLeft(player);
    for (const auto& [actorNumber, other] : zandrelManager.playerComponents) {
        if (other == &player) continue;
        // Who only watches is on no list and starts no match.
        if (other->sharedPlayerComponent->IsSpectator()) {
            // The state goes ahead of the data, so the client already knows a spectator when the
            // name arrives.
            queues.AddServerToClientUpdateEventToUnacknowledgedList(other->GetCurrentChangePlayerStateEvent());
        }
        queues.AddServerToClientUpdateEventToUnacknowledgedList(other->GetCurrentSharedPlayerDataEvent());
    }
    zandrelManager.networkManager->SendEventToAllPlayers(player.GetCurrentSharedPlayerDataEvent());
    // Bots arrive without a join message. Stopping here also keeps a bot's arrival from setting
    // off another adjustment of the number of bots.
    if (player.isServerAIPlayer) return;

    zandrelManager.aiPlayerManager->EnsureCorrectNumberOfAIPlayers();
    // Without an id there is nobody to look up, except in offline mode, where the host is asked
    // all the same.
    if (!player.userID.empty() || zandrelManager.settings.offlineMode) {
        zandrelManager.host.StartGetPlayerDetailsForPlayer(player.actorNumber, player.userID);
    }
    // Read after the number of bots has been adjusted, so the boards reflect that change.
    const SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    if (const auto event = board.GenerateServerToClientLeaderBoardEvent(-1)) {
        queues.AddServerToClientUpdateEventToUnacknowledgedList(*event);
    }
    if (Shared().teamSize > 1 || Shared().HasRedAndBlueTeams()) {
        if (const auto event = board.GenerateServerToClientTeamLeaderBoardEvent()) {
            queues.AddServerToClientUpdateEventToUnacknowledgedList(*event);
        }
    }
    zandrelManager.networkManager->SendEventToAllPlayers(
        PlayerJoinEvent{.serverObjectID = static_cast<std::uint16_t>(player.actorNumber), .name = player.nickName});
}

// The first part needs a player under this number; the rest also runs without one, so that
// connections and per-player records of an actor who never entered are cleared as well.
void ServerObjectManager::RemovePlayerObject(int actorNumber, bool shouldNotAddOrRemoveServerAIPlayers) {
    const auto id = static_cast<std::uint16_t>(actorNumber);
    if (PlayerComponent* player = zandrelManager.GetPlayerComponent(actorNumber)) {
        // Taken first, while the player is still complete. IntroduceThoseWhoLeft sends it to
        // latecomers; a later departure under the same number replaces it.
        thoseWhoLeft.Set(actorNumber, player->GetCurrentSharedPlayerDataEvent());
        ReportLeavingPlayer(*player);
        zandrelManager.serverTeamManager->RemovePlayerFromTeam(*player, false);
        ZandrelObject& object = *player->gameObject;
        if (object.networkHandler) {
            // Sent before the object leaves the scene, while its network handler can still be
            // used.
            object.networkHandler->SendDeletionEvent(DeleteObjectEvent{.serverObjectID = object.serverObjectID,
                                                                       .endSimulationTime = zandrelManager.serverTime});
        }
        // The object itself lasts until the next step, which is why the player may still be used
        // below, after its entry in the map is gone.
        zandrelManager.worldScene.Remove(object);
        zandrelManager.playerComponents.Erase(actorNumber);
        Shared().RemovePlayer(id);
        player->EndMatchForThoseLeftBehind();
        // Where scores are ranks given on death, the row stays on the board, and it is this row
        // that lets IntroduceThoseWhoLeft still name the player.
        if (!Shared().ShouldScoresBePlayerRankOnDeath()) {
            const auto event = Shared().sharedLeaderBoardManager->RemovePlayer(id);
            if (event) zandrelManager.networkManager->SendEventToAllPlayers(*event);
        }
        // Matches the join message, which bots do not get either.
        if (!player->isServerAIPlayer) {
            zandrelManager.networkManager->SendEventToAllPlayers(
                PlayerLeaveEvent{.serverObjectID = id, .name = player->nickName});
        }
    }
    // Clears what each object remembers about this id, so that a later player with the same number
    // is informed from the start.
    for (const auto& [objectID, object] : zandrelManager.serverObjects) {
        if (object->networkHandler) object->networkHandler->ForgetPlayer(id);
    }
    zandrelManager.networkManager->RemovePlayer(actorNumber);
    Shared().sharedMeasureTimeManager->RemoveServerObjectIDToMeasure(id);
    // Gaps are filled with bots only before the match begins, and only if the caller allows it;
    // DisconnectPlayer does not.
    if (!shouldNotAddOrRemoveServerAIPlayers && Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS) {
        zandrelManager.aiPlayerManager->EnsureCorrectNumberOfAIPlayers();
    }
}

void ServerObjectManager::DisconnectPlayer(std::uint16_t playerID, const std::string& reason) {
    // The match lets go of the player first, and then the host drops the actor. No bots are added
    // or removed on this path.
    RemovePlayerObject(playerID, true);
    zandrelManager.host.RemoveActor(playerID, reason);
}

// The client has time to show why. Who leaves by itself meanwhile takes the routine along.
Routine ServerObjectManager::DisconnectPlayerCoroutine(PlayerComponent& player, DisconnectReason reason,
                                                       std::string reasonText) {
    // The client is told only the enumerated reason; the text goes to the host. It is taken by
    // value because the routine outlives the call: a reference to a temporary such as "Duplicate
    // player" would be dead after the wait.
    player.serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(DisconnectPlayerEvent{reason});
    // The reference to the player has to last through this wait, so the routine belongs on the
    // player's own object, where DisconnectDuplicatesOf starts it.
    co_await Seconds(SECONDS_UNTIL_DISCONNECT);
    DisconnectPlayer(static_cast<std::uint16_t>(player.actorNumber), reasonText);
}

}  // namespace zandrel
