/*
 * Signs a new user in to a TestOffice and lets a test act as that user's game. Requests go out
 * with the current token, and what the backend tells is read from the event stream or straight
 * from the inbox. PassTime moves the clock and runs the backend's work of each second in step with
 * it.
 */
#pragma once

#include <gtest/gtest.h>

#include "TestOffice.h"
#include "backend/live/LiveRequests.h"

namespace zandrel {

// The forged id lets a test see that the backend puts the account's own in its place.
inline const Json MEMBER{{"selectedCharacter", 1}, {"readyState", 1}, {"currentRoomID", ""}, {"gsPlayerId", "forged"}};

/// A signed-in client with its stream of events.
struct LiveClient {
    explicit LiveClient(TestOffice& theBackend, const std::string& name = "") : backend(theBackend) {
        const Json session = backend.SignIn("signInAnonymously");
        token = session["idToken"];
        refreshToken = session["refreshToken"];
        uid = session["user"]["userID"];
        if (!name.empty()) backend.Call("SaveUserData", {{"userName", name}}, token);
        Connect();
    }
    /// As clients do every hour.
    void RenewToken() { token = backend.SignIn("refresh", {{"refreshToken", refreshToken}})["idToken"]; }
    void Connect() {
        // The stream comes first, because a connection status is refused for a client that has no
        // stream.
        stream = OpenEventStream(backend.office, {.idToken = token}, "client");
        EXPECT_EQ(News(), (std::vector<Json>{{{"event", "ready"}}}));
        Post("set", {{"path", "connection_status/" + uid + "/instances/client"}, {"value", {{"timestamp", 0}}}});
        Post("onDisconnect", {{"client", "client"}, {"path", "connection_status/" + uid + "/instances/client"}});
    }
    int Post(const std::string& operation, const Json& body) {
        return backend.Post("/database/" + operation, body, token).status;
    }
    void Listen(int id, const std::string& path) {
        EXPECT_EQ(Post("listen", {{"client", "client"}, {"id", id}, {"path", path}, {"kind", "value"}}), 200);
    }
    // Does not wait, so the cause must come before the call. What is returned is gone from the
    // stream.
    std::vector<Json> News() {
        std::vector<Json> news;
        for (const std::string& event : stream->Take(std::chrono::milliseconds(0)).events)
            news.push_back(Json::parse(event));
        return news;
    }
    /// The messages of the inbox by their ids, which the client then deletes.
    std::vector<std::string> TakeMessages() {
        std::vector<std::string> ids;
        Json remove = Json::object();
        const Json inbox = backend.office.live.Read("messages/" + uid);
        for (const auto& [key, message] : inbox.items()) {
            ids.push_back(message["data"].contains("allTeammatesReady") ? "start" : message["messageID"]);
            // Null deletes the child at that key. An empty inbox leads to an empty update, which
            // must succeed as well.
            remove[key] = nullptr;
        }
        EXPECT_EQ(Post("update", {{"path", "messages/" + uid}, {"children", remove}}), 200);
        return ids;
    }
    Json Call(const std::string& function, Json data) {
        // An argument of {} arrives as null and becomes an object here.
        data["allianceType"] = 0;
        return backend.Call(function, data, token);
    }
    void SetReady(const std::string& team, int readyState) {
        Json member = MEMBER;
        member["readyState"] = readyState;
        EXPECT_EQ(Post("set", {{"path", "team_lobby_data/" + team + "/member_info/" + uid}, {"value", member}}), 200);
    }

    // Held by reference, so the backend must outlive the client.
    TestOffice& backend;
    std::string token;
    std::string refreshToken;
    std::string uid;
    std::shared_ptr<EventStream> stream;
};

inline void PassTime(TestOffice& backend, double seconds) {
    // Goes in whole seconds: 12 gives 12 turns, and 0.5 would still give one.
    for (double passed = 0; passed < seconds; ++passed) {
        backend.clock.Advance(1);
        backend.office.DoOncePerSecond();
    }
}

}  // namespace zandrel
