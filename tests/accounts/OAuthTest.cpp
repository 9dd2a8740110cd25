/*
 * Signs a player in with Google and follows each outcome up to the text that the caller is told.
 * The window answers at once with what the test has put into it. The first attempts run against a
 * real Backend, then the authentication address is turned to a small server whose refusals the
 * test chooses, which leads to an account of another player.
 */
#include <gtest/gtest.h>

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "TestServer.h"
#include "accounts/OAuth.h"
#include "accounts/TestPlayer.h"
#include "backend/Backend.h"

namespace zandrel {
namespace {

struct Window : IGoogleSignIn {
    void Ask(std::function<void(const Answer&)> answered) override { answered(answer); }
    Answer answer;
};

// The length counts bytes of the body, so the client knows where it ends: "{}" gives 2.
std::string Http(int status, const std::string& body) {
    return "HTTP/1.1 " + std::to_string(status) + " X\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           body;
}

TEST(OAuthTest, AnAccountThatBelongsToAnotherPlayerLeadsThere) {
    const TemporaryFolder folder;
    SharedRecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
    TestPlayer player(backend.Address(), folder / "one");
    player.SignIn();
    Window window;
    OAuth oAuth(player.firebase, player.metrics, &window);
    std::string told;
    // The text is cleared first, because the wait ends as soon as it is not empty. That is why
    // success adds "done ", even when there is no problem to tell.
    const auto signIn = [&](IGoogleSignIn::Answer answer) {
        window.answer = std::move(answer);
        told.clear();
        oAuth.GoogleSignIn([&](bool isDone, const std::string& problem) { told = (isDone ? "done " : "") + problem; });
        player.Until([&] { return !told.empty(); });
        return told;
    };
    // Giving up counts as done and not as a problem, unlike an answer with neither a token nor a
    // cancellation.
    EXPECT_EQ(signIn({.isCancelled = true, .idToken = {}}), "done ");
    EXPECT_EQ(signIn({}), "google-faulted");
    EXPECT_EQ(signIn({.idToken = "proof"}), "This provider is not available");

    // Held by reference in the server below, so changing it changes the next refusal.
    int refusal = 8;
    const TestServer other([&](int socket, const std::string& request) {
        // Linking is refused, all other requests get a session of "another".
        const bool links = request.find("linkWithProvider") != std::string::npos;
        const std::string reason = R"({"error":{"code":)" + std::to_string(refusal) + R"(,"message":"taken"}})";
        const std::string session = R"({"idToken":"i","refreshToken":"r","user":{"userID":"another"}})";
        TestServer::Write(socket, links ? Http(400, reason) : Http(200, session));
    });
    // Turned only now, as the player had to sign in at the real backend first.
    player.addresses.authentication = other.Url("");
    EXPECT_EQ(signIn({.idToken = "proof"}), OAuth::EMAIL_IN_USE);
    // With 8 the sign-in ended in a message. With 10 it goes on with the provider's account, and
    // the player becomes its owner.
    refusal = 10;
    EXPECT_EQ(signIn({.idToken = "proof"}), "done ");
    EXPECT_EQ(player.service.GetPlayerID(), "another");
}

}  // namespace
}  // namespace zandrel
