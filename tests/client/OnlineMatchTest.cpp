#include <gtest/gtest.h>

#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/TestClient.h"
#include "client/connection/GameServerManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "protocol/SpectateOption.h"

namespace zandrel {
namespace {

/// A backend on this machine, and clients that really come to it, so time passes for them as it does for us.
struct OnlineMatchTest : testing::Test {
    struct Friend : TestClient {
        explicit Friend(const Backend& backend) {
            services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
            hub->offlineMode = false;
            hub->teamName = "friends";  // alone, somebody new would play against bots
        }
        /// Also those who are out of sight.
        int NumPlayers() const { return hub->metagameManager->GetNumberOfPlayers(); }
    };

    template <class Condition>
    bool Until(Condition condition, std::initializer_list<Friend*> friends) {
        double last = clock.Seconds();
        return WaitUntil(condition, [&] {
            backend.Step();
            const double now = clock.Seconds();
            if (now - last < 1.0 / 60) return;
            for (Friend* each : friends)
                each->Frames(1, now - last);
            last = now;
        });
    }

    RecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
};

TEST_F(OnlineMatchTest, TwoFriendsMeetInAPrivateRoom) {
    Friend mira(backend);
    Friend sven(backend);
    ASSERT_TRUE(Until(
        [&] { return mira.hub->backendService->IsUserDataLoaded() && sven.hub->backendService->IsUserDataLoaded(); },
        {&mira, &sven}));
    std::string answers;
    const auto note = [&](const char* word) {
        return [&answers, word](bool isDone) { answers += isDone ? word : "no "; };
    };
    mira.hub->gameServerManager->CreatePrivateRoom(false, SpectateOption::EVERYONE, "", note("made "));
    ASSERT_TRUE(Until([&] { return !answers.empty(); }, {&mira, &sven}));
    const std::string code = mira.hub->desiredPrivateRoomCode;
    sven.hub->gameServerManager->JoinPrivateRoom("xx 000000", note("found "));
    ASSERT_TRUE(Until([&] { return answers.ends_with("no "); }, {&mira, &sven}));
    sven.hub->gameServerManager->JoinPrivateRoom(" " + code.substr(0, 2) + " " + code.substr(2), note("found "));
    ASSERT_TRUE(Until([&] { return answers.ends_with("found "); }, {&mira, &sven}));
    EXPECT_EQ(answers, "made no found ");

    mira.hub->ConnectForPlay();
    sven.hub->ConnectForPlay();
    ASSERT_TRUE(Until(
        [&] {
            return mira.NumPlayers() == 2 && sven.NumPlayers() == 2 && mira.hub->localPlayer && sven.hub->localPlayer;
        },
        {&mira, &sven}))
        << mira.logger.Text() << sven.logger.Text() << logger.Text();
    EXPECT_EQ(mira.hub->gameState, GameState::ONLINE_WAITING_FOR_PLAYERS);
    EXPECT_NE(mira.hub->localPlayer->ServerObjectID(), sven.hub->localPlayer->ServerObjectID());

    mira.hub->LeaveGame();
    EXPECT_TRUE(Until([&] { return sven.NumPlayers() == 1; }, {&mira, &sven}));
    EXPECT_EQ(mira.hub->gameState, GameState::LOBBY);
}

/// The farewell of the old line and whatever still comes over it must not end the new attempt.
TEST_F(OnlineMatchTest, WhoLeavesCanPlayAgainAtOnceFromEveryStep) {
    Friend mira(backend);
    ASSERT_TRUE(Until([&] { return mira.hub->backendService->IsUserDataLoaded(); }, {&mira}));
    const auto isWaiting = [&] { return mira.hub->gameState == GameState::ONLINE_WAITING_FOR_PLAYERS; };
    const auto plays = [&] { return isWaiting() && mira.hub->localPlayer; };
    int numFrames = 0;
    const auto passed = [&](int frames) { return [&numFrames, frames] { return ++numFrames > frames; }; };

    for (const int framesBeforeLeaving : {0, 1, 2, 3, 5, 8, 12, 1000}) {
        SCOPED_TRACE(framesBeforeLeaving);
        mira.hub->ConnectForPlay();
        numFrames = 0;
        const auto hasTried = passed(framesBeforeLeaving);
        ASSERT_TRUE(Until([&] { return hasTried() || plays(); }, {&mira}));
        mira.hub->LeaveGame();
        mira.hub->ConnectForPlay();
        ASSERT_TRUE(Until([&] { return plays() || mira.hub->gameState == GameState::FAILED_TO_CONNECT; }, {&mira}));
        ASSERT_TRUE(plays()) << mira.logger.Text();
        mira.hub->LeaveGame();
    }
}

TEST_F(OnlineMatchTest, TheNearestRegionIsFoundAndThePlayerMayChooseAnother) {
    Friend mira(backend);
    GameServerManager& servers = *mira.hub->gameServerManager;
    ASSERT_TRUE(Until(
        [&] {
            const auto pings = servers.RegionPings();
            return pings.contains("us") && pings.at("us") >= 0;
        },
        {&mira}))
        << mira.logger.Text() << logger.Text();
    EXPECT_LT(servers.RegionPings().at("us"), 1000);
    EXPECT_EQ(servers.GetRegion(), "us");
    servers.SetRegion("eu", true);
    EXPECT_EQ(servers.GetRegion(), "eu");
    servers.SetRegion("", false);
    EXPECT_EQ(servers.GetRegion(), "eu");
    servers.SetRegion("", true);
    EXPECT_EQ(servers.GetRegion(), "us");
}

TEST_F(OnlineMatchTest, WithoutARoomThePlayerIsToldAndCanTryAgain) {
    Friend mira(backend);
    mira.services.addresses.rooms = "http://localhost:1/Function";
    ASSERT_TRUE(Until([&] { return mira.hub->backendService->IsUserDataLoaded(); }, {&mira}));
    mira.hub->ConnectForPlay();
    EXPECT_TRUE(Until([&] { return mira.hub->gameState == GameState::FAILED_TO_CONNECT; }, {&mira}));
    mira.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
    mira.hub->ConnectForPlay();
    EXPECT_TRUE(Until([&] { return mira.hub->localPlayer != nullptr; }, {&mira}));
}

}  // namespace
}  // namespace zandrel
