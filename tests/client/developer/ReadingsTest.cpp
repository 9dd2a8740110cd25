/*
 * Feeds the round-trip and frame-rate displays with chosen times in a bare scene and checks the
 * number and the colour they put on one label.
 */
#include <gtest/gtest.h>

#include "client/developer/FPSText.h"
#include "client/developer/RTTDisplay.h"
#include "client/developer/ReadingColor.h"
#include "engine/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

struct ReadingsTest : testing::Test {
    std::string Shown() const { return label.GetText().substr(0, label.GetText().find(' ')); }

    TestScene test;
    Text& label = test.scene.Create("Screen").Add<Canvas>().object.Child("Label").Add<Text>();
};

TEST_F(ReadingsTest, TheRoundTripIsThatOfTheLastSecond) {
    auto& display = test.scene.Create("Display").Add<RTTDisplay>();
    display.rttText = &label;
    const auto measure = [&](std::initializer_list<float> seconds) {
        for (const float each : seconds)
            display.ReceiveNewRTTValue(each);
        display.UpdateRTT();
        test.Frames(1);
        return display.GetAverageRTT();
    };
    // 67 is 200 / 3, so a zero is averaged in at first. Later rounds divide by their own values
    // alone: 600 / 3 and 400 / 1.
    EXPECT_EQ(measure({0.1F, 0.1F}), 67);
    EXPECT_EQ(measure({0.1F, 0.2F, 0.3F}), 200);
    EXPECT_EQ(Shown(), "300");
    EXPECT_EQ(label.color, POOR_READING);
    EXPECT_EQ(measure({0.4F}), 400);
    EXPECT_EQ(label.color, BAD_READING);
    EXPECT_EQ(measure({}), 0);
    EXPECT_EQ(Shown(), "0");
    EXPECT_EQ(label.color, GOOD_READING);
}

TEST_F(ReadingsTest, TheFrameRateIsThatOfTheLongestFrame) {
    auto& display = test.scene.Create("Display").Add<FPSText>();
    display.fpsText = &label;
    const auto draw = [&](int rate) {
        // One frame more than a second holds, so that a period of one second ends within the call:
        // 51 frames of 0.02 s take 1.02 s.
        test.Frames(rate + 1, 1.0 / rate);
        return label.color;
    };
    draw(50);
    test.Frames(1, 0.1);
    EXPECT_EQ(draw(50), GOOD_READING);
    // The single frame of 0.1 s sets the number, 1 / 0.1, yet does not spoil the colour.
    EXPECT_EQ(Shown(), "10");
    draw(25);
    // The run before this one also closes a period with faster frames in it; this one sees only
    // frames of 0.04 s.
    EXPECT_EQ(draw(25), POOR_READING);
    EXPECT_EQ(Shown(), "25");
    draw(8);
    EXPECT_EQ(draw(8), BAD_READING);
}

}  // namespace
}  // namespace zandrel
