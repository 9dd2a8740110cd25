#include <gtest/gtest.h>
#include <unistd.h>

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "backend/Backend.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/developer/DeveloperMode.h"
#include "client/developer/PrimaryGameFunctionalityTest.h"
#include "engine/TestScene.h"
#include "engine/content/Content.h"
#include "engine/platform/Device.h"
#include "hosting/ResourceFolder.h"
#include "system/Settings.h"
#include "system/net/HttpClient.h"

namespace zandrel {
namespace {

/// A scene in which no client has begun, and a backend that knows nobody.
struct PlayThroughTest : testing::Test, TestScene {
    using State = PrimaryGameFunctionalityTest::State;

    PlayThroughTest() {
        scene.System<DeveloperMode>().isOn = true;
        services.profileFolder = profile.Path();
        services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
        run.accounts = {{"tester@example.org", "of-this-test-only"}};
        run.MatchPlayed.Add([this](const std::string& mode) { played += mode + " "; });
    }
    ~PlayThroughTest() override {
        if (GameManager* hub = GameManager::Find(scene)) hub->object.DestroyNow();
    }
    void Play(int times) {
        constexpr double FRAME = 1.0 / 30;
        constexpr double LONGEST = 1200;
        run.Start(services, times);
        for (double passed = 0; passed < LONGEST && run.IsRunning(); passed += FRAME) {
            clockOfBackend.Advance(FRAME);
            backend.Step();
            Frames(1, FRAME);
            const GameManager* hub = GameManager::Find(scene);
            if (!hub || !IsMatch(hub->gameState)) usleep(500);  // replies take their time
        }
    }

    const TemporaryFolder profile;
    ManualClock clockOfBackend;
    SharedRecordingLogger loggerOfBackend;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources",
                     .port = 0,
                     .takesFreePorts = true,
                     .isForDevelopers = true,
                     .secondsBetweenSigns = 0.02},
                    clockOfBackend,
                    loggerOfBackend};
    HttpClient http{arrivals};
    Settings settings{logger};
    Device device;
    Content content{arrivals,
                    http,
                    logger,
                    BUILD_FOLDER "/data/Resources",
                    BUILD_FOLDER "/downloads-of-tests",
                    Content::Loading::AT_ONCE};
    ResourceFolder resources{BUILD_FOLDER "/data/Resources"};
    ClientServices services{content, http, settings, device, resources, [] { return std::uint64_t{7}; }};
    PrimaryGameFunctionalityTest& run = scene.System<PrimaryGameFunctionalityTest>();
    std::string played;
};

TEST_F(PlayThroughTest, TheGamePlaysItselfFromTheSignInToTheEndOfAMatch) {
    run.makesAccounts = true;
    Play(1);
    EXPECT_EQ(run.GetState(), State::PASSED) << run.Failure() << logger.Text();
    EXPECT_EQ(played, "ROYALE_MODE:1: ");
    EXPECT_EQ(logger.Text().find("ERROR"), std::string::npos) << logger.Text();
    EXPECT_EQ(logger.Text().find(run.accounts.front().password), std::string::npos);
}

TEST_F(PlayThroughTest, AnAccountThatTheBackendDoesNotKnowIsTriedThreeTimes) {
    Play(1);
    EXPECT_EQ(run.GetState(), State::FAILED);
    EXPECT_EQ(run.Failure(), "Failed to sign into account after 3 attempts");
    EXPECT_EQ(played, "");
}

TEST_F(PlayThroughTest, WithoutABackendItEndsAfterAMinute) {
    services.addresses = {};
    services.isBackendRemote = true;
    Play(1);
    EXPECT_EQ(run.Failure().substr(0, 39), "LoadMainScene timed out after 60s while");
}

}  // namespace
}  // namespace zandrel
