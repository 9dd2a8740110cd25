#include <chrono>
#include <gtest/gtest.h>
#include <string>

#include "TestOffice.h"
#include "backend/functions/GameFunctions.h"
#include "core/Format.h"
#include "core/Random.h"

namespace zandrel {
namespace {

std::vector<std::string> AllPaths() {
    std::vector<std::string> paths;
    for (const auto functions : {AccountFunctions(), ChatFunctions(), ItemFunctions(), ProgressFunctions(),
                                 ServiceFunctions(), ShopFunctions(), TeamFunctions()}) {
        for (const GameFunction& function : functions)
            paths.push_back(std::string("/GameFunction/") + function.name);
    }
    for (const char* name : {"GetServers", "FindRoom", "CreateRoom", "GetRoomData"})
        paths.push_back(std::string("/Function/") + name);
    for (const char* name : {"set", "update", "remove", "push", "onDisconnect", "listen", "unlisten"})
        paths.push_back(std::string("/database/") + name);
    for (const char* name : {"refresh", "updateEmail", "signOut", "deleteUser"})
        paths.push_back(std::string("/auth/") + name);
    return paths;
}

TEST(HostileRequestTest, NoneIsTheBackendsOwnFault) {
    static constexpr const char* NAMES[] = {"isInitial",
                                            "flags",
                                            "mutedPlayerIds",
                                            "userName",
                                            "age",
                                            "newsVersion",
                                            "email",
                                            "replaced",
                                            "settings",
                                            "language",
                                            "guardianMetaId",
                                            "guardianEmotes",
                                            "playerEmotes",
                                            "guardianMarks",
                                            "tombstoneMetaId",
                                            "isOffline",
                                            "rank",
                                            "numPlayers",
                                            "modeID",
                                            "stageID",
                                            "characterType",
                                            "settingName",
                                            "value",
                                            "recommendValue",
                                            "allianceType",
                                            "allianceId",
                                            "allianceName",
                                            "lobby",
                                            "memberInformation",
                                            "memberStatus",
                                            "userIdToModify",
                                            "playerName",
                                            "roomID",
                                            "properties",
                                            "maxPlayers",
                                            "numJoining",
                                            "path",
                                            "children",
                                            "client",
                                            "id",
                                            "cancel",
                                            "refreshToken",
                                            "MetaID",
                                            "sourceMetaID",
                                            "targetMetaID",
                                            "amount",
                                            "ChestType",
                                            "eventID",
                                            "nodeID",
                                            "trackID",
                                            "shopItemID",
                                            "stamps",
                                            "characterID",
                                            "durationSeconds",
                                            "newChatViewTimes",
                                            "chatViewTimePathsToRemove",
                                            "chatDatas",
                                            "friendPlayerId",
                                            "configurationVersion",
                                            "configurationHash"};
    TestOffice backend;
    const std::string uid = backend.SignIn("signInAnonymously")["user"]["userID"];
    const Json values[] = {nullptr,
                           true,
                           0,
                           1,
                           8,
                           -1,
                           3,
                           4'000'000'000'000,
                           1e300,
                           0.5,
                           "",
                           "true",
                           "2",
                           "{}",
                           "[]",
                           "Alva",
                           "messages/" + uid,
                           "connection_status/" + uid,
                           "team_lobby_data/x/lobby",
                           "chat/Team/x",
                           "medalRoad",
                           "ShopItemChestCommon",
                           "ShopItemDailyDeal0",
                           "../x",
                           std::string(5000, 'a'),
                           Json::array(),
                           {1, "a", nullptr},
                           {287},
                           Json::object(),
                           {{"mode", 1}, {"teamSize", 1}},
                           {{"skinSelection", {{"character", 8}, {"skin", 0}}}},
                           {{"a", {{"b", 1}}}},
                           {{"ShopItemDailyDeal0", 1}},
                           {{{"chatPath", "chat/Team/x"}, {"key", "a"}}},
                           {{"activity", "StatusActivity/Lobby"}}};
    const std::vector<std::string> paths = AllPaths();
    Random random(7);
    std::string token;
    int numDone = 0;
    for (int round = 0; round < 20'000; ++round) {
        if (round % 50 == 0) token = backend.NewUser();
        backend.clock.Advance(10);  // or it would be too often
        Json members = Json::object();
        for (int count = random.Int(0, 7); count > 0; --count)
            members[NAMES[random.Int(0, std::size(NAMES))]] = values[random.Int(0, std::size(values))];
        const std::string& path = paths[static_cast<std::size_t>(random.Int(0, static_cast<int>(paths.size())))];
        const bool isWrapped = path.starts_with("/GameFunction/") && !path.ends_with("/PlayerMatchResult");
        const Json body = isWrapped ? Json{{"data", members}} : members;
        const Reply reply = backend.Post(path, body, token);
        ASSERT_NE(reply.status, 500) << path << body.dump().substr(0, 1000) << "\n" << backend.logger.Text();
        backend.logger.Clear();
        numDone += reply.status == 200 ? 1 : 0;
    }
    EXPECT_GT(numDone, 2000) << "most were refused before anything was tried";
}

TEST(HostileRequestTest, APathThatIsNoTextIsRefused) {
    TestOffice backend;
    EXPECT_EQ(backend.Post("/\xff", Json::object()).status, 404);
}

TEST(HostileRequestTest, NoneIsHardToRead) {
    const std::string deep = std::string(1000, '[') + std::string(1000, ']');
    EXPECT_EQ(ParseRequest(R"({"a": "\\\"{)" + deep + R"("})")["a"], R"(\"{)" + deep);
    EXPECT_THROW(ParseRequest(R"({"a": "\\", "b": )" + deep + "}"), RequestError);
    const auto listOf = [](std::size_t count) {
        std::string list = R"({"data": [{})";
        for (std::size_t number = 1; number < count; ++number)
            list += ",{}";
        return list + "]}";
    };
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(ParseRequest(listOf(4900))["data"].size(), 4900U);
    EXPECT_THROW(ParseRequest(listOf(80'000)), RequestError) << "it would take many times its own memory";
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
}

TEST(HostileRequestTest, NobodyFindsAPrivateRoomByTrying) {
    TestOffice backend;
    const auto wishFor = [](int code) {
        return Json{{"roomID", Format("us{0:06}", code)}, {"properties", {{"mode", 1}, {"teamSize", 1}}}};
    };
    constexpr int RIGHT = 30;
    ASSERT_EQ(backend.Post("/Function/CreateRoom", wishFor(RIGHT), backend.NewUser()).status, 200);
    const std::string token = backend.NewUser();
    const auto tries = [&](int code) { return backend.Post("/Function/FindRoom", wishFor(code), token).status == 200; };
    int code = 0;
    while (code < RIGHT && tries(code))
        ++code;
    EXPECT_EQ(code, 20);
    EXPECT_FALSE(tries(RIGHT)) << "it would tell itself by being let in";
    backend.clock.Advance(60);
    EXPECT_TRUE(tries(RIGHT));
}

TEST(HostileRequestTest, NobodyLearnsOfAPrivateRoomByWishingForItsCode) {
    TestOffice backend;
    const std::string token = backend.NewUser();
    const Json wish{{"roomID", "us004711"}, {"properties", {{"mode", 1}, {"teamSize", 1}}}};
    const auto create = [&] { return backend.Post("/Function/CreateRoom", wish, token).status; };
    for (int room = 0; room < 20; ++room)
        EXPECT_EQ(create(), 200);
    EXPECT_EQ(create(), 429);
    backend.clock.Advance(3);
    EXPECT_EQ(create(), 200);
}

TEST(HostileRequestTest, FriendsFindTheirWayBackTogether) {
    TestOffice backend;
    const auto find = [&](const std::string& token, const std::string& room) {
        const Json wish{{"roomID", room}, {"maxPlayers", 50}, {"properties", {{"mode", 1}, {"teamSize", 1}}}};
        const Reply reply = backend.office.Answer({.path = "/Function/FindRoom",
                                                   .body = wish.dump(),
                                                   .idToken = token,
                                                   .sender = "10.0.0.7",
                                                   .isLocal = false});
        return reply.status == 200 ? Json::parse(reply.body)["roomID"].get<std::string>() : reply.body;
    };
    std::vector<std::string> friends;
    for (int number = 0; number < 30; ++number)
        friends.push_back(backend.NewUser());
    const std::string match = find(friends.front(), "");
    for (const std::string& token : friends)
        EXPECT_EQ(find(token, match), match);
}

TEST(HostileRequestTest, WhoIsBannedFromMatchesFindsNone) {
    TestOffice backend;
    const Json session = backend.SignIn("signInAnonymously");
    Account account = backend.office.accounts.Load(session["user"]["userID"]);
    const std::int64_t now = backend.clock.GetUnixTime();
    account.state["banState"]["playByYourselfExpirationSeconds"] = now + 60;
    backend.office.accounts.Save(account);
    const auto find = [&] {
        const Json wish{{"properties", {{"mode", 1}, {"teamSize", 1}}}};
        return backend.Post("/Function/FindRoom", wish, session["idToken"]).status;
    };
    EXPECT_EQ(find(), 403);
    backend.clock.Advance(60);
    EXPECT_EQ(find(), 200);
}

}  // namespace
}  // namespace zandrel
