#include "client/connection/GameServerManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/FirebaseManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "core/EventParameters.h"
#include "core/LoggerBase.h"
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

namespace zandrel {

namespace {

constexpr double LONGEST_SILENCE = 10;  // seconds, while something is sent

bool IsWanted(const std::string& reason) {
    return reason == "Normal" || reason == "DisconnectPeerCalled";
}

}  // namespace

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
    wish.region = "us";
    wish.maxPlayers = gameManager.desiredRoomMode == NetworkRoomMode::DEFENSE ? 4 : 50;
    wish.emptyRoomTtl = isPrivate ? 0 : 15000;
    wish.visible = !isPrivate;
    wish.properties.mode = gameManager.desiredRoomMode;
    wish.properties.teamSize = static_cast<std::uint8_t>(gameManager.teamSize);
    if (wish.properties.mode == NetworkRoomMode::DEFENSE) wish.properties.stageID = gameManager.desiredStageId;
    wish.properties.privateRoom = isPrivate;
    wish.properties.matchmakingTier = 1;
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
    connection.Connect(room.address);
}

void GameServerManager::OnConnected() {
    state = "joining_room";
    Report("connecting", {});
    const JoinRoomRequest request{properties, gameManager.DescribePlayer()};
    auto json = nlohmann::ordered_json::parse(ToJson(request));
    json["ticket"] = ticket;
    connection.SendReliably(json.dump());
}

void GameServerManager::OnMessage(std::span<const std::uint8_t> message) {
    lastReceivedTime = scene.time.now;
    updatesSentSinceLastResponse = 0;
    if (!inRoom) {
        if (!message.empty() && message.front() == '{') OnJoined(message);
        return;
    }
    ByteBuffer buffer = ByteBuffer::Wrap(message);
    gameManager.networkManager->SetNextServerUpdateToReceive(
        std::make_unique<ServerUpdate>(ServerUpdate::ReadFrom(buffer, GAME_VERSION)));
}

void GameServerManager::OnJoined(std::span<const std::uint8_t> message) {
    const auto response = FromJson<JoinRoomResponse>({reinterpret_cast<const char*>(message.data()), message.size()});
    if (!response.error.empty()) {
        Refuse(response.error);
        return;
    }
    Report("seconds_to_connect", EventParameters().Add("connection_time", scene.time.now - startConnectTime));
    inRoom = true;
    localPlayerID = response.playerID;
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
    connection.Disconnect();
}

void GameServerManager::Fail(const std::string& reason) {
    Log().Error("Error finding/connecting to room:\n{0}", reason);
    ++attempt;
    connection.Disconnect();
    gameManager.ChangeClientGameState(GameState::FAILED_TO_CONNECT, NetworkGameMode::UNINITIALIZED,
                                      NetworkGameState::NOT_CONNECTED);
}

// --- Out of it -------------------------------------------------------------------------------------------------------

void GameServerManager::LeaveRoomAndDisconnect() {
    ++attempt;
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
    const bool isConnecting = gameManager.gameState == GameState::ONLINE_CONNECTING;
    state = "disconnected";
    inRoom = false;
    localPlayerID = 0;
    Report(isWanted ? "normal_disconnect" : "unexpected_disconnect",
           EventParameters().Add("disconnection_reason", reason));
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
    WatchSilence();
}

/// A server that says nothing, though it is spoken to, is gone.
void GameServerManager::WatchSilence() {
    if (updatesSentSinceLastResponse > 1 && scene.time.now - lastReceivedTime > LONGEST_SILENCE) {
        connection.Disconnect("ServerUpdateTimeout");
    }
}

void GameServerManager::Report(const char* subCategory, EventParameters parameters) const {
    parameters.Add("connection_state_machine", state)
        .Add("connection_protocol", UDPConnection::PROTOCOL)
        .Add("connection_region", properties.region)
        .Add("connection_server", properties.address)
        .Add("team_size", std::int64_t{gameManager.teamSize});
    gameManager.customMetricsManager->LogEvent(std::string("connection/") + subCategory, parameters);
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
    gameManager.firebaseManager->CallRoomFunction(
        "CreateRoom", ToJson(wish), [this, onComplete = std::move(onComplete)](const HttpReply& reply) {
            const bool isCreated = reply.status == 200 && Guard(Log(), "CreatePrivateRoom failure: ", [&] {
                                       SetPrivateRoom(FromJson<RoomData>(reply.body));
                                   });
            onComplete(isCreated);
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
            const bool isFound = reply.status == 200 && Guard(Log(), "JoinPrivateRoom failure: ", [&] {
                                     SetPrivateRoom(FromJson<RoomData>(reply.body));
                                 });
            onComplete(isFound);
        });
}

void GameServerManager::SetPrivateRoom(const RoomData& room) {
    Shared().SetPrivateRoom(true, room.roomID, room.properties.creatorName, room.properties.mapFilename);
    Shared().spectateOption = room.properties.spectateOption;
    gameManager.desiredRoomMode = room.properties.mode;
    gameManager.teamSize = std::max<int>(1, room.properties.teamSize);
    gameManager.desiredStageId = room.properties.stageID;
    gameManager.desiredPrivateRoomCode = room.roomID;
}

void GameServerManager::ClearPrivateRoom() {
    Shared().SetPrivateRoom(false, "", "", "");
    gameManager.desiredPrivateRoomCode.clear();
}

}  // namespace zandrel
