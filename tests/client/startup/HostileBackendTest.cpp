/*
 * Runs the whole client against a server whose answers and pushed events contain values of the
 * wrong type or size. HostileBackend lets a real TestOffice answer each POST, spoils the replies
 * to game functions and streams spoiled news to whoever listens for database events. The test
 * repeats this with three shares of wrong values, opens the lobby's panels and then lets
 * RestlessPlayer act on its own. Apart from the check that the user data was loaded, it passes by
 * getting to the end.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "accounts/DrovanBackendService.h"
#include "backend/TestOffice.h"
#include "client/TestClient.h"
#include "client/developer/RestlessPlayer.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/UIState.h"
#include "core/Format.h"
#include "core/Random.h"

namespace zandrel {
namespace {

// Thirty days, or 2,592,000 seconds. The office's clock and the client's are both advanced by it,
// so that the two go on agreeing about the time.
constexpr double TO_THE_MIDDLE_OF_A_SEASON = 30.0 * 24 * 3600;

/// What a real one pushes now and then: documents of groups, changes of the account, what others do.
std::vector<Json> MakeNews() {
    const Json member{{"playerId", "somebody"}, {"playerName", "Bo"},    {"memberStatus", 1},
                      {"timeWonToday", 0},      {"timeWonYesterday", 5}, {"totalMedals", 5}};
    const Json doc{{"allianceId", "a"}, {"allianceName", "ABCDEF"}, {"owner", "somebody"},
                   {"numMembers", 2},   {"maxTeamSize", 5},         {"members", {member, member}}};
    const Json group{{"allianceDoc", doc},
                     {"allianceInvites", {doc}},
                     {"allianceData", {{"allianceId", "a"}, {"allianceCollectTime", 5}}}};
    // The value of updateUserState is JSON inside a string, which Spoil opens to reach the tier in
    // it.
    const Json responses{{{"updateCurrency", {{"metaID", 1}, {"value", 5}, {"source", "x"}}}},
                         {{"updateItemScrolls", {{"metaID", 8}, {"spent", 5}, {"unspent", 7}}}},
                         {{"updateNewTag", {{"tag", "x"}, {"isNew", true}}}},
                         {{"updateMetaLevelTimestamp", {{"level", 3}, {"timestamp", 5}}}},
                         {{"updateQuests", {{"quests", {{"a", "5"}}}}}},
                         {{"updateUserState", {{"path", "matchmakingState"}, {"value", R"({"tier":1})"}}}}};
    return {{{"changeStatus", 1}, {"allianceType", 0}, {"allianceDoc", doc}},
            {{"changeStatus", 2}, {"allianceType", 2}},
            {{"serverResponses", {{"responses", responses}}}},
            {{"alliances", {{"0", group}, {"1", group}, {"2", group}}}},
            {{"allTeammatesReady", Json::object()}},
            {{"lobby", {{"roomMode", 1}, {"teamSize", 2}, {"stageId", "x"}}}},
            {{"state", "online"}, {"last_changed", 5}, {"activity", "StatusActivity/Lobby"}},
            {{"selectedCharacter", 18}, {"readyState", 2}, {"playerName", "Bo"}, {"currentRoomID", "us000001"}}};
}

/// Answers as the real one does, but for some values here and there, and never stops telling news.
class HostileBackend {
public:
    HostileBackend(std::uint64_t seed, double shareOfWrongValues) : random(seed), share(shareOfWrongValues) {
        office.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
    }
    std::string Url() const { return server.Url(""); }

private:
    void Answer(int socket, const std::string& request) {
        // The stream is served before the mutex is taken. Holding the lock for as long as the
        // stream lasts would keep all other requests waiting.
        if (request.starts_with("GET /database/events")) return TellNews(socket);
        if (!request.starts_with("POST "))
            return TestServer::Write(socket, "HTTP/1.1 404 x\r\nContent-Length: 0\r\n\r\n");
        constexpr std::string_view PROOF = "Bearer ";
        const std::size_t proof = request.find(PROOF);
        // Guards the office and the random numbers, which the answers and the news streams share.
        const std::lock_guard alone(mutex);
        // The path begins at index 5, behind "POST ", and ends before the next space: "POST /a
        // HTTP/1.1" has that space at index 7, which leaves the two characters "/a". The body is
        // what follows the first empty line.
        const Reply reply = office.office.Answer(
            {.path = request.substr(5, request.find(' ', 5) - 5),
             .body = request.substr(request.find("\r\n\r\n") + 4),
             .idToken = proof == std::string::npos ? "" : request.substr(proof + PROOF.size(), 43)});
        Json answer = Json::parse(reply.body);
        // Replies to other paths are sent with their values as they were. Starting at depth 0
        // leaves the outer three levels of a reply intact: in {"a":{"b":{"c":1}}} the 1 is the
        // first value that can be replaced.
        if (request.starts_with("POST /GameFunction/")) Spoil(answer, 0);
        const std::string body = answer.dump();
        // The length is taken from the text after spoiling, as a replaced value changes it.
        TestServer::Write(socket,
                          Format("HTTP/1.1 {0} x\r\nContent-Length: {1}\r\n\r\n{2}", reply.status, body.size(), body));
    }

    // Writes server-sent events until the client hangs up or 300 pieces of news have gone out. The
    // header names no length, so the body lasts until the connection ends.
    void TellNews(int socket) {
        static constexpr const char* KINDS[] = {"AllianceUpdateMemberInformationMessage", "AllianceNotifyInviteMessage",
                                                "PlayerMatchResult", "UpdateUserState", ""};
        const std::vector<Json> allNews = MakeNews();
        std::string text = "HTTP/1.1 200 OK\r\n\r\ndata: {\"event\":\"ready\"}\n\n";
        // Sends what the previous pass prepared, beginning with the header and the ready event.
        // MSG_NOSIGNAL turns a closed connection into a failed send, which ends the loop, where a
        // SIGPIPE would end the process.
        for (int number = 0; send(socket, text.data(), text.size(), MSG_NOSIGNAL) > 0 && number < 300; ++number) {
            // The pause comes before the lock is taken, so that requests can be answered
            // meanwhile. With 300 pieces a stream lasts at least 0.9 seconds.
            usleep(3000);
            const std::lock_guard alone(mutex);
            const std::string key = std::to_string(number);
            Json value = random.Pick(allNews);
            // Depth 2 keeps the document itself but puts its direct fields at depth 3, where they
            // can be replaced. The envelope added below stays intact, so the news still reaches
            // the code that reads its content.
            Spoil(value, 2);
            const char* kind = KINDS[random.Int(0, std::size(KINDS))];
            // Two in three are wrapped as a message under their key; the rest arrive as a bare
            // document.
            if (random.Int(0, 3) > 0) value = {{key, {{"messageID", kind}, {"data", value}}}};
            const char* event = random.Int(0, 5) > 0 ? "value" : "added";
            const Json news{{"id", random.Int(1, 15)}, {"event", event}, {"key", key}, {"value", value}};
            // dump() without indentation writes a single line, as the "data: " line needs; the
            // empty line after it ends the event.
            text = "data: " + news.dump() + "\n\n";
        }
    }

    // Replaces values from depth 3 on, each with the probability share. A container is tried
    // before its parts, so a whole object or array can vanish too, and nothing is then spoiled
    // inside what replaced it.
    void Spoil(Json& value, int depth) {
        constexpr int WHERE_VALUES_BEGIN = 3;
        if (depth >= WHERE_VALUES_BEGIN && random.Double() < share) {
            // Among them are null, wrong types, numbers as text, and 4,000,000,000, which fits
            // into 32 bits just without a sign.
            const Json wrong[] = {nullptr, true, -1,  0,   7,    4'000'000'000, INT64_MAX,      1e300,
                                  0.5,     "",   "x", "5", "-5", Json::array(), Json::object(), {1, 2}};
            value = wrong[random.Int(0, std::size(wrong))];
            return;
        }
        if (value.is_structured()) {
            for (Json& part : value)
                Spoil(part, depth + 1);
        } else if (value.is_string() && value.get_ref<const std::string&>().starts_with('{')) {
            // The parts are spoiled but the text stays valid JSON, as it is parsed and written
            // again. A string that begins with a brace has to be JSON here, or parse throws.
            Json inner = Json::parse(value.get<std::string>());  // a part of the player's state
            Spoil(inner, WHERE_VALUES_BEGIN - 1);
            value = inner.dump();
        }
    }

    std::mutex mutex;
    Random random;
    const double share;
    TestOffice office;
    // Declared last, because its handler uses the members above: they exist before it starts and
    // outlive it.
    TestServer server{[this](int socket, const std::string& request) { Answer(socket, request); }};
};

// Other values with --gtest_shuffle.
TEST(HostileBackendTest, WhateverItSaysTheGameGoesOn) {
    constexpr double SECONDS = 40;
    constexpr double FRAME = 1.0 / 60;
    for (const double share : {0.002, 0.01, 0.05}) {
        const auto seed = static_cast<std::uint64_t>(testing::UnitTest::GetInstance()->random_seed());
        // Declared before the client, so that the server is still there while the client is taken
        // down.
        HostileBackend backend(seed, share);
        TestClient client;
        client.clock.Advance(TO_THE_MIDDLE_OF_A_SEASON);
        client.services.addresses = ServiceAddresses::OnOneServer(backend.Url(), "zandrel-staging");
        const auto run = [&](double seconds) {
            for (double passed = 0; passed < seconds; passed += FRAME) {
                client.Frames(1, FRAME);
                // Game time alone would run far ahead of the server, which answers in real time.
                // The 2400 frames of 40 seconds thus leave it at least 0.72 real seconds.
                usleep(300);
            }
        };
        run(10);
        EXPECT_TRUE(client.hub->backendService->IsUserDataLoaded());
        for (const OverlayState panel : {OverlayState::SHOP, OverlayState::QUESTS, OverlayState::BATTLE_PASS,
                                         OverlayState::MEDAL_ROAD, OverlayState::RANKINGS, OverlayState::TEAM}) {
            client.hub->lobbyUIManager->PushUI(panel);
            run(1);
            client.hub->lobbyUIManager->PopAllUI();
        }
        Random chance(seed);
        // Both hands and chance are declared before the routine's handle and so outlive it.
        RestlessPlayer hands(client.scene, chance);
        const RoutineHandle wandering = client.scene.Start(hands.Wander(SECONDS));
        run(SECONDS);
    }
}

}  // namespace
}  // namespace zandrel
