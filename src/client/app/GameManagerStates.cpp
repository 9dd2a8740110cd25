// Where the client is, and how it follows the modes and states that the server announces.

#include <algorithm>
#include <utility>

#include "accounts/FirebaseManager.h"
#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/MatchMetrics.h"
#include "client/arena/ActiveMapManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TileMapManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/effects/DecalManager.h"
#include "client/effects/PolishManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MinimapManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/Scaveno.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/scene/Scene.h"
#include "protocol/CastleTemplate.h"
#include "protocol/ServerUpdate.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Moves the client between lobby, connecting, match and ending screen. ChangeClientGameState
// carries out one such step and announces it. What the server says arrives by StartModeChange,
// whose routine ChangeMode lets ApplyModeChange build the map and then take the matching client
// step. ResetState stops both routines, modeChange and newsWatch, and clears the match; it runs on
// the way into the lobby, into a new match and after a failure. changingState is true while
// objects and map are being taken down or built.
constexpr double LONGEST_WAIT_FOR_NEWS = 10;

/// Shortly before the end of the match. Whoever plays reads the result afterwards; who only watches goes home then.
bool IsGoldCounted(const SharedGameManager& shared) {
    constexpr float UNTIL_ALL_IS_TOLD = 0.2F;
    // With an end at 300 s and a grace period of 5 s, counting is 295, and the answer turns true
    // after 295.2 s.
    const float counting = shared.modeEndTime - shared.gameData->endGameGracePeriodForMatchResult;
    // The end must be set: an end of -1, as a manual start leaves it, would put counting below
    // zero and make the last test true at once.
    return shared.currentGameState == NetworkGameState::PLAYING && shared.ShouldScoresBeGoldCarried() &&
           shared.IsModeEndTimeSet() && shared.GetServerTime() > counting + UNTIL_ALL_IS_TOLD;
}

}  // namespace

void GameManager::ChangeClientGameState(GameState newState, NetworkGameMode newMode, NetworkGameState newNetworkState) {
    SharedGameManager& shared = *sharedGameManager;
    // UNINITIALIZED means "keep the mode", for callers that know only the new state.
    if (newMode == NetworkGameMode::UNINITIALIZED) newMode = shared.currentGameMode;
    // A repeated call does nothing. The shared mode and state are compared but not written here;
    // ApplyModeChange has done that before it calls.
    if (newState == gameState && newMode == shared.currentGameMode && newNetworkState == shared.currentGameState) {
        return;
    }
    // gameState itself keeps the old value until the switch is done.
    const GameState oldState = gameState;
    SetOnlineStatusActivityFromGameState(newState);
    countdownTimerEnd = 0;
    polishManager->ClearAllSpawnedEffects();
    decalManager->ResetState();
    unappliedVelocityEvents.clear();

    switch (newState) {
        case GameState::LOBBY:
            EnterLobby();
            break;
        case GameState::OFFLINE_CONNECTING:
            StartOfflineMatch();
            break;
        case GameState::OFFLINE_WAITING_FOR_PLAYERS:
            SetModeTimes(newMode, newNetworkState);
            // A match that is started by hand has no end to its waiting, so the end just computed
            // is taken back.
            if (shared.RequiresManualStart(newMode)) shared.modeEndTime = -1;
            uiManager->ChangeUIState(UIState::WAITING_AREA);
            break;
        case GameState::ONLINE_WAITING_FOR_PLAYERS:
            uiManager->ChangeUIState(UIState::WAITING_AREA);
            break;
        case GameState::OFFLINE_PLAYING:
            // Offline the times come from the client's own clock. Online they stay as the server
            // gave them, and the rest is the same for both.
            SetModeTimes(newMode, newNetworkState);
            [[fallthrough]];
        case GameState::ONLINE_PLAYING:
            uiManager->ChangeUIState(shared.ShouldChooseSpawn() ? UIState::CHOOSING_SPAWN : UIState::PLAYING);
            break;
        case GameState::DEATH:
            // In a waiting game the state changes but the screen stays.
            if (!shared.IsWaitingGame()) uiManager->ChangeUIState(UIState::DEATH);
            break;
        case GameState::ENDING_SCREEN:
            // The screen that comes now may sound in place of the music.
            audioManager->SwitchMusic(MusicType::NONE);
            uiManager->ChangeUIState(UIState::ENDING_SCREEN);
            uiManager->ChangeOverlayState(OverlayState::ROUND_END);
            // Only a match on this machine has a local server to end, and the earlier state tells
            // which it was.
            if (oldState == GameState::OFFLINE_PLAYING) localServerManager->EndGame();
            objectManager->StartPreDeleteKnownObjects();
            break;
        case GameState::FAILED_TO_CONNECT:
            // The server ends before ResetState clears what belonged to its match.
            localServerManager->EndGame();
            ResetState();
            uiManager->ChangeUIState(UIState::FAILED_TO_CONNECT);
            uiManager->ChangeOverlayState(OverlayState::NONE);
            break;
        case GameState::ONLINE_CONNECTING:
            StartOnlineMatch();
            break;
        case GameState::SHUTDOWN:
            // An offline match has no room to leave.
            if (!offlineMode) gameServerManager->LeaveRoomAndDisconnect();
            break;
        case GameState::END_ROUND:
            break;
    }
    // Stored before the event, so that listeners reading gameState find the new one. It also
    // overwrites whatever a nested call from the switch might have stored.
    gameState = newState;
    GameStateChangedEvent.Raise(newState);
}

void GameManager::EnterLobby() {
    uiManager->KeepPicture();  // while the arena is still there
    newsWatch.Stop();
    // Both kinds of match are ended, whichever was running, so offlineMode needs no test and may
    // change below.
    localServerManager->EndGame();
    gameServerManager->LeaveRoomAndDisconnect();
    if (previousChoice || offlineModeBefore) {
        Log().Info(
            "GameManager ChangeClientGameState STARTING to leave training or alternate beta mode. offlineMode={0} "
            "teamSize={1} desiredNetworkGameMode={2}. previousOfflineMode={3} previousDesiredRoomMode={4} ",
            offlineMode, teamSize, NameOf(sharedGameManager->DesiredGameModeForRoomMode(desiredRoomMode)),
            offlineModeBefore.value_or(offlineMode),
            NameOf(previousChoice ? previousChoice->roomMode : desiredRoomMode));
    }
    // The argument is read before SetOfflineMode clears offlineModeBefore. Without a detour this
    // sets the present value again, which raises no event.
    SetOfflineMode(offlineModeBefore.value_or(offlineMode));
    // previousChoice is emptied first, so listeners to the mode change no longer find IsPractice
    // true because of it.
    if (const auto chosen = std::exchange(previousChoice, {})) SetDesiredModeInfo(*chosen);
    // Taken out before it runs, so the private room is put back once.
    if (const auto restore = std::exchange(restorePrivateRoom, {})) restore();
    sharedGameManager->ForceCastleTemplate("");
    localServerManager->ForceCastleTemplate("");
    ResetState();
    uiManager->ChangeUIState(UIState::LOBBY);
    uiManager->ChangeOverlayState(OverlayState::NONE);
}

void GameManager::StartOfflineMatch() {
    uiManager->ChangeUIState(UIState::CONNECTING);
    uiManager->ChangeOverlayState(OverlayState::LOADING);
    // Must come before the watch is started below, because ResetState stops newsWatch.
    ResetState();
    // Before StartGame, so that the local server and this side choose the map without the room.
    PutPrivateRoomAside();
    sharedGameManager->teamSize = TeamSizeIn(*sharedGameManager, desiredRoomMode, teamSize);
    const bool isStarted = Guard(Log(), "GameManager StartOfflineMatch", [this] {
        // The player is added to the dummies: 9 of them make a match of 10. The tutorial has the
        // player alone.
        localServerManager->StartGame(
            {.mode = desiredRoomMode,
             .numPlayers = desiredRoomMode == NetworkRoomMode::TUTORIAL ? 1 : numOfflineModeDummyPlayers + 1,
             .teamSize = teamSize,
             .stageID = desiredStageId,
             .hasRewards = hasOfflineRewards,
             .isForBeginners = isForBeginners});
    });
    if (isStarted) people->inGameChatManager->OnOfflineRoomJoined();
    // After a failed start the wait is 0 s. The failure isn't reported directly, because this runs
    // inside ChangeClientGameState, which would store OFFLINE_CONNECTING over it once the switch
    // is done.
    Start(GiveUpWithoutNews(isStarted ? LONGEST_WAIT_FOR_NEWS : 0), newsWatch);
}

/// The server of a match on this machine knows of no room, and both sides must choose the same map.
void GameManager::PutPrivateRoomAside() {
    SharedGameManager& shared = *sharedGameManager;
    // A second offline start before the lobby returns here and keeps the room that was put aside
    // the first time.
    if (!shared.isPrivateRoom) return;
    // Code, creator and map are copied, since the call below overwrites them. The manager is held
    // by reference and must outlive the function, which EnterLobby runs.
    restorePrivateRoom = [&shared, code = shared.privateRoomCode, creator = shared.privateRoomCreator,
                          map = shared.privateRoomMapFilename] { shared.SetPrivateRoom(true, code, creator, map); };
    shared.SetPrivateRoom(false, "", "", "");
}

/// Each match begins with the server's word about its mode. Without it there would be nothing but a waiting player.
Routine GameManager::GiveUpWithoutNews(double seconds) {
    co_await Seconds(seconds);
    // Whatever state has been announced counts as news, so in a match that goes well the routine
    // ends here without effect.
    if (sharedGameManager->currentGameState != NetworkGameState::UNINITIALIZED) co_return;
    Log().Error("GameManager heard nothing of its match for {0} s", seconds);
    // FAILED_TO_CONNECT ends the local server but leaves no room, so the room is left here.
    gameServerManager->LeaveRoomAndDisconnect();
    // Leads to ResetState, which stops newsWatch and with it this very routine. Keep it the last
    // step.
    ChangeClientGameState(GameState::FAILED_TO_CONNECT, NetworkGameMode::UNINITIALIZED,
                          NetworkGameState::NOT_CONNECTED);
}

/// What friends see beside the player's name.
void GameManager::SetOnlineStatusActivityFromGameState(GameState state) const {
    DatabaseChannels& channels = firebaseManager->Channels();
    const bool isHome = state == GameState::LOBBY || state == GameState::FAILED_TO_CONNECT;
    if (isHome) channels.SetOnlineStatusActivity(StatusActivity::Lobby);
    if (IsMatch(state)) channels.SetOnlineStatusActivity(StatusActivity::Playing);
    // A state that none of these tests names leaves the last activity standing.
    if (state == GameState::ENDING_SCREEN) channels.SetOnlineStatusActivity(StatusActivity::InMenus);
    if (state == GameState::OFFLINE_CONNECTING || state == GameState::ONLINE_CONNECTING) {
        channels.SetOnlineStatusActivity(StatusActivity::Loading);
    }
}

void GameManager::StartOnlineMatch() {
    newsWatch.Stop();  // of another match
    uiManager->ChangeUIState(UIState::CONNECTING);
    uiManager->ChangeOverlayState(OverlayState::LOADING);
    ResetState();
    // No watch begins here. OnFullyConnectedToServer starts it, so the time spent on connecting
    // doesn't count against the 10 s.
    gameServerManager->Connect();
}

void GameManager::OnFullyConnectedToServer() {
    metagameManager->previousMatchRoomID = gameServerManager->RoomID();
    people->inGameChatManager->OnRoomJoined(gameServerManager->RoomID(), gameServerManager->CreationTime());
    metagameManager->ForgetRecentlyMetPlayers();
    // The mode isn't known yet, so UNINITIALIZED leaves the current one in place.
    ChangeClientGameState(GameState::ONLINE_WAITING_FOR_PLAYERS, NetworkGameMode::UNINITIALIZED,
                          NetworkGameState::WAITING_FOR_PLAYERS);
    Start(GiveUpWithoutNews(LONGEST_WAIT_FOR_NEWS), newsWatch);
    FullyConnectedToServerEvent.Raise();
}

/// By the client's own clock, and not beyond what the server has just said.
void GameManager::SetModeTimes(NetworkGameMode mode, NetworkGameState state) {
    SharedGameManager& shared = *sharedGameManager;
    // At time 100 with a duration of 180 the usual end is 280. If the server has set 250, that
    // stays; if it has set 300, 280 is taken.
    const float usualEnd = smoothPredictionTime + shared.gameData->GetStateDuration(state, mode);
    shared.modeStartTime = smoothPredictionTime;
    shared.modeEndTime = shared.IsModeEndTimeSet() ? std::min(shared.modeEndTime, usualEnd) : usualEnd;
}

void GameManager::LeaveGame() {
    // Told first, while the match is still there; entering the lobby clears it.
    matchMetrics->OnMatchLeft();
    // Mode and state are passed unchanged, so only the client's state differs, and a call from the
    // lobby does nothing.
    ChangeClientGameState(GameState::LOBBY, sharedGameManager->currentGameMode, sharedGameManager->currentGameState);
}

// --- What the server announces ---------------------------------------------------------------------------------------

void GameManager::StartModeChange(const SetGameModeAndGameStateEvent& event) {
    if (runningChangeGameModeAndStateCoroutine) {
        Log().Warn(
            "ConsumeSetGameModeAndGameStateEvent runningChangeGameModeAndStateCoroutine was already true; the newer "
            "change is made instead");
    }
    // The newest announcement wins. A stopped routine doesn't get to clear its flag, so the flag
    // may still be true from it and is simply set again.
    modeChange.Stop();
    runningChangeGameModeAndStateCoroutine = true;
    // ChangeMode takes the event by value, because the routine lives on over several frames when
    // this reference may be gone.
    Start(ChangeMode(event), modeChange);
}

// Over several frames, so that each has something to show.
Routine GameManager::ChangeMode(SetGameModeAndGameStateEvent event) {
    constexpr double LONGEST_WAIT_FOR_MAP = 15;
    // Read now, because ApplyModeChange replaces it.
    const NetworkGameState before = sharedGameManager->currentGameState;
    // True when the server repeats the waiting state, for instance with new times. Then the arena
    // stays, and neither a loading picture nor a frame's delay is needed.
    const bool staysInWaitingArea = before == NetworkGameState::WAITING_FOR_PLAYERS && event.networkGameState == before;
    if (!staysInWaitingArea) {
        // The round-end picture, if it is already up, must not be covered by the loading one.
        if (event.networkGameState == NetworkGameState::ENDING_SCREEN &&
            uiManager->overlayState != OverlayState::ROUND_END) {
            uiManager->ChangeOverlayState(OverlayState::LOADING);
        }
        // Gives the loading picture a frame to appear before the heavy work below.
        co_await NextUpdate();
    }
    try {
        // May end in LeaveGame, whose ResetState stops modeChange, the routine that is running
        // here.
        ApplyModeChange(event);
    } catch (...) {
        // Otherwise the flag would stay true and the next change would be reported as overlapping.
        runningChangeGameModeAndStateCoroutine = false;
        throw;
    }
    co_await NextUpdate();
    runningChangeGameModeAndStateCoroutine = false;
    // An earlier change may still have been waiting for its map when this one took its place.
    if (staysInWaitingArea && uiManager->overlayState != OverlayState::LOADING) co_return;

    // In scene time: begun at 40 s, the wait ends at 55 s at the latest, and the picture is lifted
    // even if the map hasn't come.
    const double giveUp = scene.time.now + LONGEST_WAIT_FOR_MAP;
    const std::function<bool()> hasMap = [this, giveUp] {
        return tileMapManager->IsMapLoaded() || scene.time.now >= giveUp;
    };
    co_await Until(hasMap);
    // ROUND_END belongs to the ending screen and stays.
    if (uiManager->overlayState != OverlayState::ROUND_END) uiManager->ChangeOverlayState(OverlayState::NONE);
}

void GameManager::ApplyModeChange(const SetGameModeAndGameStateEvent& event) {
    SharedGameManager& shared = *sharedGameManager;
    const NetworkGameMode mode = event.networkGameMode;
    const NetworkGameState state = event.networkGameState;
    // Still waiting: mode and times are taken over, while map, objects and client state stay.
    // NetworkGameStateChangedEvent isn't raised for this.
    if (shared.currentGameState == NetworkGameState::WAITING_FOR_PLAYERS && state == shared.currentGameState) {
        shared.ChangeGameModeAndGameState(mode, state, event.startTime, event.endTime);
        return;
    }

    changingState = true;
    // Waiting area and match each have an arena of their own to build; the other states keep what
    // is there.
    const bool hasMap = state == NetworkGameState::WAITING_FOR_PLAYERS || state == NetworkGameState::PLAYING;
    if (hasMap) {
        polishManager->ResetShownWinner();
        objectManager->DeleteKnownObjects(false);
        // With the known objects deleted, more physics components than players means that
        // something of the old arena is left over.
        if (state == NetworkGameState::PLAYING && clientPhysicsComponents.Size() > allPlayersObjectIds.Size()) {
            Log().Warn(
                "GameManager ChangeGameModeAndGameState changing state to NetworkGameState.PLAYING and non players "
                "still around: BAD.");
        }
        shared.InitializeWorldStateIfNecessary(desiredRoomMode, mode, state, false, false);
    }
    // The shared state is new from here on, so SetUpMap and the step to the client state already
    // work with it.
    shared.ChangeGameModeAndGameState(mode, state, event.startTime, event.endTime);
    // Whoever was being followed, the view returns to the local player, or to nobody if there is
    // none.
    playerBeingFollowed = localPlayer;
    // SetUpMap runs only for the states with an arena; the others count as set up.
    const bool isSetUp = !hasMap || SetUpMap(event);
    // Cleared before the outcome is looked at, so that it doesn't stay true on the way out after a
    // failure.
    changingState = false;
    if (!isSetUp) {
        LeaveGame();
        // Told after LeaveGame, when the lobby has made its own changes to screen and overlay.
        dialogManager->Tell("Lobby/Dialog/ServerErrorTitle", "Lobby/Dialog/ServerFailedToConnectMessage");
        return;
    }

    if (hasMap) {
        const bool waits = state == NetworkGameState::WAITING_FOR_PLAYERS;
        const GameState offline = waits ? GameState::OFFLINE_WAITING_FOR_PLAYERS : GameState::OFFLINE_PLAYING;
        const GameState online = waits ? GameState::ONLINE_WAITING_FOR_PLAYERS : GameState::ONLINE_PLAYING;
        // For example, PLAYING in an offline match becomes OFFLINE_PLAYING, and
        // WAITING_FOR_PLAYERS online becomes ONLINE_WAITING_FOR_PLAYERS.
        ChangeClientGameState(offlineMode ? offline : online, mode, state);
    } else if (state == NetworkGameState::ENDING_SCREEN) {
        const bool watchedOnly = localPlayer && localPlayer->IsSpectator();
        if (watchedOnly) {
            Log().Warn(
                "GameManager.ChangeGameMode spectator skips end screen, newNetworkGameMode {0}, newNetworkGameState {1}",
                NameOf(mode), NameOf(state));
        }
        // A spectator has no result to read and goes straight to the lobby.
        ChangeClientGameState(watchedOnly ? GameState::LOBBY : GameState::ENDING_SCREEN, mode, state);
    } else if (state == NetworkGameState::SHUTDOWN) {
        // Whoever still reads the results keeps the screen and only leaves the room; from
        // elsewhere the player goes to the lobby.
        const bool readsResults = gameState == GameState::ENDING_SCREEN || gameState == GameState::SHUTDOWN;
        readsResults ? ChangeClientGameState(GameState::SHUTDOWN, mode, state) : LeaveGame();
    }
    NetworkGameStateChangedEvent.Raise(state, event.numPlayers);
}

bool GameManager::SetUpMap(const SetGameModeAndGameStateEvent& event) {
    SharedGameManager& shared = *sharedGameManager;
    // In the same order as on the server, or other things would lie on the map.
    shared.InitializeItemBags();
    // The server's seed must be set before the map is chosen and placed, because both sides have
    // to arrive at the same arena.
    shared.SetSeedForModeChange(event.randomSeed);
    shared.stageId = desiredStageId;
    tileMapManager->ResetState();
    const std::unique_ptr<CastleTemplate> map = shared.ChooseCastleTemplate(event.numPlayers);
    // False makes ApplyModeChange leave the match and tell the player.
    if (!map) {
        Log().Error("Couldn't get a CastleTemplate to start game in.");
        return false;
    }
    tileMapManager->AdoptTerrainSkin();
    decorationStatsThatCanBeUsedAsDisguise.Clear();
    // The grids take the new map's size before anything is placed on it.
    clientLightingManager->ChangeLightingGrid(map->width, map->height);
    if (useActiveMapManager) activeMapManager->InitializeMapGridIfNecessary(map->width, map->height);
    shared.PlacePrimaryCastleTemplate(*map, event.numPlayers);
    // Compares what was placed here with what the server placed. A difference is logged, but the
    // match goes on.
    if (shared.templateAndServerIDCRC != event.templateCRC) {
        Log().Error(
            "GameManager ChangeGameModeAndGameState templateCRCs are not equal.  templateCRC: {0} "
            "templateCRCAfterLoad: {1}",
            shared.templateAndServerIDCRC, event.templateCRC);
    }
    activeMapManager->ShowSurroundings();
    tileMapManager->RefreshAllTiles();
    minimapManager->arenaPicture.Forget();  // it shows the arena before
    minimapManager->PrepareBoxMinimap();
    minimapManager->ShowMiniMap();

    const bool isPlaying = event.networkGameState == NetworkGameState::PLAYING;
    shared.sharedLeaderBoardManager->ResetScoresToZero();
    if (shared.teamSize == 0) Log().Error("GameManager ChangeGameModeAndGameState teamSize is zero! Why?");
    // Whole teams only: 10 players in teams of 3 give 3. A size of 0 is divided as 1, so the error
    // logged above doesn't become a division by zero.
    shared.sharedLeaderBoardManager->numTeamsAtStartOfMatch = event.numPlayers / std::max(1, shared.teamSize);
    // The waiting area has its own count of players, which must not pass for that of the match.
    if (isPlaying) numPlayersAtStartOfPlayingState = event.numPlayers;
    // Spawn news from before the change must not count for the new choice of a place.
    if (isPlaying && shared.ShouldChooseSpawn()) networkManager->receivedFirstUpdateSpawnEventAfterModeChange = false;
    cameraManager->ResetOffsets();
    // The size comes from the shared grid, so this follows the placing of the map.
    clientMapPoisonManager->Initialize(shared.gridManager->GetGridWidth(), shared.gridManager->GetGridHeight());
    for (auto& [id, player] : allPlayersObjectIds)
        player->ChangeGameStateAndMode(event.networkGameMode, event.networkGameState);
    return true;
}

/// Once, when one side of a match between two camps has won.
void GameManager::AnnounceWinningCamp() {
    const SharedGameManager& shared = *sharedGameManager;
    // Outside of play the announcement is armed again for the next match.
    if (shared.currentGameState != NetworkGameState::PLAYING) isWinningCampAnnounced = false;
    const bool watchesOnly = localPlayer && localPlayer->IsSpectator();
    // Stands before the return below, because modes without goal damage have a winner to show as
    // well.
    if (watchesOnly && IsGoldCounted(shared)) polishManager->ShowWinnerIfNecessary();
    if (shared.currentGameState != NetworkGameState::PLAYING || !shared.TeamsScoreGoalDamage()) return;
    const std::uint16_t winner = shared.GetWinningTeam();
    // The exchange is reached only once there is a winner, so earlier calls don't use up the one
    // announcement.
    if (winner == SharedGameManager::NO_TEAM_ID || std::exchange(isWinningCampAnnounced, true)) return;
    // Without a local player there is nobody to have lost, and the title is that of victory.
    const bool hasWon = !localPlayer || metagameManager->GetTeamIDForPlayer(localPlayer->ServerObjectID()) == winner;
    std::string title = Translate(object, hasWon ? "RoundEnd/Victory" : "RoundEnd/Defeat");
    std::string line = Translate(object, "RoundEnd/MatchOver");
    // A spectator belongs to neither side and gets the winner's name instead of victory or defeat.
    if (watchesOnly) {
        title = Translate(object, "InGame/WinnersAnnouncedTitle");
        line = Translate(object, "InGame/WinnersAnnouncedMessage",
                         {{"winnerNames", shared.GetPredefinedTeamName(winner)}});
    }
    uiManager->inGameUIController->instructionPanel->Show(title, line, false, true);
}

// --- The end of a match ----------------------------------------------------------------------------------------------

void GameManager::StopModeChange() {
    modeChange.Stop();
    newsWatch.Stop();
    // The stopped routine can't clear this itself.
    runningChangeGameModeAndStateCoroutine = false;
}

void GameManager::ResetState() {
    // First, so that no routine goes on building a match that is being cleared.
    StopModeChange();
    people->inGameChatManager->OnRoomLeft();
    changingState = true;
    sharedGameManager->sharedLeaderBoardManager->ResetValues();
    // The connection's own state is cleared before CleanUp takes the objects away.
    if (localPlayer) localPlayer->serverNetworkHandler->ResetState();
    clientMapPoisonManager->Cleanup();
    minimapManager->ResetState();
    networkManager->SetNextServerUpdateToReceive(nullptr);
    // Sets changingState back to false at its end, so the steps after it run without that mark.
    CleanUp();
    metagameManager->ClearSharedPlayerData();
    objectManager->ClearSpectators();
}

void GameManager::CleanUp() {
    changingState = true;
    cameraManager->StopShaking();
    activeMapManager->Forget();
    objectManager->CleanUp();
    // Despawned before the match data is replaced below, since the loop goes through the handlers.
    for (auto& [id, handler] : OrderedMap(clientNetworkPositionHandlers))
        scaveno->Despawn(&handler->object);
    // Replaces the ClientMatch part of this object with a fresh one, so a field added there is
    // reset without further work. Fields declared in GameManager itself are untouched and need
    // their own reset.
    static_cast<ClientMatch&>(*this) = {};
    sharedGameManager->CleanUp();
    // Terrain and tiles go last, after the objects that stood on them.
    terrainManager->Clear();
    tileMapManager->ClearTileMaps();
    changingState = false;
}

}  // namespace zandrel
