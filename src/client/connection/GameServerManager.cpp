/*
 * Finds a room, opens a line to its server, joins, and then carries updates both ways. Connect
 * asks for a room, Enter opens the line, OnConnected sends the join request and OnJoinAnswer puts
 * the player in the room; a refusal ends in Fail or, for a private room in play, in
 * WaitForNextMatch. OnFrame drives polling, time limits and repeated attempts. The state text,
 * inRoom and the attempt number tie these steps together: giving up a line raises the number, so
 * late answers and events of the old one are recognised.
 */
#include "client/connection/GameServerManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/FirebaseManager.h"
#include "accounts/HttpCalls.h"
#include "client/account/ProgramNews.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/MatchMetrics.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/DeathUIManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/RoomCode.h"
#include "client/people/TeamStart.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "client/ui/UIManager.h"
#include "core/EventParameters.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "core/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "protocol/ByteBuffer.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"
#include "protocol/ServerUpdate.h"
#include "protocol/SpectateOption.h"
#include "protocol/events/DisconnectReason.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr double LONGEST_SILENCE = 10;  // seconds, while the server is spoken to
// WatchSilence warns past 1, 2, 3 and 4 seconds; after that its threshold stands at 5 and no more
// warnings are logged.
constexpr double LAST_WARNING = 4;
constexpr double SECONDS_BETWEEN_ATTEMPTS = 5;  // to get into a room where a match is on
// Serves both a player without a choice or a ping result and a listed server that names no region.
constexpr const char* USUAL_REGION = "us";

// Where a connection is, as it is reported.
constexpr const char* DISCONNECTED = "disconnected";
constexpr const char* FINDING_ROOM = "finding_room";
// The state in which OnFrame asks for a room again, once nextAttempt is reached.
constexpr const char* WAITING = "waiting_for_next_match";
constexpr const char* CONNECTING = "connecting_to_game_server";
constexpr const char* JOINING = "joining_room";
constexpr const char* FULLY_CONNECTED = "fully_connected";

// Any other text counts as a loss, which in a match makes OnDisconnected report a failed
// connection instead of returning to the lobby.
bool IsWanted(const std::string& reason) {
    return reason == "Normal" || reason == "DisconnectPeerCalled";
}

std::string NetworkOf(const Device& device) {
    switch (device.NetworkReachability()) {
        case Reachability::NOT_REACHABLE:
            return "NotReachable";
        case Reachability::CARRIER_DATA_NETWORK:
            return "ReachableViaCarrierDataNetwork";
        case Reachability::LOCAL_AREA_NETWORK:
            // Leaves the switch, so a value outside the enum is reported as a local network too.
            break;
    }
    return "ReachableViaLocalAreaNetwork";
}

}  // namespace

// The server is set directly and not through SetServer, so the hub's offline mode is read but not
// written back, and ServerChanged is not raised.
GameServerManager::GameServerManager()
    : connection(IConnection::Make(gameManager.programNews.transport, gameManager.services.addresses)),
      pings(gameManager.GetClock(), gameManager.programNews.transport, gameManager.services.addresses),
      selectedServer(gameManager.offlineMode ? GameServerName::OFFLINE : GameServerName::AUTO) {}

void GameServerManager::OnCreated() {
    subscriptions.push_back(connection->Connected.Subscribe([this] { OnConnected(); }));
    // Friends who play were watched until their end: the player was told that they come with the next match.
    subscriptions.push_back(gameManager.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState now, int) {
        const bool isOver = now == NetworkGameState::ENDING_SCREEN && gameManager.gameState == GameState::LOBBY;
        // Worked out anew at each change of the match state and merely noted: OnFrame clears it
        // and starts the new connection after the event has been handled.
        hasWatched = isOver && wantsToWatch && !gameManager.desiredPrivateRoomCode.empty();
    }));
    subscriptions.push_back(gameManager.networkManager->LocalPlayerStateChangedEvent.Subscribe([this](PlayerState now) {
        if (now == PlayerState::SPECTATING) OnWatching();
    }));
    subscriptions.push_back(
        connection->Disconnected.Subscribe([this](const std::string& reason) { OnDisconnected(reason); }));
    subscriptions.push_back(connection->Errored.Subscribe([this](const std::string& error) {
        Log().Error("connection error: {0}", error);
        LogConnectionEvent("photon_error", EventParameters().Add("error_reason", error), false);
    }));
    subscriptions.push_back(
        connection->MessageReceived.Subscribe([this](std::span<const std::uint8_t> message) { OnMessage(message); }));
    subscriptions.push_back(gameManager.GameStateChangedEvent.Subscribe([this](GameState now) {
        if (now == GameState::LOBBY && room.isGivenUp) ForgetPrivateRoom();
    }));
}

void GameServerManager::OnFrame() {
    // Comes before WatchSilence, so that whatever it delivers has renewed lastReceivedTime before
    // the silence is measured.
    connection->Poll();
    pings.Poll();
    WatchSilence();
    if (std::exchange(hasWatched, false)) gameManager.ConnectForPlay();
    // Where a team goes next is known when it goes. Who plays again in its room does not stay at home for a frame.
    if (room.isOfTeam && gameManager.gameState == GameState::LOBBY) ForgetPrivateRoom();
    if (state == WAITING && scene.time.now >= nextAttempt) {
        // Leaving WAITING first keeps the next frame from asking again while the answer is under
        // way. The attempt number stays, so that answer is still accepted.
        state = FINDING_ROOM;
        FindRoomAndConnect(attempt);
    }
}

// --- Into a match ----------------------------------------------------------------------------------------------------

ConnectionProperties GameServerManager::CreateConnectionProperties(bool isPrivate) const {
    ConnectionProperties wish;
    wish.appID = "drovan";
    wish.appVersion = GAME_VERSION;
    wish.numJoining = gameManager.people->teamStart->CountPresent();
    wish.region = GetRegion();
    wish.address = GetSelectedServerAddress();
    wish.maxPlayers = gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE ? 4 : 50;
    // A private room differs in three ways: it gets no time to live when empty, is not visible,
    // and has tier 1 in place of the player's own.
    wish.emptyRoomTtl = isPrivate ? 0 : 15000;
    wish.visible = !isPrivate;
    wish.properties.mode = gameManager.desiredRoomMode;
    wish.properties.teamSize = static_cast<std::uint8_t>(gameManager.teamSize);
    if (wish.properties.mode == NetworkRoomMode::DEFENSE) wish.properties.stageID = gameManager.desiredStageId;
    wish.properties.privateRoom = isPrivate;
    wish.properties.simplifiedControls = Shared().useSimplifiedControls;
    wish.properties.matchmakingTier = static_cast<std::uint8_t>(isPrivate ? 1 : gameManager.GetMatchmakingTier());
    return wish;
}

void GameServerManager::Connect() {
    // Raises the attempt number first, so an answer still on its way for an earlier search is
    // ignored.
    LeaveRoomAndDisconnect();
    wantsToWatch = false;
    std::string wanted = gameManager.people->teamStart->GetRoom();
    // The team's room comes first. The match that the player was dropped from is taken only
    // without one, and if the lobby still wants the same mode. It is forgotten either way, so it
    // is tried once.
    if (wanted.empty() && lost.mode == gameManager.lobbyUIManager->DesiredMode()) wanted = lost.roomID;
    lost = {};
    properties = CreateConnectionProperties(IsPrivateRoomCode(wanted));
    properties.roomID = wanted;
    state = FINDING_ROOM;
    startConnectTime = scene.time.now;
    LogConnectionEvent("connecting", {});
    FindRoomAndConnect(attempt);
}

void GameServerManager::FindRoomAndConnect(int attemptNumber) {
    if (selectedServer == GameServerName::LOCAL) {
        // A local server needs no search: the room id is made here, and the empty JSON object
        // yields an empty ticket in Enter.
        properties.roomID = NewGuid();
        return Enter(properties, "{}");
    }
    const auto answered = [this, attemptNumber](const HttpReply& reply) {
        // The player may have left or started again meanwhile. GiveUpLine has then raised the
        // number, say from 3 to 4, and this answer for 3 is dropped.
        if (attemptNumber != attempt) return;
        const bool isBusy = reply.status != 200 && reply.status != 404;
        // While the waiting dialog is open, an error such as 503 just puts off the next question
        // by five seconds. A 404 means that the room is gone, and goes on to Fail.
        if (isBusy && waitingDialog) return WaitForNextMatch();
        if (reply.status == 404 && !gameManager.desiredPrivateRoomCode.empty()) {
            ClearPrivateRoom();  // nobody has used it for a day
            gameManager.dialogManager->Tell("Lobby/PrivateGame", "Lobby/Dialog/ErrorPrivateRoomDoesNotExist");
        }
        if (reply.status != 200) {
            Fail("FindRoom, code: " + std::to_string(reply.status) + ", " + reply.error);
            return;
        }
        const bool isUnderstood = Guard(Log(), "GameServerManager.FindRoomAndConnect",
                                        [&] { Enter(FromJson<RoomData>(reply.body), reply.body); });
        if (!isUnderstood) Fail("no room in the answer");
    };
    gameManager.firebaseManager->CallRoomFunction("FindRoom", ToJson(properties), answered);
}

void GameServerManager::Enter(const RoomData& found, const std::string& answer) {
    ticket = nlohmann::json::parse(answer).value("ticket", "");
    // Whoever follows a team is out of its private room as soon as the owner is.
    const bool isNew = found.roomID != gameManager.desiredPrivateRoomCode;
    found.properties.privateRoom ? SetPrivateRoomData(found, answer) : LeavePrivateRoom();
    // Marks a private room that the player has followed a team into: it is new to them, and the
    // team is not theirs. OnFrame forgets such a room once the hub is in the lobby.
    if (found.properties.privateRoom && isNew && !gameManager.teamName.empty()) {
        room.isOfTeam = !gameManager.people->allianceManager->IsOwner(AllianceType::TEAM);
    }
    Shared().teamSize = TeamSizeIn(Shared(), found.properties.mode, found.properties.teamSize);
    properties.roomID = found.roomID;
    properties.creationTime = found.creationTime;
    state = CONNECTING;
    LogConnectionEvent("connecting", {});
    // Silence is counted from here; otherwise the time since the last match could already exceed
    // ten seconds, and WatchSilence would give up at once.
    lastReceivedTime = scene.time.now;
    // Ties the line to this attempt before it is opened; with an older number its events would
    // count as those of a given-up line.
    attemptOfLine = attempt;
    connection->Connect(found.address);
}

void GameServerManager::OnConnected() {
    if (IsLineGivenUp()) return;
    Log().Warn("Joining room {0}", properties.roomID);
    state = JOINING;
    LogConnectionEvent("connecting", {});
    lastReceivedTime = scene.time.now;
    const JoinRoomRequest request{properties, gameManager.DescribePlayer()};
    auto json = nlohmann::ordered_json::parse(ToJson(request));
    json["ticket"] = ticket;
    // Sent as false after the player has picked watching in the dialog. Connect resets the wish,
    // so a new connection starts by waiting.
    json["waitsForNext"] = !wantsToWatch;
    connection->SendReliably(json.dump());
}

void GameServerManager::OnMessage(std::span<const std::uint8_t> message) {
    if (IsLineGivenUp()) return;
    // Any message is a sign of life, even one that OnUpdate blocks on purpose, so simulated loss
    // from the server does not trip WatchSilence.
    lastReceivedTime = scene.time.now;
    updatesSentSinceLastResponse = 0;
    // Until the join is answered, messages that do not start like a JSON object are ignored. In
    // the room, whatever comes is read as a binary update.
    if (inRoom) {
        OnUpdate(message);
    } else if (!message.empty() && message.front() == '{') {
        OnJoinAnswer(message);
    }
}

void GameServerManager::OnUpdate(std::span<const std::uint8_t> message) {
    if (chance.Chance(blockServerUpdateChance)) return;
    Guard(Log(), "GameServerManager.OnUpdate", [&] {
        ByteBuffer buffer = ByteBuffer::Wrap(message);
        auto update = std::make_unique<ServerUpdate>(ServerUpdate::ReadFrom(buffer, GAME_VERSION));
        const std::uint32_t acknowledged = update->ackClientToServerEventIndex;
        // A refused update counts as dropped if it confirms more than the last one taken: with 40
        // taken, a refused 42 counts and a refused 39 does not.
        if (gameManager.networkManager->SetNextServerUpdateToReceive(std::move(update))) {
            lastServerUpdateAckIndex = acknowledged;
        } else if (acknowledged > lastServerUpdateAckIndex) {
            ++serverUpdatesDropped;
        }
    });
}

void GameServerManager::OnJoinAnswer(std::span<const std::uint8_t> message) {
    JoinRoomResponse response;
    const bool isUnderstood = Guard(Log(), "GameServerManager.OnJoinAnswer", [&] {
        response = FromJson<JoinRoomResponse>({reinterpret_cast<const char*>(message.data()), message.size()});
    });
    if (!isUnderstood) return Fail("The answer to the join request cannot be read");
    if (!response.error.empty()) return HandleJoinError(response.error);
    // Logged while the state still says joining_room; the connecting event further down carries
    // fully_connected.
    LogConnectionEvent("seconds_to_connect",
                       EventParameters().Add("connection_time", scene.time.now - startConnectTime));
    EndWaiting();
    inRoom = true;
    lastServerUpdateAckIndex = 0;
    localPlayerID = response.playerID;
    // At zero, WatchSilence would return early and not notice a server that goes silent before the
    // client has sent its first update.
    updatesSentSinceLastResponse = 1;  // the match itself is to follow
    state = FULLY_CONNECTED;
    LogConnectionEvent("connecting", {});
    gameManager.OnFullyConnectedToServer();
}

/// The last word of a refusal is the version that the server wants.
void GameServerManager::HandleJoinError(const std::string& error) {
    Log().Warn("GameServerManager may not join: {0}", error);
    // A closed private room means waiting, not failing. Without a private room code the same
    // refusal goes on to Fail.
    if (error == "roomClosed" && !gameManager.desiredPrivateRoomCode.empty()) return WaitForNextMatch();
    // In "gameVersion 57" the last space is at 11, so the text from 12 on gives 57. Without a
    // space, rfind returns npos, which plus one is 0, and the whole text is tried; what is no
    // number becomes 0 below.
    const std::string_view wanted = std::string_view(error).substr(error.rfind(' ') + 1);
    ClientConfigManager& rules = *gameManager.configManager;
    if (error.starts_with("gameVersion")) {
        rules.ShowUpdateRequired(ParseNumber<int>(wanted).value_or(0));
    } else if (error.starts_with("configuration")) {
        rules.ShowConfigurationVersionRestart(ParseNumber<std::uint32_t>(wanted).value_or(0));
    }
    Fail(error);
}

void GameServerManager::Fail(const std::string& reason) {
    Log().Error("Error finding/connecting to room:\n{0}", reason);
    // Judged before the hub's state changes below. The room is kept with the wanted mode, so that
    // the next Connect can bring the player back while others may still drop in.
    const bool isOpen = IsOnlineMatch(gameManager.gameState) && Shared().CanPlayersDropIn();
    if (isOpen) lost = {properties.roomID, gameManager.lobbyUIManager->DesiredMode()};
    LeaveRoomAndDisconnect();
    gameManager.ChangeClientGameState(GameState::FAILED_TO_CONNECT, NetworkGameMode::UNINITIALIZED,
                                      NetworkGameState::NOT_CONNECTED);
}

// --- Out of it -------------------------------------------------------------------------------------------------------

/// Friends play in the private room. Whoever comes meanwhile is in its next waiting area as soon as there is one.
void GameServerManager::WaitForNextMatch() {
    // Gives up the line but not the dialog, which LeaveRoomAndDisconnect would close; a repeated
    // refusal keeps the open one and just sets a new time.
    GiveUpLine();
    state = WAITING;
    nextAttempt = scene.time.now + SECONDS_BETWEEN_ATTEMPTS;
    if (waitingDialog) return;
    const bool mayWatch = !wantsToWatch && Shared().CanUseFollowNextPlayer(OwnsPrivateRoom());
    const auto answered = [this](DialogUI& dialog) {
        if (!dialog.button1Pressed) return;
        wantsToWatch = true;
        // Zero lets OnFrame ask again in the next frame instead of after the rest of the five
        // seconds.
        nextAttempt = 0;
    };
    const auto closed = [this](DialogUI&) {
        // There are three ways to get here: EndWaiting has emptied waitingDialog, the player has
        // chosen to watch, or they want out. The last alone leaves the game, so the answer must be
        // heard before the closing.
        const bool isOver = !waitingDialog || wantsToWatch;
        waitingDialog = {};
        if (!isOver) gameManager.LeaveGame();
    };
    DialogUI::Label watch;
    if (mayWatch) watch = Translate(object, "InGame/PrivateRoom/Watch");
    DialogUI& dialog = gameManager.dialogManager->ShowThreeButton(
        Translate(object, "InGame/PrivateRoom/MatchIsOnTitle"),
        Translate(object, "InGame/PrivateRoom/MatchIsOnMessage"), watch, Translate(object, "Generic/Lobby"),
        std::nullopt, false, answered, closed);
    waitingDialog = Ref<DialogUI>(&dialog);
}

/// Whoever comes to a defense that is full was not asked, and goes on with the next match all the same.
void GameServerManager::OnWatching() {
    const bool isFull = Shared().isPrivateRoom && gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE;
    // For a private defense the exchange sets the wish, so the end of the match leads on to the
    // next one. If it was set before, the player has asked to watch and needs no dialog.
    if (!isFull || std::exchange(wantsToWatch, true)) return;
    const std::string mode = gameManager.localizationManager->MakeModeNameLocId(NetworkRoomMode::DEFENSE, 0);
    SceneObject& dialog = gameManager.dialogManager->ShowOneButton(
        Translate(object, mode), Translate(object, "InGame/PrivateRoom/OthersPlay"), Translate(object, "Generic/OK"));
    watchingDialog = Ref<DialogContent>(&dialog.Get<DialogContent>());
}

void GameServerManager::EndWaiting() {
    // Emptied before Close, because the dialog's closing callback takes a waitingDialog that is
    // still set as the player's wish to leave the game.
    const Ref<DialogUI> dialog = std::exchange(waitingDialog, {});
    if (dialog) dialog->Close();
    if (watchingDialog) watchingDialog->Close();
}

void GameServerManager::LeaveRoomAndDisconnect() {
    EndWaiting();
    GiveUpLine();
}

void GameServerManager::GiveUpLine() {
    // Raised before the line is cut, so a Disconnected event that follows is logged but cannot
    // change the state of the next attempt.
    ++attempt;
    state = DISCONNECTED;
    inRoom = false;
    localPlayerID = 0;
    connection->Disconnect();
}

void GameServerManager::LeaveRoomAndDisconnect(DisconnectReason reason) {
    const char* text = "Lobby/Dialog/ServerFailedToConnectMessage";
    if (reason == DisconnectReason::PrivateRoomInactivity) text = "Lobby/Dialog/PrivateRoomInactivity";
    if (reason == DisconnectReason::UnownedMetaItem) text = "Lobby/Dialog/UnownedMetaItem";
    // Uninitialized leaves without a dialog; a reason not named above gets the general message.
    if (reason != DisconnectReason::Uninitialized) {
        gameManager.dialogManager->Tell("Lobby/Dialog/ServerErrorTitle", text);
    }
    gameManager.LeaveGame();
    if (reason == DisconnectReason::PrivateRoomInactivity) ClearPrivateRoom();
}

void GameServerManager::OnDisconnected(const std::string& reason) {
    Log().Warn("Disconnected, reason: {0}", reason);
    const bool isWanted = IsWanted(reason);
    EventParameters parameters;
    parameters.Add("disconnection_reason", reason);
    if (serverUpdatesDropped > 0) {
        // Reported and reset in one step, so drops are not counted again at the next disconnect.
        parameters.Add("server_network_updates_dropped", std::int64_t{std::exchange(serverUpdatesDropped, 0)});
    }
    // Stands before the check for a given-up line, so those ends are logged too, and before the
    // state is reset, so the event tells how far the connection had come.
    LogConnectionEvent(isWanted ? "normal_disconnect" : "unexpected_disconnect", parameters);
    if (IsLineGivenUp()) return;

    state = DISCONNECTED;
    inRoom = false;
    localPlayerID = 0;
    const bool isConnecting = gameManager.gameState == GameState::ONLINE_CONNECTING;
    // People still read their results when the server closes the room.
    if (!IsOnlineMatch(gameManager.gameState) && !isConnecting) return;
    const UIManager& ui = *gameManager.uiManager;
    // While connecting, even an orderly end is a failure, as no match was reached. In a match it
    // leads to the lobby, unless the death panel is shown.
    if (isConnecting || !isWanted) {
        Fail(reason);
    } else if (!ui.inGameUIController->deathPanel->IsShownIn(ui.uiState)) {  // there they read how it went
        gameManager.matchMetrics->OnConnectionLost();
        gameManager.ChangeClientGameState(GameState::LOBBY, NetworkGameMode::UNINITIALIZED, Shared().currentGameState);
    }
}

// --- In the match ----------------------------------------------------------------------------------------------------

void GameServerManager::SendClientUpdate(std::span<const std::uint8_t> update) {
    // An update dropped on purpose is not counted as sent, so it does not by itself make
    // WatchSilence expect a response.
    if (!inRoom || chance.Chance(blockClientUpdateChance)) return;
    ++updatesSentSinceLastResponse;
    connection->Send(update);
}

int GameServerManager::MaxPacketSize() const {
    return connection->MaxPacketSize();
}

void GameServerManager::SetBlockServerUpdateChance(float share) {
    blockServerUpdateChance = std::clamp(share, 0.F, 1.F);
}

void GameServerManager::SetBlockClientUpdateChance(float share) {
    blockClientUpdateChance = std::clamp(share, 0.F, 1.F);
}

/// A server that says nothing, though it is spoken to, is gone.
void GameServerManager::WatchSilence() {
    const double silence = scene.time.now - lastReceivedTime;
    const bool isComing = state == CONNECTING || state == JOINING;
    // In these states inRoom is still false, so the checks below would not catch a server that
    // stays silent.
    if (isComing && silence > LONGEST_SILENCE) return Fail("The game server does not answer");
    if (!inRoom || !IsOnlineMatch(gameManager.gameState) || updatesSentSinceLastResponse == 0) return;
    // Warns at most once a frame: starting at 1, a silence of 2.5 seconds gives a warning now and
    // one in the next frame, and then the threshold of 3 waits for more.
    if (silence > errorThresholdSeconds && errorThresholdSeconds <= LAST_WARNING) {
        LogConnectionEvent(
            "show_connection_interrupted_error",
            EventParameters().Add("connection_updates_without_response", std::int64_t{updatesSentSinceLastResponse}));
        ++errorThresholdSeconds;
    }
    // The attempt number is left alone, unlike in GiveUpLine, so OnDisconnected treats the end as
    // a loss of the current line.
    if (silence > LONGEST_SILENCE) connection->Disconnect("ServerUpdateTimeout");
}

void GameServerManager::LogConnectionEvent(const char* subCategory, EventParameters parameters,
                                           bool forwardToFirebase) const {
    // Adds the shared fields to its own copy of the parameters. The state is read at the time of
    // the call, so it matters whether a caller changes it before or after logging.
    parameters.Add("connection_state_machine", state)
        .Add("connection_protocol", connection->Protocol())
        .Add("connection_region", properties.region)
        .Add("connection_server", properties.address)
        .Add("mobile_data", NetworkOf(gameManager.services.device))
        .Add("game_mode", NameOf(Shared().DesiredGameModeForRoomMode(gameManager.desiredRoomMode)))
        .Add("team_size", std::int64_t{gameManager.teamSize});
    gameManager.customMetricsManager->LogEvent(std::string("connection/") + subCategory, parameters, forwardToFirebase);
}

// --- Servers ---------------------------------------------------------------------------------------------------------

void GameServerManager::SetServer(GameServerName server) {
    gameManager.SetOfflineMode(server == GameServerName::OFFLINE);
    selectedServer = server;
    // Raised last, so a listener that asks for SelectedServer gets the new one.
    ServerChanged.Raise(server);
}

std::string GameServerManager::GetSelectedServerAddress() const {
    const std::string& domain = gameManager.programNews.gameServerDomain;
    if (selectedServer == GameServerName::LOCAL) return "localhost";
    // Relies on the order of GameServerName: a value below STAGING01 yields an empty address, as
    // does a missing domain. LOCAL is dealt with before, wherever it stands in that order.
    if (selectedServer < GameServerName::STAGING01 || domain.empty()) return "";
    return FoldCase(NameOf(selectedServer)) + "." + domain;
}

// --- Regions ---------------------------------------------------------------------------------------------------------

std::string GameServerManager::GetRegion() const {
    // The first that is not empty wins: the region fixed for this run, the stored preference, the
    // best by ping, and at last the usual one.
    if (!fixedRegion.empty()) return fixedRegion;
    const std::string preferred = gameManager.playerPrefsManager->GetPrefString(PlayerPrefKey::PHOTON_REGION);
    if (!preferred.empty()) return preferred;
    const std::string best = pings.BestRegion();
    return best.empty() ? USUAL_REGION : best;
}

void GameServerManager::SetRegion(const std::string& region, bool setPreference) {
    // An empty region lifts the fixed one, but a stored preference still applies unless
    // setPreference overwrites that as well.
    fixedRegion = region;
    if (setPreference) gameManager.playerPrefsManager->SetPrefString(PlayerPrefKey::PHOTON_REGION, region);
}

void GameServerManager::GetAndPingGameServers() {
    if (gameManager.offlineMode) return;
    gameManager.firebaseManager->CallRoomFunction("GetServers", "", [this](const HttpReply& reply) {
        // An answer with status 200 that cannot be read is logged as an error just like a failed
        // call.
        const bool isKnown = reply.status == 200 && Guard(Log(), "GetServers", [&] { ChooseServers(reply.body); });
        if (!isKnown) Log().Error("Error calling GetServers:\n{0} {1}", reply.status, reply.error);
    });
}

/// Any one of each region, in the order of the answer.
void GameServerManager::ChooseServers(const std::string& answer) {
    constexpr std::size_t MOST_REGIONS = 20;  // each is asked over a line of its own
    std::vector<std::string> regions;
    std::map<std::string, std::vector<std::string>> addresses;
    const auto reply = ReadJson(answer);
    for (const auto& listed : reply.at("servers")) {
        const std::string region = listed.value("region", USUAL_REGION);
        // The map sorts by name, so the order of the answer is kept separately: us, eu, us gives
        // the regions us and eu, with two addresses under us.
        if (!addresses.contains(region)) regions.push_back(region);
        // An entry without an address throws and ends the reading of the whole answer before any
        // ping, whereas a missing region falls back to the usual one.
        addresses[region].push_back(listed.at("address").get<std::string>());
    }
    // Cuts off the regions listed last: of 23, the final three are not pinged.
    if (regions.size() > MOST_REGIONS) regions.resize(MOST_REGIONS);
    Log().Warn("RefreshPingsAndSelectBestRegion: pinging");
    // Draws one address for each region. The lists drawn from are not empty, since a region is
    // noted together with its first address.
    Random draw(gameManager.services.matchSeed());
    std::vector<GameServerData> servers;
    for (const std::string& region : regions)
        servers.push_back({region, draw.Pick(addresses[region])});
    pings.RefreshPings(servers);
}

}  // namespace zandrel
