/*
 * Plays the part of a game client towards a backend. `BackendCaller` makes HTTP calls that wait
 * for their reply, and `TestPlayer` signs in with them, asks for a room and opens a UDP or
 * WebSocket connection to it. Once connected, the stored request is sent; the first message back
 * is the answer to it, and later ones are game updates, each of which is acknowledged. Nothing
 * arrives on these connections unless the test polls `udp` and `web`, and `Join` needs a `room`
 * from an earlier request.
 */
#pragma once

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <span>
#include <string>

#include "Configuration.pb.h"

#include "SharedRecordingLogger.h"
#include "WaitUntil.h"
#include "backend/Request.h"
#include "core/Arrivals.h"
#include "hosting/ResourceFolder.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"
#include "protocol/ServerUpdate.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DisconnectPlayerEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "system/net/HttpClient.h"
#include "system/net/UdpClient.h"
#include "system/net/WebSocketClient.h"

namespace zandrel {

/// What players' programs need to speak with a backend.
struct BackendCaller {
    // Blocks until the reply has been delivered. The HTTP status is put into the reply's own JSON
    // as "status", replacing a field of that name, so the body has to be a JSON object.
    Json Post(const std::string& path, const Json& body, const std::string& token = "") {
        std::optional<HttpReply> answer;
        http.Send({.method = HttpMethod::POST,
                   .url = address + path,
                   .headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer " + token}},
                   .body = body.dump()},
                  [&](const HttpReply& reply) { answer = reply; });
        // The callback runs within `Deliver` and writes to a local variable, so this function must
        // not return before it. If the wait ends without a reply, `value()` below throws.
        WaitUntil([&] { return answer.has_value(); }, [&] { arrivals.Deliver(); });
        Json reply = Json::parse(answer.value().body);
        reply["status"] = answer->status;
        return reply;
    }

    // The order of these members matters: `arrivals` uses the logger, `http` uses `arrivals`, and
    // `configuration` reads from `content`.
    const std::filesystem::path content = std::filesystem::path(BUILD_FOLDER) / "data/Resources";
    SharedRecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
    const ConfigurationManager configuration{*ResourceFolder(content).ReadConfiguration()};
    std::string address;
};

enum class Transport { UDP, WEB };

/// A player's program, as far as it finds and enters a match.
struct TestPlayer {
    // Signs in at once, so the backend must already have its address. The callbacks keep `this`,
    // so a player must stay where it was built.
    explicit TestPlayer(BackendCaller& caller) : backend(caller) {
        const Json session = backend.Post("/auth/signInAnonymously", Json::object());
        token = session["idToken"];
        uid = session["user"]["userID"];
        wish.appVersion = GAME_VERSION;
        wish.properties.mode = NetworkRoomMode::ROYALE_MODE;
        udp.Connected.Add([this] { Send(request); });
        udp.Disconnected.Add([this](UdpEnd) { isGone = true; });
        udp.Received.Add([this](std::span<const std::uint8_t> bytes) { Receive(bytes); });
        web.Opened.Add([this] { Send(request); });
        web.Closed.Add([this](int) { isGone = true; });
        web.Received.Add([this](std::span<const std::uint8_t> bytes) { Receive(bytes); });
    }

    Json AskForRoom(const std::string& function = "FindRoom") {
        room = backend.Post("/Function/" + function, Json::parse(ToJson(wish)), token);
        return room;
    }

    /// Into the room that was found, with the ticket that belongs to it or another one.
    void Join(Transport transport = Transport::UDP, const std::string& ticket = "-") {
        // Made before connecting, because the callback for an open connection sends whatever
        // `request` holds then. State, teams, reason and `lastEvent` outlive a new `Join`; a test
        // that enters a second match resets what it needs.
        request = RequestToJoin(ticket);
        response.reset();
        isGone = false;
        numUpdates = 0;
        const std::string address = room["address"];
        if (transport == Transport::WEB) return web.Open("ws://" + address);
        udp.Connect("127.0.0.1", static_cast<std::uint16_t>(std::stoi(address.substr(address.find(':') + 1))));
    }
    /// The first message of its connection.
    std::string RequestToJoin(const std::string& ticket = "-") const {
        JoinRoomRequest join;
        join.connectionProperties = wish;
        join.connectionProperties.roomID = room["roomID"];
        PlayerProperties& player = join.playerProperties;
        player.gameVersion = GAME_VERSION;
        player.desiredPlayerType = ObjectType::WIZARD;
        player.configurationVersion = backend.configuration.Configuration().version();
        player.configurationHash = backend.configuration.Configuration().hash32();
        player.desiredPlayerSkin = skin;
        player.teamName = teamName;
        player.chosenName = "Guest";
        Json text = Json::parse(ToJson(join));
        text["ticket"] = ticket == "-" ? room["ticket"] : Json(ticket);
        return text.dump();
    }

    void Send(const std::string& text) {
        const std::span bytes(reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
        // The transport is not remembered: whatever goes out takes UDP if that is connected, else
        // the WebSocket.
        udp.IsConnected() ? udp.SendReliably(bytes) : web.Send(bytes);
    }

    void Receive(std::span<const std::uint8_t> bytes) {
        // An empty `response` marks the first message since `Join`, which is JSON. Later messages
        // are binary updates.
        if (!response) {
            response = FromJson<JoinRoomResponse>(std::string(bytes.begin(), bytes.end()));
            return;
        }
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        const ServerUpdate update = ServerUpdate::ReadFrom(buffer, GAME_VERSION);
        ++numUpdates;
        ClientUpdate answer;
        // Set before the loop too, so that an update without events still repeats the last
        // acknowledgement.
        answer.ackServerToClientEventIndex = lastEvent;
        for (const UpdateEvent& event : update.updateEvents) {
            // The highest id counts, so an older event never takes the acknowledgement back: after
            // 3, the events 2 and 5 lead to 3 and then 5.
            answer.ackServerToClientEventIndex = lastEvent = std::max(lastEvent, event.eventID);
            if (const auto* change = event.As<SetGameModeAndGameStateEvent>()) state = change->networkGameState;
            if (const auto* created = event.As<CreateObjectEvent>()) teams[created->serverObjectID] = created->teamID;
            if (const auto* end = event.As<DisconnectPlayerEvent>()) reason = end->disconnectReason;
        }
        // The wish is repeated with the same event id in each answer until PLAYING is heard back,
        // as a single answer may get lost on UDP.
        if (wishToStart && state != NetworkGameState::PLAYING) {
            UpdateEvent start = SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::PLAYING};
            start.eventID = 1;
            answer.updateEvents = {start};
        }
        ByteBuffer out = ByteBuffer::Allocate(1024);
        answer.WriteTo(out, GAME_VERSION);
        udp.IsConnected() ? udp.Send(out.Written()) : web.Send(out.Written());
    }

    // Asks the backend anew at each call, so tests can repeat it until a match has been booked.
    Json Account() {
        const Json data{{"data", {{"isInitial", false}}}};
        return backend.Post("/GameFunction/LoadUserData", data, token)["result"]["data"];
    }

    BackendCaller& backend;
    std::string token;
    std::string uid;
    ConnectionProperties wish;
    Json room;
    std::uint8_t skin = 0;
    std::string teamName;
    std::string request;
    UdpClient udp;
    WebSocketClient web;
    std::optional<JoinRoomResponse> response;
    bool isGone = false;
    int numUpdates = 0;
    std::uint32_t lastEvent = 0;
    NetworkGameState state = NetworkGameState::UNINITIALIZED;
    // Tests look up a player's team with the `playerID` of its response.
    std::map<int, int> teams;  // by the ids of objects
    DisconnectReason reason = DisconnectReason::Uninitialized;
    bool wishToStart = false;
};

}  // namespace zandrel
