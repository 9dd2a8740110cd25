/*
 * Lets the game play itself against a real backend in the same process and checks how the run
 * ends. The fixture sets up developer mode, the addresses and the account first; Play then starts
 * the run and moves backend and client forward together until it stops or 1200 simulated seconds
 * are over. The tests differ in whether accounts may be made and whether a backend can be reached.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "backend/Backend.h"
#include "client/TestMachine.h"
#include "client/app/GameManager.h"
#include "client/developer/DeveloperMode.h"
#include "client/developer/PrimaryGameFunctionalityTest.h"

namespace zandrel {
namespace {

/// A scene in which no client has begun, and a backend that knows nobody.
struct PlayThroughTest : testing::Test, TestMachine {
    using State = PrimaryGameFunctionalityTest::State;

    PlayThroughTest() {
        scene.System<DeveloperMode>().isOn = true;
        services.profileFolder = profile.Path();
        services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
        run.accounts = {{"tester@example.org", "of-this-test-only"}};
        run.MatchPlayed.Add([this](const std::string& mode, const std::string&) { played += mode + " "; });
    }
    ~PlayThroughTest() override {
        // The scene belongs to a base class and would outlive the backend and the profile folder,
        // so the hub is ended here while both still exist. There may be none if no client began.
        if (GameManager* hub = GameManager::Find(scene)) hub->object.DestroyNow();
    }
    void Play(int times) {
        constexpr double FRAME = 1.0 / 30;
        constexpr double LONGEST = 1200;
        run.Start(services, times);
        for (double passed = 0; passed < LONGEST && run.IsRunning(); passed += FRAME) {
            // Both sides advance by the same 1/30 second, so their clocks stay in step.
            clockOfBackend.Advance(FRAME);
            backend.Step();
            Frames(1, FRAME);
            const GameManager* hub = GameManager::Find(scene);
            // Replies need real time, while the loop runs through simulated time much faster. The
            // wait of half a millisecond keeps simulated time limits from running out too early;
            // within a match it is left out.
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
    PrimaryGameFunctionalityTest& run = scene.System<PrimaryGameFunctionalityTest>();
    std::string played;
};

TEST_F(PlayThroughTest, TheGamePlaysItselfFromTheSignInToTheEndOfAMatch) {
    // The backend knows nobody at first, so the sign-in can succeed only if the run may create the
    // account.
    run.makesAccounts = true;
    Play(1);
    EXPECT_EQ(run.GetState(), State::PASSED) << run.Failure() << logger.Text();
    // The handler adds a space after each mode, so this text means exactly one match.
    EXPECT_EQ(played, "ROYALE_MODE:1: ");
    EXPECT_EQ(logger.Text().find("ERROR"), std::string::npos) << logger.Text();
    // The password must not appear anywhere in the log.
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
    // The minute is simulated, 1800 frames of 1/30 second. Only the first 39 characters are
    // compared, up to and including "while", so what it was waiting for is left open.
    EXPECT_EQ(run.Failure().substr(0, 39), "LoadMainScene timed out after 60s while");
}

}  // namespace
}  // namespace zandrel
