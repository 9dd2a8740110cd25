/*
 * Plays simulated frames of chosen lengths to a frame-rate calculator and a quality manager, then
 * checks which features stay on and what the settings hold. Begin puts both on one scene object,
 * over settings that belong to the fixture, so calling it a second time acts like a later start on
 * the same installation. A test moves the player by assigning the place, and makes the machine
 * slow by lengthening the frames. The last test needs no scene: it connects a program log to an
 * exception logger and counts the reports.
 */
#include <gtest/gtest.h>

#include "client/app/ExceptionLogger.h"
#include "client/app/FPSCalculator.h"
#include "client/app/PerformanceManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "engine/TestScene.h"

namespace zandrel {

namespace {

struct PerformanceTest : testing::Test, TestScene {
    PerformanceManager& Begin() {
        SceneObject& object = scene.Create("quality");
        fps = &object.Add<FPSCalculator>();
        // The lambda reads the field at each call, so assigning a new place in the middle of a
        // test takes effect without another Begin.
        return object.Add<PerformanceManager>(*fps, prefs, [this] { return place; });
    }

    // Declared before the preferences, which are built from it; members are constructed in this
    // order.
    Settings settings{logger};
    PlayerPrefsManager prefs{settings, logger};
    PerformanceManager::Place place = PerformanceManager::Place::MATCH;
    FPSCalculator* fps = nullptr;
};

TEST_F(PerformanceTest, ANewInstallationShowsEverythingAndAnOldOneWhatWasChosen) {
    PerformanceManager& quality = Begin();
    int changes = 0;
    quality.InGameFeatureChangedEvent().Add([&] { ++changes; });
    Frames(2);
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::GROUND_DECALS));
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::MINIMAP));
    EXPECT_EQ(settings.GetInt("inGameFeatureSparkles"), 1);
    EXPECT_EQ(settings.GetInt("lobbyFeatureNone"), 1);
    // Filling in all the defaults is announced as one change, not one for each feature.
    EXPECT_EQ(changes, 1);

    quality.SetInGameFeatureEnabled(InGameFeature::SPARKLES, false);
    quality.SetInGameFeatureEnabled(InGameFeature::SPARKLES, false);
    // The second call repeats the value, so it announces nothing: 1 from the start plus 1 gives 2.
    EXPECT_EQ(changes, 2);
    // As if this version were the first to have it.
    settings.Remove("inGameFeatureGroundDecals");
    // Sparkles keep their stored refusal, while the keys removed here count as new and are
    // switched on.
    settings.Remove("inGameFeatureNone");
    PerformanceManager& next = Begin();
    Frames(2);
    EXPECT_FALSE(next.IsInGameFeatureEnabled(InGameFeature::SPARKLES));
    EXPECT_TRUE(next.IsInGameFeatureEnabled(InGameFeature::GROUND_DECALS));
}

TEST_F(PerformanceTest, ASlowMachineLosesTheDearestFeatureFirstAndTheChoiceIsKept) {
    PerformanceManager& quality = Begin();
    Frames(300, 1.0 / 60);
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::GROUND_DECALS));
    // 120 frames of 0.05 seconds are 6 seconds at 20 frames per second, after 5 seconds at 60 that
    // cost no feature.
    Frames(20 * 6, 0.05);
    EXPECT_FALSE(quality.IsInGameFeatureEnabled(InGameFeature::GROUND_DECALS));
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::ENVIRONMENT_ANIMATIONS));
    // Only the running state was lowered. The stored choice stays 1, so one slow session doesn't
    // overwrite what the player wants.
    EXPECT_EQ(settings.GetInt("inGameFeatureGroundDecals"), 1);

    quality.SetInGameFeatureEnabled(InGameFeature::GROUND_DECALS, true);  // the player wants it all the same
    // A whole minute of slowness takes other features but not the one that was switched on by
    // hand.
    Frames(20 * 60, 0.05);
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::GROUND_DECALS));
    EXPECT_FALSE(quality.IsInGameFeatureEnabled(InGameFeature::BULLET_PARTICLE_TRAILS));
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::MINIMAP));
    EXPECT_TRUE(quality.IsLobbyFeatureEnabled(LobbyFeature::DIALOG_ANIMATIONS));

    place = PerformanceManager::Place::ELSEWHERE;  // a hidden window is drawn slowly on purpose
    Frames(20 * 20, 0.05);
    EXPECT_TRUE(quality.IsLobbyFeatureEnabled(LobbyFeature::DIALOG_ANIMATIONS));
}

TEST_F(PerformanceTest, WithoutMemoryOnlyTheMinimapStays) {
    PerformanceManager& quality = Begin();
    Frames(2);
    int freed = 0;
    quality.LowMemoryEvent.Add([&] { ++freed; });
    quality.OnLowMemory();
    EXPECT_EQ(freed, 1);
    EXPECT_TRUE(quality.LowMemoryWarning());
    EXPECT_FALSE(quality.IsInGameFeatureEnabled(InGameFeature::BULLET_PARTICLE_TRAILS));
    EXPECT_FALSE(quality.IsLobbyFeatureEnabled(LobbyFeature::HI_RES_SPRITES));
    EXPECT_TRUE(quality.IsInGameFeatureEnabled(InGameFeature::MINIMAP));
    // As with slow frames, the shortage leaves the stored choice alone.
    EXPECT_EQ(settings.GetInt("inGameFeatureSparkles"), 1);
}

TEST_F(PerformanceTest, FrameRatesAreMeasuredEachSecond) {
    Begin();
    EXPECT_EQ(fps->GetAverageFPSForLastXSeconds(5), 0);
    // A frame of length zero has no rate and must not count, or the average below would be 16.
    Frames(1, 0);  // no time has passed
    Frames(8, 0.0625);
    Frames(1, 0.125);
    Frames(6, 0.0625);
    // 8 × 0.0625 + 0.125 + 6 × 0.0625 is exactly 1 second with 15 frames. The longest one lasts
    // 0.125 seconds, which gives 8 as the slowest rate.
    EXPECT_EQ(fps->lastSlowestFPS, 8);
    EXPECT_EQ(fps->lastAverageFPS, 15);
    Frames(32, 0.03125);
    EXPECT_EQ(fps->GetSlowestFPSForLastXSeconds(1), 32);
    // The slowest rates of the seconds measured so far are averaged: (8 + 32) / 2 = 20. Seconds
    // that haven't happened yet don't pull it down.
    EXPECT_EQ(fps->GetSlowestFPSForLastXSeconds(5), 20);
}

TEST(ExceptionLoggerTest, FiveErrorsAreReportedAndAllAreLogged) {
    ProgramLog log;
    std::vector<std::string> reports;
    ExceptionLogger errors(log, [&](std::string_view condition, std::string_view stackTrace) {
        EXPECT_FALSE(stackTrace.empty());
        reports.emplace_back(condition);
        // Logs an error from inside the report, which would call this function again if the logger
        // didn't guard against it.
        log.Error("a report that fails must not report itself");
    });
    testing::internal::CaptureStderr();
    log.Write("careful", LogLevel::WARN);
    for (int number = 1; number <= 7; ++number)
        log.Write("broken " + std::to_string(number), LogLevel::ERROR);
    const std::string written = testing::internal::GetCapturedStderr();
    // The seventh error is past the limit for reports but still reaches the log.
    EXPECT_NE(written.find("<color=red>Errorbroken 7"), std::string::npos);
    EXPECT_EQ(reports.size(), 5U);
    EXPECT_EQ(reports.back(), "broken 5");
}

}  // namespace

}  // namespace zandrel
