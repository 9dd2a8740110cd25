/*
 * Checks which tutorial steps are reported to analytics when the player dashes all the time.
 * Analytics joins the reported step names into one text, and the test calls WatchMovement and
 * LogReachedTarget for every step of each tutorial, then compares that text.
 */
#include <gtest/gtest.h>

#include "accounts/CustomMetricsManager.h"
#include "client/objects/Stage.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialMetrics.h"

namespace zandrel {
namespace {

struct Analytics : IAnalyticsService {
    void LogEvent(const std::string&, const Parameters& parameters) override {
        for (const auto& [name, value] : parameters) {
            // std::get throws if such a parameter holds anything but a string, which fails the
            // test.
            if (name.starts_with("tutorial_step")) heard += std::get<std::string>(value) + " ";
        }
    }
    void SetUserProperty(const std::string&, const std::string&) override {}

    std::string heard;
};

TEST(TutorialMetricsTest, MovesAreCountedInTheStepThatTeachesToDash) {
    Stage stage;
    CustomMetricsManager& events = *stage.hub->customMetricsManager;
    events.SetClient(CustomMetricsManager::Client{.isSignedIn = [] { return true; },
                                                  .isAccountLoaded = [] { return false; },
                                                  .send = [](const auto&) {},
                                                  .uiState = [] { return ""; }});
    stage.hub->localPlayer = &stage.Put(ObjectType::WIZARD).Get<PlayerHandler>();
    // Stays set through all steps, so a dash counted in too many of them would lengthen the text.
    stage.hub->localPlayer->usingDashAbility = true;
    for (const Tutorial& tutorial : AllTutorials()) {
        Analytics analytics;
        events.analytics.service = &analytics;
        TutorialMetrics metrics(*stage.hub);
        for (int step = 0; step < static_cast<int>(tutorial.tutorialSteps.size()); ++step) {
            metrics.WatchMovement(tutorial, step);
            metrics.LogReachedTarget(tutorial, step);
        }
        // The service is a local of this pass, so the pointer to it has to go before the pass
        // ends.
        events.analytics.service = nullptr;
        // The same four words are expected of every tutorial, however many steps it has.
        EXPECT_EQ(analytics.heard, "used_dash dash reached_house dash ");
    }
}

}  // namespace
}  // namespace zandrel
