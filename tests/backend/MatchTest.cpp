#include <gmock/gmock.h>

#include "Configuration.pb.h"

#include "SharedRecordingLogger.h"
#include "WaitUntil.h"
#include "backend/Backend.h"
#include "backend/Request.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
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
namespace {

/// A whole backend with its sockets, for which time passes in `Run` alone.
struct TestBackend {
    explicit TestBackend(bool opensForDevelopers = false) : isForDevelopers(opensForDevelopers) {}

    Json Post(const std::string& path, const Json& body, const std::string& token = "") {
        std::optional<HttpReply> answer;
        http.Send({.method = HttpMethod::POST,
                   .url = backend.Address() + path,
                   .headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer " + token}},
                   .body = body.dump()},
                  [&](const HttpReply& reply) { answer = reply; });
        WaitUntil([&] { return answer.has_value(); }, [&] { arrivals.Deliver(); });
        Json reply = Json::parse(answer.value().body);
        reply["status"] = answer->status;
        return reply;
    }

    const bool isForDevelopers;
    const std::filesystem::path content = std::filesystem::path(BUILD_FOLDER) / "data/Resources";
    ManualClock clock;
    SharedRecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
    Backend backend{
        {.resources = content, .port = 0, .takesFreePorts = true, .isForDevelopers = isForDevelopers}, clock, logger};
    const ConfigurationManager configuration{*ResourceFolder(content).ReadConfiguration(), logger};
};

enum class Transport { UDP, WEB };

/// A player's program, as far as it finds and enters a match.
struct TestPlayer {
    explicit TestPlayer(TestBackend& whole) : backend(whole) {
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
        request = text.dump();
        response.reset();
        isGone = false;
        numUpdates = 0;
        const std::string address = room["address"];
        if (transport == Transport::WEB) return web.Open("ws://" + address);
        udp.Connect("127.0.0.1", static_cast<std::uint16_t>(std::stoi(address.substr(address.find(':') + 1))));
    }

    void Send(const std::string& text) {
        const std::span bytes(reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
        udp.IsConnected() ? udp.SendReliably(bytes) : web.Send(bytes);
    }

    void Receive(std::span<const std::uint8_t> bytes) {
        if (!response) {
            response = FromJson<JoinRoomResponse>(std::string(bytes.begin(), bytes.end()));
            return;
        }
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        const ServerUpdate update = ServerUpdate::ReadFrom(buffer, GAME_VERSION);
        ++numUpdates;
        ClientUpdate answer;
        answer.ackServerToClientEventIndex = lastEvent;
        for (const UpdateEvent& event : update.updateEvents) {
            answer.ackServerToClientEventIndex = lastEvent = std::max(lastEvent, event.eventID);
            if (const auto* change = event.As<SetGameModeAndGameStateEvent>()) state = change->networkGameState;
            if (const auto* created = event.As<CreateObjectEvent>()) teams[created->serverObjectID] = created->teamID;
            if (const auto* end = event.As<DisconnectPlayerEvent>()) reason = end->disconnectReason;
        }
        if (wishToStart && state != NetworkGameState::PLAYING) {
            UpdateEvent start = SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::PLAYING};
            start.eventID = 1;
            answer.updateEvents = {start};
        }
        ByteBuffer out = ByteBuffer::Allocate(1024);
        answer.WriteTo(out, GAME_VERSION);
        udp.IsConnected() ? udp.Send(out.Written()) : web.Send(out.Written());
    }

    Json Account() {
        const Json data{{"data", {{"isInitial", false}}}};
        return backend.Post("/GameFunction/LoadUserData", data, token)["result"]["data"];
    }

    TestBackend& backend;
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
    std::map<int, int> teams;  // by the ids of objects
    DisconnectReason reason = DisconnectReason::Uninitialized;
    bool wishToStart = false;
};

/// Lets time pass until the condition holds.
template <class Condition>
bool Play(TestBackend& backend, const std::vector<TestPlayer*>& players, Condition condition) {
    return WaitUntil(condition, [&] {
        backend.clock.Advance(0.05);
        backend.backend.Step();
        for (TestPlayer* player : players) {
            player->udp.Poll();
            player->web.Poll();
        }
    });
}

TEST(MatchTest, TwoPlayersMeetOverBothTransports) {
    TestBackend backend;
    TestPlayer one(backend);
    TestPlayer other(backend);
    EXPECT_EQ(one.AskForRoom()["status"], 200) << one.room;
    EXPECT_EQ(other.AskForRoom()["roomID"], one.room["roomID"]);
    one.Join(Transport::UDP);
    other.Join(Transport::WEB);
    ASSERT_TRUE(Play(backend, {&one, &other}, [&] { return one.numUpdates > 20 && other.numUpdates > 20; }))
        << backend.logger.Text();
    EXPECT_EQ(one.response->error, "");
    EXPECT_NE(one.response->playerID, other.response->playerID);

    TestPlayer stranger(backend);
    stranger.wish.properties.mode = NetworkRoomMode::HOLD_THE_GOLD;
    EXPECT_NE(stranger.AskForRoom()["roomID"], one.room["roomID"]) << "another mode";
}

TEST(MatchTest, ATeamPlaysTogether) {
    TestBackend backend;
    TestPlayer owner(backend);
    TestPlayer guest(backend);
    TestPlayer stranger(backend);
    const auto call = [&](const TestPlayer& player, const std::string& function, Json data) {
        data.update({{"allianceType", 0}, {"memberInformation", Json::object()}, {"lobby", Json::object()}});
        return backend.Post("/GameFunction/" + function, {{"data", data}}, player.token)["result"]["data"];
    };
    const std::string code = call(owner, "AllianceCreate", Json::object())["allianceDoc"]["allianceName"];
    call(guest, "AllianceJoin", {{"allianceName", code}});
    for (TestPlayer* player : {&owner, &guest, &stranger}) {
        player->wish.properties.teamSize = 2;
        player->wish.numJoining = 2;
        player->teamName = code;
        player->AskForRoom();
        EXPECT_EQ(player->room["roomID"], owner.room["roomID"]) << player->room;
        player->Join();
        ASSERT_TRUE(Play(backend, {&owner, &guest, &stranger}, [&] { return player->numUpdates > 0; }));
    }
    const auto teamOf = [](TestPlayer& player) { return player.teams[player.response->playerID]; };
    ASSERT_TRUE(Play(backend, {&owner, &guest, &stranger},
                     [&] { return teamOf(owner) != 0 && teamOf(guest) != 0 && teamOf(stranger) != 0; }));
    EXPECT_EQ(teamOf(owner), teamOf(guest));
    EXPECT_NE(teamOf(owner), teamOf(stranger)) << "knowing the code of a team makes nobody a member";
}

TEST(MatchTest, WhoPlaysWithWhatOthersOwnIsSentAway) {
    TestBackend backend;
    TestPlayer player(backend);
    player.skin = 1;
    player.AskForRoom();
    player.Join();
    EXPECT_TRUE(Play(backend, {&player}, [&] { return player.isGone; }));
    EXPECT_EQ(player.reason, DisconnectReason::UnownedMetaItem);
}

TEST(MatchTest, TicketsAdmitOnePlayerOnce) {
    TestBackend backend;
    TestPlayer player(backend);
    player.AskForRoom();
    const std::string ticket = player.room["ticket"];
    player.Join();
    ASSERT_TRUE(Play(backend, {&player}, [&] { return player.numUpdates > 0; })) << backend.logger.Text();

    TestPlayer thief(backend);
    thief.room = player.room;
    const auto join = [&](const std::string& shown) {
        thief.Join(Transport::UDP, shown);
        EXPECT_TRUE(Play(backend, {&thief}, [&] { return thief.isGone; }));
        return thief.response ? thief.response->error : "no answer";
    };
    EXPECT_EQ(join(ticket), "ticket") << "used already";
    EXPECT_EQ(join("made up"), "ticket");
    thief.wish.properties.mode = NetworkRoomMode::HOLD_THE_GOLD;
    const std::string elsewhere = thief.AskForRoom()["ticket"];
    thief.room = player.room;
    EXPECT_EQ(join(elsewhere), "ticket") << "of another room";
    thief.wish = player.wish;
    const std::string old = thief.AskForRoom()["ticket"];
    backend.clock.Advance(61);
    EXPECT_EQ(join(old), "ticket") << "run out";
}

TEST(MatchTest, OnlyDevelopersMakeRoomsByJoining) {
    for (const bool isForDevelopers : {false, true}) {
        TestBackend backend(isForDevelopers);
        TestPlayer player(backend);
        player.AskForRoom();
        player.room["roomID"] = "a room of my own";
        player.Join(Transport::UDP, "");
        EXPECT_TRUE(Play(backend, {&player}, [&] { return player.isGone || player.numUpdates > 0; }));
        EXPECT_EQ(player.numUpdates > 0, isForDevelopers);
    }
}

TEST(MatchTest, APrivateRoomIsPlayedTwiceAndBookedForBoth) {
    TestBackend backend;
    TestPlayer creator(backend);
    TestPlayer guest(backend);
    creator.wish.roomID = "us004711";
    creator.wish.properties.bots = true;
    EXPECT_EQ(creator.AskForRoom("CreateRoom")["roomID"], "us004711") << creator.room;
    EXPECT_EQ(backend.Post("/Function/GetRoomData", {{"roomID", "us004711"}}, guest.token)["status"], 200);
    EXPECT_EQ(backend.Post("/Function/GetRoomData", {{"roomID", "us000000"}}, guest.token)["status"], 404);

    guest.wish.roomID = "us004711";
    std::int64_t firstCreation = 0;
    for (const int round : {1, 2}) {
        creator.state = guest.state = NetworkGameState::UNINITIALIZED;
        creator.lastEvent = guest.lastEvent = 0;
        for (TestPlayer* player : {&creator, &guest}) {
            player->AskForRoom();
            player->Join();
            ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return player->numUpdates > 0; }))
                << backend.logger.Text();
        }
        EXPECT_GT(creator.room["creationTime"], firstCreation) << "a match of its own";
        firstCreation = creator.room["creationTime"];
        guest.wishToStart = true;
        Play(backend, {&creator, &guest},
             [&, until = backend.clock.Seconds() + 3] { return backend.clock.Seconds() > until; });
        EXPECT_NE(guest.state, NetworkGameState::PLAYING) << "only the creator starts it";
        guest.wishToStart = false;
        creator.wishToStart = true;
        ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return guest.state == NetworkGameState::PLAYING; }));
        creator.wishToStart = false;

        for (TestPlayer* player : {&guest, &creator}) {
            player->udp.Disconnect();
            ASSERT_TRUE(Play(backend, {&creator, &guest}, [&] { return player->isGone; }));
        }
        Play(backend, {}, [&, until = backend.clock.Seconds() + 2] { return backend.clock.Seconds() > until; });
        for (TestPlayer* player : {&creator, &guest}) {
            const Json account = player->Account();
            ASSERT_TRUE(account.contains("lastMatchResult")) << "round " << round << backend.logger.Text();
            EXPECT_EQ(account["lastMatchResult"]["photonGameID"], "us004711");
            EXPECT_EQ(account["lastMatchResult"]["unixStartTime"], firstCreation / 1000);
            EXPECT_EQ(account["lastMatchData"]["playerIds"].size(), 2);
            EXPECT_EQ(account["usageStats"]["roundsPlayed"]["TOTAL"], 0) << "private matches do not count";
        }
    }
}

TEST(MatchTest, OldClientsLearnWhatTheyNeed) {
    TestBackend backend;
    TestPlayer player(backend);
    player.AskForRoom();
    player.Join();
    Json request = Json::parse(player.request);
    request["playerProperties"]["gameVersion"] = 100;
    player.request = request.dump();
    ASSERT_TRUE(Play(backend, {&player}, [&] { return player.isGone; }));
    EXPECT_EQ(player.response->error, "gameVersion " + std::to_string(GAME_VERSION));
}

}  // namespace
}  // namespace zandrel
