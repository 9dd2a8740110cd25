/*
 * Checks when the client asks for a review, offers a survey or turns on notifications, using a
 * pretended phone and a backend run by the test itself. The fixture replaces the client that
 * TestClient started with one that uses this phone and backend. Whatever needs an answer from the
 * backend goes through Until, which moves both sides on in turn.
 */
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "SharedRecordingLogger.h"
#include "WaitUntil.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/TestClient.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/questions/NotificationsManager.h"
#include "client/questions/Questions.h"
#include "client/questions/RatingPromptManager.h"
#include "client/questions/SurveyDialogContent.h"
#include "client/ui/DialogManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

// Does nothing real: it counts the requests for a review and keeps the last address opened, for
// the tests to compare.
struct Phone : Device {
    DeviceAnswer AskForReview() override {
        ++reviews;
        return DeviceAnswer::DONE;
    }
    std::optional<std::string> PushToken() const override { return token; }
    bool OpenWebAddress(const std::string& address) override {
        opened = address;
        return true;
    }
    int reviews = 0;
    std::optional<std::string> token = "address of this phone";
    std::string opened;
};

/// A client on a phone, with a backend of its own.
struct QuestionsTest : testing::Test {
    QuestionsTest() {
        // The first client has to go before another is started in the same scene. The addresses
        // are filled in before the start, so that the new client finds this backend.
        machine.hub->object.DestroyNow();
        services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
        machine.hub = &StartClient(machine.scene, services);
    }
    ~QuestionsTest() override {
        // The phone and the services are destroyed before the machine, as they are declared after
        // it. The client that uses them must therefore go first, and the machine gets one on its
        // own services to take down.
        machine.hub->object.DestroyNow();
        machine.hub = &StartClient(machine.scene, machine.services);
    }
    template <class Condition>
    bool Until(Condition condition) {
        // Backend and client move only when they are stepped here, so a plain wait would never see
        // an answer.
        return WaitUntil(condition, [this] {
            backend.Step();
            machine.Frames(1, 1.0 / 60);
        });
    }
    bool SignIn() {
        return Until([this] { return machine.hub->backendService->IsUserDataLoaded(); });
    }

    SharedRecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
    TestClient machine;
    Phone phone;
    // Declared last because it is built from the machine and the phone, which have to exist by
    // then.
    ClientServices services{machine.content, machine.http,      machine.settings,
                            phone,           machine.resources, [] { return std::uint64_t{7}; }};
};

TEST_F(QuestionsTest, ReviewsAreAskedForAfterAWinAndNeverOften) {
    GameManager& hub = *machine.hub;
    RatingPromptManager& ratings = *hub.questions->ratings;
    const auto asksAfter = [&](int days, std::optional<int> rank) {
        // The clock is left alone and the account made older instead: a day has 86,400,000
        // milliseconds, so 2 days put its creation 172,800,000 back.
        const std::int64_t created = hub.GetClock().UtcMilliseconds() - days * std::int64_t{86'400'000};
        hub.customMetricsManager->SetUserProperty("creation_time", std::to_string(created));
        // Counted before the result is set, so that a review asked for by the lobby is not missed.
        const int before = phone.reviews;
        if (rank) {
            PlayerMatchResult result;
            result.displayRank = *rank;
            hub.playerMatchResultManager->SetPlayerMatchResult(result, true);  // the lobby may ask at once
        }
        ratings.ShowRatingPromptDialogIfNeeded()->Execute({});
        return phone.reviews > before;
    };
    // The order matters, since each call builds on the reviews asked for before it. A new account
    // is not asked even after a win, nor an older one after a fifth place.
    EXPECT_FALSE(asksAfter(0, 1));
    EXPECT_FALSE(asksAfter(2, 5));
    EXPECT_TRUE(asksAfter(2, 1));
    EXPECT_FALSE(asksAfter(2, 1)) << "the second time comes after three days";
    EXPECT_TRUE(asksAfter(4, 1));
    EXPECT_FALSE(asksAfter(8, std::nullopt)) << "once for each win";
    EXPECT_TRUE(asksAfter(8, 1));
    // Three reviews have been asked for by now, and neither another win nor a far older account
    // brings a fourth.
    EXPECT_FALSE(asksAfter(800, 1));
}

TEST_F(QuestionsTest, ASurveyIsOfferedOnItsDayAndOnce) {
    GameManager& hub = *machine.hub;
    ASSERT_TRUE(SignIn());
    // The game itself has none.
    auto& configuration =
        const_cast<::Configuration::Configuration&>(hub.sharedGameManager->configurationManager->Configuration());
    auto& survey = *configuration.mutable_globaldata()->add_surveydatas();
    survey.set_enabled(true);
    survey.set_daytosurveyon(1);
    // The placeholder stands here twice to show that each one is replaced, not just the first.
    survey.set_surveylink("https://example.org/?a={user_id}&b={user_id}");
    bool isDone = false;
    EventualPointer step;
    const auto offer = [&](bool cameFromTutorial) {
        isDone = false;
        // Kept outside the lambda, because an offered survey finishes only later, when the dialog
        // is answered. A step that is done at once has offered nothing.
        step = ShowSurveyPromptEventual(hub, cameFromTutorial);
        step->Execute([&] { isDone = true; });
        return !isDone;
    };
    EXPECT_FALSE(offer(true)) << "not right after the tutorial";
    // Has to stop the test on failure, as the next line uses the open dialog without checking that
    // there is one.
    ASSERT_TRUE(offer(false));
    hub.dialogManager->object.FindBelow<SurveyDialogContent>(SceneObject::Finding::ACTIVE)->OnYesClicked();
    EXPECT_TRUE(isDone);
    const std::string id = hub.backendService->GetPlayerID();
    EXPECT_EQ(phone.opened, "https://example.org/?a=" + id + "&b=" + id);
    // The account and the day are the same as before, so only the earlier offer can keep this one
    // back.
    EXPECT_FALSE(offer(false));
}

TEST_F(QuestionsTest, NotificationsAreOnOnlyWhenTheBackendKnowsTheDevice) {
    ASSERT_TRUE(SignIn());
    NotificationsManager& notifications = *machine.hub->questions->notifications;
    EXPECT_EQ(notifications.ShowPermissionDialogEventual(), NullEventual::Instance());
    notifications.EnableNotifications();
    // The call only sends the wish: the state changes when the backend has answered, which takes
    // the steps of Until.
    EXPECT_FALSE(notifications.NotificationsEnabled());
    EXPECT_TRUE(Until([&] { return notifications.NotificationsEnabled(); }));
    notifications.SetNotificationSetting("daily", true);
    EXPECT_TRUE(Until([&] { return notifications.GetNotificationSetting("daily"); }));

    bool failed = false;
    // With no token the device cannot be named to the backend. The callback then runs before the
    // call returns, and the state stays on.
    phone.token.reset();
    notifications.DisableNotification([&] { failed = true; });
    EXPECT_TRUE(failed);
    EXPECT_TRUE(notifications.NotificationsEnabled()) << "the backend still sends";

    int answers = 0;
    notifications.TryShowPermissionDialog([&] { ++answers; });
    EXPECT_TRUE(machine.hub->dialogManager->IsDialogShowing());
    // A click beside the dialog counts as an answer too. The second request is answered without
    // waiting for anybody, which makes two.
    machine.hub->dialogManager->OnScrimClicked();
    notifications.TryShowPermissionDialog([&] { ++answers; });
    EXPECT_EQ(answers, 2) << "nobody is asked twice";
}

}  // namespace
}  // namespace zandrel
