/*
 * Puts a small HTTP server, or no reachable server at all, in place of the backend and checks what
 * the client sends and how it reports each reply. Requests are compared as text down to the order
 * of their members, and answers as result and JSON in one string. The later tests cover the
 * limits: how long reading may take, answers that come in the wrong order, passwords on an
 * unencrypted connection and callbacks of a client that no longer exists.
 */
#include <chrono>
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "TestServer.h"
#include "accounts/HttpCalls.h"
#include "accounts/TestPlayer.h"

namespace zandrel {
namespace {

// Content-Length is counted from the body, so the client knows where even an empty or very long
// reply ends.
std::string Reply(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

// A bare 500 is tried three times in all. A 503 whose body carries an error message counts as an
// answer and is not repeated, and neither is a 200 that cannot be understood. The two deeply
// nested bodies must end as NO_ANSWER too, without exhausting the stack.
TEST(FunctionCallTest, EveryQuestionGetsOneAnswer) {
    constexpr const char* NO_ANSWER = R"(ERROR{"message":"Backend/NoAnswer","details":"HTTP 200"})";
    const struct {
        const char* name;
        std::vector<std::string> replies;  // the last one again and again
        const char* answer;
        int requests;
    } cases[] = {
        {"done", {Reply("200 OK", R"({"result":{"result":"success","data":{"a":1}}})")}, R"(success{"a":1})", 1},
        {"without data", {Reply("200 OK", R"({"result":{"result":"success"}})")}, "success{}", 1},
        {"refused",
         {Reply("200 OK", R"({"result":{"result":"ERROR","error":{"message":"no"}}})")},
         R"(ERROR{"message":"no"})",
         1},
        {"at the third try",
         {Reply("500 Oh", ""), Reply("500 Oh", ""), Reply("200 OK", R"({"result":{"result":"success"}})")},
         "success{}",
         3},
        {"never", {Reply("500 Oh", "")}, R"(ERROR{"message":"Backend/NoAnswer","details":"HTTP 500"})", 3},
        {"busy", {Reply("503 Busy", R"({"error":{"message":"later"}})")}, R"(ERROR{"message":"later"})", 1},
        {"no answer in it", {Reply("200 OK", "[1]")}, NO_ANSWER, 1},
        {"no JSON", {Reply("200 OK", "<html>")}, NO_ANSWER, 1},
        {"without end", {Reply("200 OK", R"({"result":{"data":)" + std::string(1'000'000, '['))}, NO_ANSWER, 1},
        {"too deep",
         {Reply("200 OK", R"({"result":{"result":"success","data":{"a":)" + std::string(200'000, '[') +
                              std::string(200'000, ']') + "}}}")},
         NO_ANSWER,
         1},
    };
    for (const auto& each : cases) {
        std::atomic<std::size_t> requests = 0;
        std::string seen;
        const TestServer server([&](int socket, const std::string& request) {
            // Answered apart, so that it neither counts as a request nor replaces the text in
            // seen.
            if (request.starts_with("GET ")) return TestServer::Write(socket, Reply("404 No", ""));  // the country
            seen = request;
            // Takes the count from before the increment and stops at the last reply: with three
            // replies, requests one to three get 0, 1 and 2, and a fourth would get 2 again.
            const std::size_t index = std::min(requests++, each.replies.size() - 1);
            TestServer::Write(socket, each.replies[index]);
        });
        const TemporaryFolder folder;
        TestPlayer player(server.Url(""), folder.Path());
        std::string answers;
        player.firebase.CallFunction("Ask", {{"b", 2}}, [&](const std::string& result, const DataWrapper& data) {
            answers += result + data.AsJSONString();
            // Thrown after the answer is noted. It must neither end the program nor make the
            // client answer a second time, which would double the text in answers.
            throw std::runtime_error("a caller's own fault");
        });
        EXPECT_EQ(answers, "") << "never inside the call";
        player.Until([&] { return !answers.empty(); });
        EXPECT_EQ(answers, each.answer) << each.name;
        EXPECT_EQ(requests, static_cast<std::size_t>(each.requests)) << each.name;
        EXPECT_TRUE(seen.starts_with("POST /GameFunction/Ask ")) << seen;
        EXPECT_TRUE(seen.ends_with(R"({"data":{"b":2,"platform":"ANDROID"}})")) << seen;
    }
}

// Each service method is called once, and the function name and the data it sends are compared
// with the table.
TEST(FunctionCallTest, WhatIsAskedReachesTheBackendByName) {
    std::string seen;
    const TestServer server([&](int socket, const std::string& request) {
        if (request.starts_with("GET ")) return TestServer::Write(socket, Reply("404 No", ""));  // the country
        // Skips the nine letters of "Function/", so "POST /GameFunction/Ask HTTP/1.1" becomes "Ask
        // HTTP/1.1" and so on.
        seen = request.substr(request.find("Function/") + 9);
        TestServer::Write(socket, Reply("200 OK", R"({"result":{"result":"success"}})"));
    });
    const TemporaryFolder folder;
    TestPlayer player(server.Url(""), folder.Path());
    DrovanBackendService& service = player.service;
    using Json = DrovanBackendService::Json;
    using Response = DrovanBackendService::Response;
    const DrovanBackendService::Purchase purchase{.shopItemID = "Chest",
                                                  .nowDays = 3,
                                                  .debitTradeItems = Json::parse(R"([{"metaID":1,"count":2}])"),
                                                  .creditTradeItems = Json::array(),
                                                  .season = "ninja"};
    // The data is the inside of the JSON object without its braces, in the order in which it is
    // sent. FeedbackRecommend writes its platform as "Android", the others as "ANDROID".
    const struct {
        std::function<void(Response)> ask;
        const char* function;
        const char* data;
    } cases[] = {
        {[&](Response done) { service.PurchaseShopItem(purchase, done); }, "PurchaseShopItem",
         R"("shopItemID":"Chest","nowDays":3,"debitTradeItems":[{"metaID":1,"count":2}],"creditTradeItems":[],)"
         R"("season":"ninja","configurationVersion":0,"configurationHash":0,"platform":"ANDROID")"},
        {[&](Response done) { service.UpgradeObject(MetaID::OBJECT_DURGA, done); }, "UpgradeObject",
         R"("MetaID":136,"platform":"ANDROID")"},
        {[&](Response done) { service.ClaimInboxItem("gift", done); }, "ClaimInboxItem",
         R"("itemId":"gift","platform":"ANDROID")"},
        {[&](Response done) { service.RequestOpenChest(2, done); }, "RequestOpenChest",
         R"("ChestType":2,"platform":"ANDROID")"},
        {[&](Response done) { service.RequestRankingData(ObjectType::UNINITIALIZED, done); }, "GetLeaderboardRanks",
         R"("characterID":0,"platform":"ANDROID")"},
        {[&](Response done) { service.FeedbackRecommend(-1, "More maps", "", done); }, "FeedbackRecommend",
         R"("userName":null,"recommendValue":-1,"feedbackText":"More maps","email":"","platform":"Android")"},
    };
    for (const auto& each : cases) {
        bool isDone = false;
        each.ask([&](const DataWrapper&) { isDone = true; });
        player.Until([&] { return isDone; });
        // The blank after the name makes sure that the whole name matched and not just its
        // beginning.
        EXPECT_TRUE(seen.starts_with(std::string(each.function) + " ")) << seen;
        EXPECT_TRUE(seen.ends_with("{\"data\":{" + std::string(each.data) + "}}")) << seen;
    }
}

TEST(FunctionCallTest, NoAnswerTakesLongToRead) {
    // The list begins with 0 before the repeated parts, so 9'000 parts make 9'001 elements, and
    // the comma in front of each part is valid.
    const auto makeLong = [](const std::string& part, int count) {
        std::string text = R"({"picture":")" + std::string(40'000, 'A') + "\",\"list\":[0";
        for (int number = 0; number < count; ++number)
            text += part;
        return text + "]}";
    };
    auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(ReadJson(makeLong(",{}", 300'000)).is_null()) << "more than a list can show";
    const auto read = ReadJson(makeLong(",{}", 9'000));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
    EXPECT_EQ(read["list"].size(), 9'001U);
    EXPECT_EQ(read["picture"].get<std::string>().size(), 40'000U) << "it would be none any more";

    // With 15'000 members, comparing every new name with all earlier ones would take about 112
    // million comparisons. The limit of 200 milliseconds is there to notice such growth.
    std::string members = "{\"z\":{\"b\":[1,-2,0.5],\"a\":null}";
    for (int number = 0; number < 15'000; ++number)
        members += ",\"" + std::to_string(number) + "\":true";
    start = std::chrono::steady_clock::now();
    EXPECT_EQ(ReadJson(members + "}").dump(), members + "}") << "in the order of the text";
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(200));
}

// The guest's sign-in is asked for first but answered last, after mira has signed in. Its caller
// still gets an answer, but the player must stay mira.
TEST(FunctionCallTest, ALateAnswerSendsNobodyAway) {
    std::atomic<bool> isGuestAnswered = false;
    const TestServer server([&](int socket, const std::string& request) {
        const bool isGuest = request.starts_with("POST /auth/signInAnonymously");
        // Holds only the guest's request; the server must answer mira's in the meantime, or the
        // first wait below could not end.
        while (isGuest && !isGuestAnswered)
            usleep(1000);
        const std::string who = isGuest ? "guest" : "mira";
        const nlohmann::json session{{"idToken", who}, {"refreshToken", who}, {"user", {{"userID", who}}}};
        const bool isSignIn = request.starts_with("POST /auth/");
        TestServer::Write(socket,
                          Reply("200 OK", isSignIn ? session.dump() : R"({"result":{"result":"success","data":{}}})"));
    });
    const TemporaryFolder folder;
    TestPlayer player(server.Url(""), folder.Path());
    int answers = 0;
    const auto answered = [&](const std::string&, const DataWrapper&) { ++answers; };
    player.firebase.InitializeFirebase();
    player.firebase.SignInAnonymously("", answered);
    player.firebase.SignInWithEmail("mira@example.org", "secret!", answered);
    // One answer together with mira's ID shows that the later request was answered first.
    EXPECT_TRUE(player.Until([&] { return answers == 1; }));
    EXPECT_EQ(player.service.GetPlayerID(), "mira");
    isGuestAnswered = true;
    EXPECT_TRUE(player.Until([&] { return answers == 2; }));
    EXPECT_EQ(player.service.GetPlayerID(), "mira");
}

// The address belongs to a range reserved for documentation, so no real server receives anything.
// The first round runs before InitializeFirebase and the second after it, and each has its own
// reason to refuse.
TEST(FunctionCallTest, PasswordsAreNotSentThroughTheNetworkInTheClear) {
    const TemporaryFolder folder;
    TestPlayer player("http://192.0.2.1:5001", folder.Path());
    std::string told;
    for (const char* reason : {"Firebase not initialized", "Passwords need an encrypted connection"}) {
        told.clear();
        player.firebase.SignInWithEmail("mira@example.org", "secret!", [&](const auto&, const DataWrapper& reply) {
            told = reply.GetString("message").value_or("");
        });
        EXPECT_EQ(told, "") << "never inside the call";
        EXPECT_TRUE(player.Until([&] { return !told.empty(); }));
        EXPECT_EQ(told, reason);
        player.firebase.InitializeFirebase();
    }
}

// Refusals are delivered later, like other answers. The first half shows that both of them do
// arrive while the client lives; otherwise the unchanged count in the second half would prove
// nothing.
TEST(FunctionCallTest, NobodyIsRefusedAnythingAfterTheClientHasGone) {
    const TemporaryFolder folder;
    auto player = std::make_unique<TestPlayer>("http://192.0.2.1:5001", folder.Path());
    // Separate arrivals let the test decide when callbacks run, here only after the client has
    // been destroyed.
    Arrivals arrivals(player->logger);
    // Borrows the player's parts, so the player is declared first and destroyed last.
    auto client = std::make_unique<FirebaseManager>(FirebaseManager::Surroundings{
        arrivals, player->http, player->clock, player->logger, player->addresses, player->Notices(), ""});
    int answers = 0;
    const auto count = [&](const std::string&, const DataWrapper&) { ++answers; };
    client->SendPasswordResetEmail("no address", count);
    client->SignInWithEmail("mira@example.org", "secret!", count);
    arrivals.Deliver();
    EXPECT_EQ(answers, 2);
    client->SendPasswordResetEmail("no address", count);
    client->SignInWithEmail("mira@example.org", "secret!", count);
    client.reset();
    arrivals.Deliver();
    EXPECT_EQ(answers, 2);
}

}  // namespace
}  // namespace zandrel
