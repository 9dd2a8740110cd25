/*
 * Plays matches on the local server and follows their results to a backend that runs in the same
 * process. The client keeps a result, sends it, and books experience, medals and matchmaking tier
 * once the answer is there. The backend is stepped only inside Until, whereas RunUntil moves the
 * client alone; the tests use this to hold an answer back. They wait for the user data first,
 * because results belong to a signed-in player.
 */
#include <atomic>
#include <gtest/gtest.h>

#include "TestServer.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/TestClient.h"
#include "client/connection/LocalServerManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"

namespace zandrel {
namespace {

// The backend refers to clock and logger and so stands below them; the client comes last and is
// destroyed first.
struct OfflineRewardsTest : testing::Test {
    OfflineRewardsTest() {
        // Port 0 lets the system choose a port, so the address is known only once the backend has
        // been built.
        client.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
    }

    /// Time passes for the backend as it does for us, and for the client frame by frame.
    template <class Condition>
    bool Until(Condition condition) {
        return WaitUntil(condition, [this] {
            backend.Step();
            client.Frames(1, 1.0 / 60);
        });
    }
    bool PlayUntilTheFight(NetworkRoomMode mode) {
        return client.Play(mode) &&
               client.RunUntil([this] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120);
    }
    /// As soon as the player stands on the ground.
    bool Lose() {
        // The condition acts as well as asks: it tries to kill the player at every check, since an
        // attempt before the landing has no effect, and ends when the result is on its way.
        const auto isOut = [this] {
            client.hub->localServerManager->KillSelf();
            return client.hub->localServerManager->results.IsSending();
        };
        return client.RunUntil(isOut, 200);
    }
    const auto& Result() const { return client.hub->playerMatchResultManager->rewardsPMRForLastMatch; }

    RecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
    TestClient client;
};

TEST_F(OfflineRewardsTest, AMatchOnThisMachineIsBookedAndPaid) {
    GameManager& hub = *client.hub;
    ASSERT_TRUE(Until([&] { return hub.backendService->IsUserDataLoaded(); }));
    EXPECT_EQ(hub.GetMatchmakingTier(), 0U);
    ASSERT_TRUE(PlayUntilTheFight(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(Lose());
    hub.LeaveGame();
    // The backend has not been stepped since the defeat, so the answer is still due, and leaving
    // the match must not drop the request.
    EXPECT_TRUE(hub.localServerManager->results.IsSending());
    ASSERT_TRUE(Until([&] { return Result().has_value(); }));
    EXPECT_GT(Result()->metaXPAdded, 0);
    EXPECT_FALSE(hub.localServerManager->results.IsSending());
    EXPECT_EQ(hub.GetMatchmakingTier(), 1U) << "only the first match is for beginners";

    const int experience = hub.metagameManager->GetMetaXP();
    // The account started with nothing, so its total equals the gain of this one match.
    EXPECT_EQ(experience, Result()->metaXPAdded);
    bool isRead = false;
    // Reads the account anew from the backend, to show that the gain was booked there and not just
    // added up in the client.
    hub.backendService->LoadUserData([&](const DataWrapper&) { isRead = true; });
    ASSERT_TRUE(Until([&] { return isRead; }));
    EXPECT_EQ(hub.metagameManager->GetMetaXP(), experience) << "the account says the same";

    // The next one is paid, too; practice is not.
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    EXPECT_TRUE(hub.localServerManager->AreOfflineRewardsEnabled());
    hub.LeaveGame();
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_TRAINING));
    EXPECT_FALSE(hub.localServerManager->AreOfflineRewardsEnabled());
}

TEST_F(OfflineRewardsTest, AnAnswerThatComesLateBelongsToNoOtherMatch) {
    GameManager& hub = *client.hub;
    ASSERT_TRUE(Until([&] { return hub.backendService->IsUserDataLoaded(); }));
    ASSERT_TRUE(PlayUntilTheFight(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(Lose());
    hub.LeaveGame();
    // No Until since the defeat: the first match's answer can only arrive during this second one.
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    ASSERT_TRUE(Until([&] { return !hub.localServerManager->results.IsSending(); }));
    // The late answer pays the account but must not appear as the result of the match now running.
    EXPECT_FALSE(Result());
    EXPECT_GT(hub.metagameManager->GetMetaXP(), 0);
    EXPECT_EQ(hub.GetMatchmakingTier(), 1U);
}

TEST_F(OfflineRewardsTest, ResultsOfLongMatchesAreAllKept) {
    constexpr int MATCHES = 40;
    PlayerMatchResult won;
    // Makes each result large: 40 matches with 95 abilities come to 3800 entries, and none may be
    // dropped for its size.
    for (int ability = 1; ability <= 95; ++ability)
        won.abilitiesUsed[static_cast<AbilityType>(ability)] = {};
    for (int match = 0; match < MATCHES; ++match)
        OfflineResults::Keep(client.settings, won);
    const auto kept = nlohmann::json::parse(client.settings.GetText("offlineResults"));
    EXPECT_EQ(kept.size(), MATCHES);
}

TEST_F(OfflineRewardsTest, AResultOutlivesTheGameThatCouldNotSendIt) {
    ASSERT_TRUE(Until([&] { return client.hub->backendService->IsUserDataLoaded(); }));
    PlayerMatchResult won{.characterType = ObjectType::WIZARD, .rank = 1, .numPlayers = 10, .isOffline = true};
    won.userID = client.hub->backendService->GetPlayerID();
    won.modeID = NetworkGameMode::ROYALE_MODE;
    OfflineResults::Keep(client.settings, won);                       // as a game that ends does
    client.hub->backendService->UserDataLoaded.Raise(DataWrapper());  // the next one has signed in
    EXPECT_TRUE(Until([&] { return client.hub->metagameManager->GetTotalMedals() == 30; }));
    // Signing in sends what was kept. A second time there must be nothing left, or the same win
    // would be paid twice.
    client.hub->backendService->UserDataLoaded.Raise(DataWrapper());
    EXPECT_FALSE(client.hub->localServerManager->results.IsSending()) << "it is paid";
}

TEST_F(OfflineRewardsTest, ABackendThatIsAwayIsAskedNoMoreOftenAfterManyMatches) {
    ASSERT_TRUE(Until([&] { return client.hub->backendService->IsUserDataLoaded(); }));
    // Atomic because the server may count on a thread of its own. It is declared before the
    // server, so it outlives the handler that refers to it.
    std::atomic<int> tries = 0;
    const TestServer away([&](int, const std::string& request) {
        tries += static_cast<int>(request.starts_with("POST /GameFunction/PlayerMatchResult"));
    });
    // Changed only after the sign-in, which needs the real backend.
    client.services.addresses = ServiceAddresses::OnOneServer(away.Url(""), "zandrel-staging");
    PlayerMatchResult lost;
    lost.userID = client.hub->backendService->GetPlayerID();
    for (int match = 0; match < 5; ++match) {
        client.hub->localServerManager->results.Send(lost, [](auto, const DataWrapper&) {});
        const double next = client.clock.Seconds() + 0.5;
        // Used only to let half a second pass, so its answer is ignored. Five results with a timer
        // each would then try at five different moments.
        Until([&] { return client.clock.Seconds() >= next; });
    }
    tries = 0;
    const double begin = client.clock.Seconds();
    ASSERT_TRUE(Until([&] { return tries >= 4; }));
    // Four tries have three pauses between them, about 9 s in all. With a timer for each of the
    // five results, four tries would fit into one pause of 3 s.
    EXPECT_GT(client.clock.Seconds() - begin, 8.5) << "one every 3 s";
}

}  // namespace
}  // namespace zandrel
