// The course of a match: its world, its states, and what happens once a second.

#include <stdexcept>
#include <utility>

#include "ConfigData.pb.h"

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/ModeRules.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/match/SharedMeasureTimeManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/match/Airdrops.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/IRoomMode.h"
#include "simulation/match/ITeamChooser.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/RedVersusBlue.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/match/TimerEndCondition.h"
#include "simulation/match/WinConditions.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Sets a flag for as long as it lives, also when an exception ends the scope.
class FlagScope {
public:
    // The end of the scope sets false, not the former value. Scopes on the same flag must
    // therefore not be nested, or the inner one would clear it too early.
    explicit FlagScope(bool& guarded) : flag(guarded) { flag = true; }
    // A copy would clear the flag when it dies, while the first scope is still open.
    FlagScope(const FlagScope&) = delete;
    FlagScope& operator=(const FlagScope&) = delete;
    ~FlagScope() { flag = false; }

private:
    // Refers to the caller's flag, which has to outlive the scope.
    bool& flag;
};

// The states that get a newly placed map; a change to one of them goes through PrepareMap, and
// players may spawn in them.
bool HasMap(NetworkGameState state) {
    return state == NetworkGameState::WAITING_FOR_PLAYERS || state == NetworkGameState::PLAYING;
}

// Adds the ending screen, where players are still told of the change but no new map is placed.
// Shutdown is in neither group, because CleanUp empties everything then.
bool HasPlayers(NetworkGameState state) {
    return HasMap(state) || state == NetworkGameState::ENDING_SCREEN;
}

}  // namespace

// --- Setting up ----------------------------------------------------------------------------------------------------

void ZandrelManager::InitializeWorldState(NetworkRoomMode room, NetworkGameMode mode, NetworkGameState state) {
    SharedGameManager& shared = *sharedGameManager;
    // Taken out while its pointer is still good, before the scene and the maps are reset.
    RemoveGameModeObject();
    shared.InitializeWorldStateIfNecessary(room, mode, state, true, true);
    if (state == NetworkGameState::WAITING_FOR_PLAYERS && shared.IsModeEndTimeSet()) {
        // Shortens the wait but never lengthens it: with an end at 60, serverTime 0 and a longest
        // wait of 30, it ends at 30. A wait without an end time is left as it is.
        shared.modeEndTime = std::min(shared.modeEndTime, serverTime + longestWait);
    }
    worldScene.ResetState();
    deletedMapObjects.clear();
    serverObjects.Clear();
    playerComponents.Clear();
    // Comes before the map is placed, because it puts playersForModeChange back to 1; the first
    // map of a match is thus placed for one player.
    ForgetLastMatch();
    networkManager->ResetState();
    shared.sharedMeasureTimeManager->SetServerObjectID(0);
    aiPlayerManager->ResetState();

    // Clients place the same map: with the announced seed, for the announced number of players.
    shared.SetSeedForModeChange(shared.seedForModeChange);
    LoadTemplateForMode(progress.playersForModeChange);
    serverSpawnManager->InitializeServerSpawnManager();
    defenseModeManager->InitializeWorldState();

    // Without this, a manager set up a second time would have two loops running, and the work of
    // each second would be done twice.
    oneSecondCoroutine.Stop();
    oneSecondCoroutine = coroutineManager.StartCoroutine(RunEverySecond());
    serverTeamManager->Clear();
    // Comes last, since the maps of objects cleared above would otherwise lose it, and so that the
    // map and the spawn manager are ready when a configured mode enters its first state.
    CreateGameModeObject(mode);
}

void ZandrelManager::ForgetLastMatch() {
    // Also drops a change of state that was still queued.
    progress = {};
    matchRoom->ResetState();
    redVersusBlue->ResetState();
    winConditions->ResetState();
    matchReports->ResetState();
    airdrops->ResetState();
}

// What drives the mode listens to the match until its object leaves the scene.
void ZandrelManager::RemoveGameModeObject() {
    if (gameModeGameObject) worldScene.Remove(*gameModeGameObject);
    // The team chooser and the room mode are components of the removed object, so their pointers
    // must go with it. A null roomMode also puts the tables in charge until a new object is made.
    gameModeGameObject = nullptr;
    teamChooser = nullptr;
    roomMode = nullptr;
}

void ZandrelManager::CreateGameModeObject(NetworkGameMode mode) {
    // A configured room mode brings its own object type; otherwise the rules of the game mode name
    // it.
    const ObjectType type =
        roomModeConfigData ? roomModeConfigData->objectdata().objecttype() : GetObjectTypeForGameMode(mode);
    CreateObjectEvent event;
    event.serverObjectID = GetNewGameModeServerObjectID();
    event.objectType = type;
    event.teamID = SharedGameManager::NO_TEAM_ID;
    gameModeGameObject =
        objectManager->CreateGameObjectFromData(event.serverObjectID, type, event.teamID, {}, 0, event);
    if (!gameModeGameObject) {
        // There is no match without this object: the team chooser is taken from it next.
        throw std::runtime_error(Format("Could not create _gameModeGameObject of type {0}", NameOf(type)));
    }
    // Fetched before the object enters the scene, so that it is in place if the first state asks
    // for teams. roomMode is set after that, so a change of state made during Add is carried out
    // directly instead of being handed back to the mode.
    teamChooser = gameModeGameObject->GetComponent<ITeamChooser>();
    worldScene.Add(*gameModeGameObject);  // a configured mode enters its first state here
    roomMode = gameModeGameObject->GetComponent<IRoomMode>();
}

NetworkGameMode ZandrelManager::ChooseWaitingGame(NetworkRoomMode room) const {
    return RoomModeOf(room).waitingGame;
}

ObjectType ZandrelManager::GetObjectTypeForGameMode(NetworkGameMode mode) const {
    return RulesOf(mode).modeObject;
}

void ZandrelManager::LoadTemplateForMode(int numPlayers) {
    sharedGameManager->ChooseAndPlaceCastleTemplate(numPlayers);
    sharedGameManager->InitializeMapPoison();
}

// --- Once a second -------------------------------------------------------------------------------------------------

Routine ZandrelManager::RunEverySecond() {
    for (;;) {
        // The work comes before the wait, so a new routine does its first round without waiting a
        // second.
        Guard(Log(), "ZandrelManager RunEverySecond", [this] { DoOncePerSecond(); });
        co_await Seconds(1);
    }
}

void ZandrelManager::DoOncePerSecond() {
    // A configured mode looks after spawning, winning and its states by itself; without one, this
    // routine does so.
    if (!roomMode) {
        CheckForPlayersSpawning();
        winConditions->CheckForWinCondition();
    }
    SecondPassed.Raise();
    matchRoom->OneSecondUpdate();
    // Tested last, so that an end time set earlier in this round already counts.
    if (!roomMode && GameModeIsOver()) EnterNextState();
}

// Walks a table-run match through waiting, playing, ending screen and shutdown. The mode changes
// just once, from the waiting game to the desired one; the later steps keep it. In other states
// nothing happens.
void ZandrelManager::EnterNextState() {
    const SharedGameManager& shared = *sharedGameManager;
    const int numPlayers = static_cast<int>(playerComponents.Size());
    switch (shared.currentGameState) {
        case NetworkGameState::WAITING_FOR_PLAYERS:
            return ChangeGameModeAndGameStateImmediately(desiredGameMode, NetworkGameState::PLAYING, numPlayers, true);
        case NetworkGameState::PLAYING:
            return ChangeGameModeAndGameStateImmediately(shared.currentGameMode, NetworkGameState::ENDING_SCREEN,
                                                         numPlayers, true);
        case NetworkGameState::ENDING_SCREEN:
            return ChangeGameModeAndGameStateImmediately(shared.currentGameMode, NetworkGameState::SHUTDOWN, numPlayers,
                                                         true);
        default:
            return;
    }
}

bool ZandrelManager::GameModeIsOver() const {
    // The end itself still belongs to the mode: with an end at 120, it is over at 120.01 but not
    // at 120. Without an end time it is never over this way.
    return sharedGameManager->IsModeEndTimeSet() && serverTime > sharedGameManager->modeEndTime;
}

bool ZandrelManager::CanPickupLoot() const {
    const SharedGameManager& shared = *sharedGameManager;
    // With an end at 600 and a grace period of 5, loot can be taken before 595 and no longer from
    // then on. Without an end time it can be taken throughout.
    return !shared.IsModeEndTimeSet() ||
           serverTime < shared.modeEndTime - shared.gameData->endGameGracePeriodForMatchResult;
}

float ZandrelManager::GetModeElapsedTime() const {
    return serverTime - sharedGameManager->modeStartTime;
}

// The shared end time serves the countdown and GameModeIsOver; a configured mode may also have a
// timer in its current state object. Either lookup may find nothing, and then the shared time is
// all there is to move.
void ZandrelManager::SetModeEndTime(float endTime) {
    sharedGameManager->modeEndTime = endTime;
    const ZandrelObject* stateObject = roomMode ? roomMode->GetStateObject() : nullptr;
    auto* timer = stateObject ? stateObject->GetComponent<TimerEndCondition>() : nullptr;
    if (timer) timer->EndNotAfter(endTime);
}

void ZandrelManager::CheckForPlayersSpawning() {
    // Spawning stops as soon as the time is up, even if the state has not changed yet.
    if (!HasMap(sharedGameManager->currentGameState) || GameModeIsOver()) return;
    for (const auto& [actorNumber, player] : playerComponents)
        player->CheckForSpawnUpdates(false);
}

// --- Changes of mode and state -------------------------------------------------------------------------------------

void ZandrelManager::ChangeModeAndStateLater(NetworkGameMode mode, NetworkGameState state,
                                             int numPlayersForStateChange) {
    // Just notes the wish, so code in the middle of a scene update can ask for a change without
    // objects being removed around it.
    progress.queuedChange = {mode, state, numPlayersForStateChange};
}

void ZandrelManager::CheckForAndExecuteChangeModeAndState() {
    if (!progress.queuedChange) return;
    // Emptied before the change runs, which would otherwise find its own request still pending and
    // warn about it. A request made late in the change stays queued for the next fixed step.
    const QueuedChange change = *std::exchange(progress.queuedChange, std::nullopt);
    ChangeGameModeAndGameStateImmediately(change.mode, change.state, change.numPlayersForStateChange, true);
}

// Seed and number of players are what clients need to place the same map, so during a change this
// is built after both have been settled.
SetGameModeAndGameStateEvent ZandrelManager::GetCurrentChangeGameStateEvent() const {
    const SharedGameManager& shared = *sharedGameManager;
    return {.networkGameMode = shared.currentGameMode,
            .networkGameState = shared.currentGameState,
            .startTime = shared.modeStartTime,
            .endTime = shared.modeEndTime,
            .randomSeed = shared.seedForModeChange,
            .numPlayers = progress.playersForModeChange,
            .templateCRC = shared.templateAndServerIDCRC};
}

void ZandrelManager::ChangeGameModeAndGameStateImmediately(NetworkGameMode mode, NetworkGameState state,
                                                           int numPlayersForStateChange, bool useGameModeComponent) {
    // The mode object takes over the change and decides on the mode itself, so the mode argument
    // is dropped here. Passing false for useGameModeComponent skips this and carries out the
    // change below.
    if (useGameModeComponent && roomMode) return roomMode->SetGameModeState(state, numPlayersForStateChange);
    SharedGameManager& shared = *sharedGameManager;
    Log().Info("ChangeGameModeAndGameState newNetworkGameMode: {0} newNetworkGameState: {1}", NameOf(mode),
               NameOf(state));
    const FlagScope isChanging(changingState);
    // A match that ends by its clock is ended by its mode and by its timer in the same step.
    if (progress.queuedChange) {
        Log().Warn(
            "ZandrelManager ChangeGameModeAndGameStateImmediately changing state to: {0} called when "
            "_changeGameModeAndGameState was true",
            NameOf(state));
    }
    // An older request must not run in the next step and undo this change.
    progress.queuedChange.reset();
    // Read before ChangeSharedState overwrites the current state; a repeated change to the ending
    // screen is not counted as another finished round.
    const bool isEnding =
        state == NetworkGameState::ENDING_SCREEN && shared.currentGameState != NetworkGameState::ENDING_SCREEN;
    if (isEnding) matchReports->LogGameEvent("server_games_played", "server_round_finished");
    // The old objects go before the new map is placed, or they would be mixed with its own.
    if (HasPlayers(state)) ClearSceneFor(state);
    if (shared.isPrivateRoom && (state == NetworkGameState::PLAYING || state == NetworkGameState::ENDING_SCREEN)) {
        host.SendPrivateRoomState(shared.privateRoomCode, state);
    }
    ChangeSharedState(mode, state);
    // Zero means as many as are present: 0 with 12 players gives 12, while 20 stays 20. PrepareMap
    // places the map for this number, so it has to be set first.
    progress.playersForModeChange =
        static_cast<std::uint16_t>(numPlayersForStateChange != 0 ? numPlayersForStateChange : playerComponents.Size());
    if (HasMap(state)) PrepareMap();
    if (HasPlayers(state)) TellPlayersOfState(state);
    if (state == NetworkGameState::PLAYING) BeginPlay();
    if (shared.ShouldChooseSpawn()) {
        progress.numAIPlayersAtStartOfPlaying = GetCountOfAliveOrSpawningOrRespawningOrChoosingSpawnAIPlayers();
        progress.numHumanAndAIPlayersAtStartOfPlaying = static_cast<int>(playerComponents.Size());
    }
    if (state == NetworkGameState::SHUTDOWN) {
        // Goes before CleanUp, which removes the actors too but with another message. CleanUp also
        // stops the timer, so no further tick follows.
        host.RemoveAllActors("End of Game");
        CleanUp();
    }
}

// People stay, and so does what drives the mode; bots go at the end.
void ZandrelManager::ClearSceneFor(NetworkGameState state) {
    const GameData& data = *sharedGameManager->gameData;
    // Mode objects stay in any state. Players, bots included, stay for waiting and playing; for
    // the ending screen a player object stays if it has a player component that is not a bot. A
    // wall goes in all three cases.
    const auto stays = [&](const ZandrelObject& object) {
        if (data.IsGameModeType(object.objectType)) return true;
        if (!data.IsPlayerType(object.objectType)) return false;
        return state != NetworkGameState::ENDING_SCREEN || (object.player && !object.player->isServerAIPlayer);
    };
    for (const auto& [id, object] : serverObjects) {
        if (stays(*object)) continue;
        if (object->player) {
            objectManager->RemovePlayerObject(id, true);
        } else {
            objectManager->RemoveObjectFromScene(*object);
        }
        // Clearing a full map is long work, so the host gets a chance to do other things after
        // each removal.
        MayPause();
    }
    // Takes out what was marked before the check below, which would otherwise warn of objects that
    // were merely waiting to go.
    worldScene.RemoveObjectsMarkedForDeletion();
    for (const auto& [id, object] : serverObjects) {
        if (stays(*object)) continue;
        Log().Warn(
            "ZandrelManager ChangeGameModeAndGameState non-player object still in scene after change id: {0} "
            "type: {1}",
            id, NameOf(object->objectType));
    }
    if (state != NetworkGameState::ENDING_SCREEN) return;
    // Results are sent while the shared state is still that of the match just played, since
    // ChangeSharedState runs after this method.
    matchReports->SendAllPlayerMatchResultsIfNecessary();
    matchReports->SendMatchDataIfNecessary();
}

void ZandrelManager::ChangeSharedState(NetworkGameMode mode, NetworkGameState state) {
    SharedGameManager& shared = *sharedGameManager;
    const bool isWaiting = state == NetworkGameState::WAITING_FOR_PLAYERS;
    const float usualDuration = shared.gameData->GetStateDuration(state, mode);
    // At serverTime 5, with a usual wait of 60 and a longest wait of 30, the state ends at 35. A
    // private room's wait gets -1 in place of an end time, as it lasts until its creator starts
    // the match.
    const float duration = isWaiting ? std::min(usualDuration, longestWait) : usualDuration;
    const bool waitsForCreator = shared.isPrivateRoom && isWaiting;
    const float endTime = waitsForCreator ? -1 : serverTime + duration;
    // Logged before the change, while the old mode and state can still be read.
    Log().Info(
        "ChangeGameModeAndGameState old state: {0} old gamestate: {1}newNetworkGameMode: {2} new state: {3} "
        "modeStartTime: {4} modeEndTime: {5} timeForDesiredGameState: {6}",
        NameOf(shared.currentGameMode), NameOf(shared.currentGameState), NameOf(mode), NameOf(state), serverTime,
        endTime, duration);
    shared.ChangeGameModeAndGameState(mode, state, serverTime, endTime);
    // The order in which the client prepares its map, too.
    shared.InitializeItemBags();
    // PrepareMap places the next map with this seed, and the event for the players carries it, so
    // it must not change between the two.
    shared.SetSeedForModeChange(shared.NewSeedFromClock());
}

void ZandrelManager::PrepareMap() {
    networkManager->ForgetObjects();
    LoadTemplateForMode(progress.playersForModeChange);
    // These ids belong to the former map; late joiners would otherwise be told that objects of the
    // new one are gone.
    deletedMapObjects.clear();
    serverSpawnManager->ChangeGameStateOrMode();
    winConditions->ResetState();
}

void ZandrelManager::TellPlayersOfState(NetworkGameState state) {
    const SharedGameManager& shared = *sharedGameManager;
    // Built once, after the map has been placed, and shared by all players, so that they get the
    // same seed, times and number of players.
    const UpdateEvent change = GetCurrentChangeGameStateEvent();
    for (const auto& [actorNumber, player] : playerComponents) {
        Guard(Log(), "ZandrelManager TellPlayersOfState",
              [&, &player = *player] { TellPlayer(player, state, change); });
        MayPause();
    }
    if (!HasMap(state) || !(shared.ShouldChooseSpawn() || shared.HasRedAndBlueTeams())) return;
    // Needs a loop of its own: a player's state goes to everyone, and so has to follow the change
    // of state that the first loop queued for everyone.
    for (const auto& [actorNumber, player] : playerComponents)
        player->SendChangePlayerStateEventToAllPlayers();
}

void ZandrelManager::TellPlayer(PlayerComponent& player, NetworkGameState state, const UpdateEvent& change) {
    SharedGameManager& shared = *sharedGameManager;
    ServerNetworkHandler& queues = *player.serverNetworkHandler;
    // Queued first, so that what follows reaches the player after the change it belongs to.
    queues.ChangeGameStateAndMode(change);
    if (HasMap(state)) {
        const bool isPlaying = state == NetworkGameState::PLAYING;
        const bool isSpectator = player.sharedPlayerComponent->IsSpectator();
        // Spectators stay spectators. The others choose a spawn where the mode asks for it and
        // otherwise begin to spawn at once.
        const PlayerState present = shared.ShouldChooseSpawn() ? PlayerState::CHOOSING_SPAWN : PlayerState::SPAWNING;
        player.ChangePlayerGameStateAndMode(shared.currentGameMode, state, true, !isPlaying, !isPlaying,
                                            isSpectator ? PlayerState::SPECTATING : present);
        if (isPlaying) player.BeginMatchResult();
        // The board was emptied for the waiting area.
        if (!isPlaying && !isSpectator) {
            shared.sharedLeaderBoardManager->AddPlayerIfNecessary(static_cast<std::uint16_t>(player.actorNumber),
                                                                  player.gameObject->teamID);
        }
    }
    if (!shared.ShouldMapPoisonBeActive()) return;
    // There may be no zone to report, and then nothing is queued.
    if (const auto zone = shared.mapPoisonManager->GenerateServerToClientMapPoisonExtents(false)) {
        queues.AddServerToClientUpdateEventToUnacknowledgedList(*zone);
    }
}

void ZandrelManager::BeginPlay() {
    defenseModeManager->ChangeGameStateOrMode();
    // A closed room opens again if the mode lets players drop in; otherwise it stays as it is.
    if (matchRoom->IsClosed() && sharedGameManager->CanPlayersDropIn()) matchRoom->SetClosed(false);
    // Runs after TellPlayersOfState, so the scores follow the change to playing.
    networkManager->SendAllLeaderBoardScoresToPlayers();
    matchReports->LogGameEvent("server_games_played", "server_round_start");
}

}  // namespace zandrel
