#include "client/connection/GameServerManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/FirebaseManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "core/EventParameters.h"
#include "core/LoggerBase.h"
#include "core/Random.h"
#include "engine/scene/Scene.h"
#include "protocol/ByteBuffer.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"
#include "protocol/ServerUpdate.h"
#include "protocol/SpectateOption.h"
#include "protocol/events/DisconnectReason.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr double LONGEST_SILENCE = 10;  // seconds, while the server is spoken to
constexpr double LAST_WARNING = 4;
constexpr const char* USUAL_REGION = "us";

bool IsWanted(const std::string& reason) {
    return reason == "Normal" || reason == "DisconnectPeerCalled";
}

}  // namespace

GameServerManager::GameServerManager() : pings(gameManager.GetClock()) {}

void GameServerManager::OnCreated() {
    subscriptions.push_back(connection.Connected.Subscribe([this] { OnConnected(); }));
    subscriptions.push_back(
        connection.Disconnected.Subscribe([this](const std::string& reason) { OnDisconnected(reason); }));
    subscriptions.push_back(connection.Errored.Subscribe([this](const std::string& error) {
        Log().Error("connection error: {0}", error);
        Report("photon_error", EventParameters().Add("error_reason", error));
    }));
    subscriptions.push_back(
        connection.MessageReceived.Subscribe([this](std::span<const std::uint8_t> message) { OnMessage(message); }));
}

void GameServerManager::OnFrame() {
    connection.Poll();
    pings.Poll();
    WatchSilence();
}

// --- Into a match ----------------------------------------------------------------------------------------------------

ConnectionProperties GameServerManager::DescribeWish(bool isPrivate) const {
    ConnectionProperties wish;
    wish.appID = "drovan";
    wish.appVersion = GAME_VERSION;
    const AllianceManager& alliances = *People::Of(gameManager).allianceManager;
    const bool isFollower = !gameManager.teamName.empty() && !alliances.IsOwner(AllianceType::TEAM);
    if (isFollower) wish.roomID = alliances.GetOwnerRoomID(AllianceType::TEAM);
    if (wish.roomID.empty()) wish.roomID = gameManager.desiredPrivateRoomCode;
    wish.numJoining = alliances.GetCountOfMembersInAlliance(AllianceType::TEAM);
    wish.region = GetRegion();
    wish.maxPlayers = gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE ? 4 : 50;
    wish.emptyRoomTtl = isPrivate ? 0 : 15000;
    wish.visible = !isPrivate;
    wish.properties.mode = gameManager.desiredRoomMode;
    wish.properties.teamSize = static_cast<std::uint8_t>(gameManager.teamSize);
    if (wish.properties.mode == NetworkRoomMode::DEFENSE) wish.properties.stageID = gameManager.desiredStageId;
    wish.properties.privateRoom = isPrivate;
    wish.properties.matchmakingTier = static_cast<std::uint8_t>(isPrivate ? 1 : gameManager.GetMatchmakingTier());
    return wish;
}

void GameServerManager::Connect() {
    LeaveRoomAndDisconnect();
    properties = DescribeWish(!gameManager.desiredPrivateRoomCode.empty());
    state = "finding_room";
    startConnectTime = scene.time.now;
    Report("connecting", {});
    FindRoom(attempt);
}

void GameServerManager::FindRoom(int attemptNumber) {
    const auto answered = [this, attemptNumber](const HttpReply& reply) {
        if (attemptNumber != attempt) return;
        if (reply.status != 200) {
            Fail("FindRoom, code: " + std::to_string(reply.status) + ", " + reply.error + reply.body);
            return;
        }
        if (!Guard(Log(), "GameServerManager.FindRoom", [&] { Enter(reply.body); })) Fail("no room in the answer");
    };
    gameManager.firebaseManager->CallRoomFunction("FindRoom", ToJson(properties), answered);
}

void GameServerManager::Enter(const std::string& answer) {
    const auto room = FromJson<RoomData>(answer);
    ticket = nlohmann::json::parse(answer).value("ticket", "");
    if (room.properties.privateRoom) SetPrivateRoom(room);
    properties.roomID = room.roomID;
    properties.creationTime = room.creationTime;
    state = "connecting_to_game_server";
    Report("connecting", {});
    attemptOfLine = attempt;
    connection.Connect(room.address);
}

void GameServerManager::OnConnected() {
    if (IsLineGivenUp()) return;
    state = "joining_room";
    Report("connecting", {});
    const JoinRoomRequest request{properties, gameManager.DescribePlayer()};
    auto json = nlohmann::ordered_json::parse(ToJson(request));
    json["ticket"] = ticket;
    connection.SendReliably(json.dump());
}

void GameServerManager::OnMessage(std::span<const std::uint8_t> message) {
    if (IsLineGivenUp()) return;
    lastReceivedTime = scene.time.now;
    updatesSentSinceLastResponse = 0;
    if (inRoom) {
        OnUpdate(message);
    } else if (!message.empty() && message.front() == '{') {
        OnJoinAnswer(message);
    }
}

void GameServerManager::OnUpdate(std::span<const std::uint8_t> message) {
    Guard(Log(), "GameServerManager.OnUpdate", [&] {
        ByteBuffer buffer = ByteBuffer::Wrap(message);
        auto update = std::make_unique<ServerUpdate>(ServerUpdate::ReadFrom(buffer, GAME_VERSION));
        if (!gameManager.networkManager->SetNextServerUpdateToReceive(std::move(update))) ++serverUpdatesDropped;
    });
}

void GameServerManager::OnJoinAnswer(std::span<const std::uint8_t> message) {
    JoinRoomResponse response;
    const bool isUnderstood = Guard(Log(), "GameServerManager.OnJoinAnswer", [&] {
        response = FromJson<JoinRoomResponse>({reinterpret_cast<const char*>(message.data()), message.size()});
    });
    if (!isUnderstood) return Fail("The answer to the join request cannot be read");
    if (!response.error.empty()) return Refuse(response.error);
    Report("seconds_to_connect", EventParameters().Add("connection_time", scene.time.now - startConnectTime));
    inRoom = true;
    localPlayerID = response.playerID;
    updatesSentSinceLastResponse = 1;  // the match itself is to follow
    state = "fully_connected";
    Report("connecting", {});
    gameManager.OnFullyConnectedToServer();
}

void GameServerManager::Refuse(const std::string& error) {
    Log().Warn("GameServerManager may not join: {0}", error);
    auto& localization = scene.System<LumoLocalization>();
    const bool isOld = error.starts_with("gameVersion") || error.starts_with("configuration");
    gameManager.dialogManager->ShowOneButton(
        localization.GetTranslationText("Lobby/Dialog/ServerErrorTitle"),
        localization.GetTranslationText(isOld ? "Lobby/Dialog/UpdateRequired"
                                              : "Lobby/Dialog/ServerFailedToConnectMessage"),
        localization.GetTranslationText("Generic/OK"));
    Fail(error);
}

void GameServerManager::Fail(const std::string& reason) {
    Log().Error("Error finding/connecting to room:\n{0}", reason);
    LeaveRoomAndDisconnect();
    gameManager.ChangeClientGameState(GameState::FAILED_TO_CONNECT, NetworkGameMode::UNINITIALIZED,
                                      NetworkGameState::NOT_CONNECTED);
}

// --- Out of it -------------------------------------------------------------------------------------------------------

void GameServerManager::LeaveRoomAndDisconnect() {
    ++attempt;
    state = "disconnected";
    inRoom = false;
    localPlayerID = 0;
    connection.Disconnect();
}

void GameServerManager::LeaveRoomAndDisconnect(DisconnectReason reason) {
    auto& localization = scene.System<LumoLocalization>();
    const char* text = "Lobby/Dialog/ServerFailedToConnectMessage";
    if (reason == DisconnectReason::PrivateRoomInactivity) text = "Lobby/Dialog/PrivateRoomInactivity";
    if (reason == DisconnectReason::UnownedMetaItem) text = "Lobby/Dialog/UnownedMetaItem";
    if (reason != DisconnectReason::Uninitialized) {
        gameManager.dialogManager->ShowOneButton(localization.GetTranslationText("Lobby/Dialog/ServerErrorTitle"),
                                                 localization.GetTranslationText(text),
                                                 localization.GetTranslationText("Generic/OK"));
    }
    if (reason == DisconnectReason::PrivateRoomInactivity) ClearPrivateRoom();
    gameManager.LeaveGame();
}

void GameServerManager::OnDisconnected(const std::string& reason) {
    Log().Warn("Disconnected, reason: {0}", reason);
    const bool isWanted = IsWanted(reason);
    EventParameters parameters;
    parameters.Add("disconnection_reason", reason);
    if (serverUpdatesDropped > 0) {
        parameters.Add("server_network_updates_dropped", std::int64_t{std::exchange(serverUpdatesDropped, 0)});
    }
    Report(isWanted ? "normal_disconnect" : "unexpected_disconnect", parameters);
    if (IsLineGivenUp()) return;

    state = "disconnected";
    inRoom = false;
    localPlayerID = 0;
    const bool isConnecting = gameManager.gameState == GameState::ONLINE_CONNECTING;
    // People still read their results when the server closes the room.
    if (!IsOnlineMatch(gameManager.gameState) && !isConnecting) return;
    if (isConnecting || !isWanted) {
        Fail(reason);
    } else {
        gameManager.LeaveGame();
    }
}

// --- In the match ----------------------------------------------------------------------------------------------------

void GameServerManager::SendClientUpdate(std::span<const std::uint8_t> update) {
    ++updatesSentSinceLastResponse;
    connection.Send(update);
}

/// A server that says nothing, though it is spoken to, is gone.
void GameServerManager::WatchSilence() {
    if (!inRoom || updatesSentSinceLastResponse == 0) return;
    const double silence = scene.time.now - lastReceivedTime;
    if (silence > errorThresholdSeconds && errorThresholdSeconds <= LAST_WARNING) {
        Report("show_connection_interrupted_error", EventParameters().Add("connection_updates_without_response",
                                                                          std::int64_t{updatesSentSinceLastResponse}));
        ++errorThresholdSeconds;
    }
    if (silence > LONGEST_SILENCE) connection.Disconnect("ServerUpdateTimeout");
}

void GameServerManager::Report(const char* subCategory, EventParameters parameters) const {
    parameters.Add("connection_state_machine", state)
        .Add("connection_protocol", UDPConnection::PROTOCOL)
        .Add("connection_region", properties.region)
        .Add("connection_server", properties.address)
        .Add("game_mode", NameOf(Shared().DesiredGameModeForRoomMode(gameManager.desiredRoomMode)))
        .Add("team_size", std::int64_t{gameManager.teamSize});
    gameManager.customMetricsManager->LogEvent(std::string("connection/") + subCategory, parameters);
}

// --- Regions ---------------------------------------------------------------------------------------------------------

std::string GameServerManager::GetRegion() const {
    if (!fixedRegion.empty()) return fixedRegion;
    const std::string preferred = gameManager.playerPrefsManager->GetPrefString(PlayerPrefKey::PHOTON_REGION);
    if (!preferred.empty()) return preferred;
    const std::string best = pings.BestRegion();
    return best.empty() ? USUAL_REGION : best;
}

void GameServerManager::SetRegion(const std::string& region, bool setPreference) {
    fixedRegion = region;
    if (setPreference) gameManager.playerPrefsManager->SetPrefString(PlayerPrefKey::PHOTON_REGION, region);
}

void GameServerManager::GetAndPingGameServers() {
    if (gameManager.offlineMode) return;
    gameManager.firebaseManager->CallRoomFunction("GetServers", "", [this](const HttpReply& reply) {
        const bool isKnown = reply.status == 200 && Guard(Log(), "GetServers", [&] { ChooseServers(reply.body); });
        if (!isKnown) Log().Error("Error calling GetServers:\n{0}", reply.error + reply.body);
    });
}

/// Any one of each region.
void GameServerManager::ChooseServers(const std::string& answer) {
    std::vector<GameServerData> servers;
    const auto reply = nlohmann::json::parse(answer);
    for (const auto& listed : reply.at("servers"))
        servers.push_back({listed.value("region", USUAL_REGION), listed.at("address").get<std::string>()});
    Random(gameManager.services.matchSeed()).Shuffle(servers);
    std::stable_sort(servers.begin(), servers.end(),
                     [](const GameServerData& one, const GameServerData& other) { return one.region < other.region; });
    const auto isSameRegion = [](const GameServerData& one, const GameServerData& other) {
        return one.region == other.region;
    };
    servers.erase(std::unique(servers.begin(), servers.end(), isSameRegion), servers.end());
    pings.Measure(servers);
}

// --- Private rooms ---------------------------------------------------------------------------------------------------

void GameServerManager::CreatePrivateRoom(bool includeBots, SpectateOption spectateOption,
                                          const std::string& mapFilename, std::function<void(bool)> onComplete) {
    ConnectionProperties wish = DescribeWish(true);
    wish.roomID = "";  // the backend chooses the code
    wish.properties.creatorName = gameManager.GetPlayerNameForConnection();
    wish.properties.bots = includeBots;
    wish.properties.spectateOption = spectateOption;
    wish.properties.mapFilename = mapFilename;
    gameManager.firebaseManager->CallRoomFunction("CreateRoom", ToJson(wish),
                                                  [this, onComplete = std::move(onComplete)](const HttpReply& reply) {
                                                      onComplete(TakePrivateRoom(reply, "CreatePrivateRoom failure: "));
                                                  });
}

void GameServerManager::JoinPrivateRoom(const std::string& code, std::function<void(bool)> onComplete) {
    std::string plain;
    for (const char letter : code) {
        if (!std::isspace(static_cast<unsigned char>(letter))) {
            plain += static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
        }
    }
    const nlohmann::json question{{"roomID", plain}};
    gameManager.firebaseManager->CallRoomFunction(
        "GetRoomData", question.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace),
        [this, onComplete = std::move(onComplete)](const HttpReply& reply) {
            onComplete(TakePrivateRoom(reply, "JoinPrivateRoom failure: "));
        });
}

/// An answer that comes when the player has gone somewhere else already must not lead away from there.
bool GameServerManager::TakePrivateRoom(const HttpReply& reply, const char* place) {
    const GameState where = gameManager.gameState;
    if (reply.status != 200 || (where != GameState::LOBBY && where != GameState::FAILED_TO_CONNECT)) return false;
    return Guard(Log(), place, [&] { SetPrivateRoom(FromJson<RoomData>(reply.body)); });
}

void GameServerManager::SetPrivateRoom(const RoomData& room) {
    Shared().SetPrivateRoom(true, room.roomID, room.properties.creatorName, room.properties.mapFilename);
    Shared().spectateOption = room.properties.spectateOption;
    gameManager.desiredPrivateRoomCode = room.roomID;
    gameManager.lobbyUIManager->FollowMode({room.properties.mode, room.properties.teamSize, room.properties.stageID});
}

void GameServerManager::ClearPrivateRoom() {
    Shared().SetPrivateRoom(false, "", "", "");
    gameManager.desiredPrivateRoomCode.clear();
    gameManager.lobbyUIManager->ChoiceChanged.Raise();
}

}  // namespace zandrel
