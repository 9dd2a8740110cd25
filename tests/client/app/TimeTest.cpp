/*
 * Checks the calendar and the texts for times with a clock that the test moves by hand. Advancing
 * the clock stands for a machine that slept or was set anew, while playing frames lets the manager
 * notice it. The fixture's clock starts at midnight UTC, and the sums in the tests build on that.
 * TimeManager counts in milliseconds and UnixTime in seconds.
 */
#include <gtest/gtest.h>

#include "client/app/TimeManager.h"
#include "client/app/UnixTime.h"
#include "engine/TestScene.h"

namespace zandrel {

namespace {

constexpr std::int64_t SECOND = 1000;
constexpr std::int64_t MINUTE = 60 * SECOND;
constexpr std::int64_t HOUR = 60 * MINUTE;
constexpr std::int64_t DAY = 24 * HOUR;

struct TimeTest : testing::Test, TestScene {
    TimeManager& time = scene.Create("time").Add<TimeManager>();
};

TEST_F(TimeTest, TheDayChangesASecondAfterMidnightAlsoWhenTheMachineSlept) {
    int changes = 0;
    time.DayChanged.Add([&] { ++changes; });
    scene.time.scale = 0;  // a pause of the game is none of the calendar
    // Half a second past the next midnight. The frame of 0.1 brings it to 0.6, still too early,
    // and the one of 0.5 to 1.1, past the second that must go by.
    clock.Advance(86400.5);
    Frames(1, 0.1);
    EXPECT_EQ(changes, 0);
    Frames(1, 0.5);
    EXPECT_EQ(changes, 1);
    clock.Advance(3 * 86400);
    Frames(3);
    // Three days missed at once are one change, not three.
    EXPECT_EQ(changes, 2);
    clock.Advance(-2 * 86400);
    Frames(3);
    // A clock that goes back also changes the day.
    EXPECT_EQ(changes, 3) << "the clock was wrong, and was set";
    clock.Advance(86400);
    Frames(3);
    EXPECT_EQ(changes, 4);
    time.StopDetectDayChange();
    // A whole day passes in this frame, but detection has been stopped.
    Frames(1, 86400);
    EXPECT_EQ(changes, 4);
}

TEST_F(TimeTest, DaysBeginAtMidnightUtc) {
    const auto midnight = static_cast<double>(time.UtcNow());
    clock.Advance(3600);
    EXPECT_FALSE(time.IsToday(midnight - 1));
    // Midnight itself belongs to the day that it begins.
    EXPECT_TRUE(time.IsToday(midnight));
    EXPECT_EQ(time.UtcTommorow(), static_cast<std::int64_t>(midnight) + DAY);
    // Part of a day is dropped: one millisecond short of 24 hours is 0 days.
    EXPECT_EQ(TimeManager::MillisecondsToWholeDays(86'399'999), 0);
    EXPECT_EQ(TimeManager::MillisecondsToWholeDays(86'400'000), 1);

    const UnixTime unix(clock);
    // The argument counts days from today, so -1 gives the start of yesterday.
    EXPECT_EQ(unix.UnixTimestampAtStartOfDay(-1), 1'767'225'600 - 86400);
    EXPECT_EQ(UnixTime::StartOfDay(unix.Current()), 1'767'225'600);
    // One second before a year begins is still December.
    EXPECT_EQ(UnixTime::GetMonthOfTimestamp(1'767'225'599), 12);
}

TEST_F(TimeTest, SpansReadWell) {
    // The texts carry localisation keys between # signs, and the expected values leave them
    // untranslated.
    const std::string s = "#Generic/Time/Abbreviation/Seconds#";
    const std::string m = "#Generic/Time/Abbreviation/Minutes#";
    const std::string h = "#Generic/Time/Abbreviation/Hours#";
    const std::string d = "#Generic/Time/Abbreviation/Days#";
    // Seconds are cut, not rounded, so 59.9 gives 59. The full text adds a second unit: a minute
    // shows its 0 seconds, but an hour or a day drops an empty rest. With 2 days and 5 minutes the
    // empty hours are skipped.
    const struct {
        std::int64_t span;
        std::string shortText;
        std::string fullText;
    } cases[] = {
        {0, "0" + s, "0" + s},
        {59'900, "59" + s, "59" + s},
        {MINUTE, "1" + m, "1" + m + " 0" + s},
        {HOUR, "1" + h, "1" + h},
        {2 * DAY + 5 * MINUTE, "2" + d, "2" + d + " 5" + m},
        {DAY, "1" + d, "1" + d},
    };
    for (const auto& [span, shortText, fullText] : cases) {
        EXPECT_EQ(time.ToUIString(span, TimeSpanUIFormatType::SHORT), shortText);
        EXPECT_EQ(time.ToUIString(span, TimeSpanUIFormatType::FULL), fullText);
    }
    EXPECT_EQ(UnixTime::SecondsToDisplayString(307), "5:07");
    EXPECT_EQ(UnixTime::SecondsToDisplayString(3599), "59:59");
    // 3907 = 3600 + 5 × 60 + 7. The minutes get a leading zero only when hours stand before them.
    EXPECT_EQ(UnixTime::SecondsToDisplayString(3907), "1:05:07");
}

TEST_F(TimeTest, WhatWasWrittenIsReadAgain) {
    // The sign applies to the whole span, days are set off by a point, and a fraction has seven
    // digits: 50 milliseconds are .0500000.
    const struct {
        std::int64_t span;
        const char* text;
    } cases[] = {
        {0, "00:00:00"}, {-(DAY + 2 * HOUR + 3 * MINUTE + 4 * SECOND), "-1.02:03:04"}, {HOUR + 50, "01:00:00.0500000"}};
    for (const auto& [span, text] : cases) {
        EXPECT_EQ(TimeManager::ToTimeSpanText(span), text);
        EXPECT_EQ(TimeManager::FromTimeSpanText(text), span);
    }
    // A number alone means days, and spaces around it are ignored. Two parts are hours and
    // minutes, so "01:30" is 90 minutes.
    EXPECT_EQ(TimeManager::FromTimeSpanText(" 3 "), 3 * DAY);
    EXPECT_EQ(TimeManager::FromTimeSpanText("01:30"), 90 * MINUTE);
    // Hours above 23, seconds above 59, days set off by a colon and numbers too large to hold are
    // refused rather than carried over or cut.
    for (const char* wrong : {"", "x", "25:00", "1:2:3:4", "01:00:61", "-", ".01:00", "99999999999999999999"})
        EXPECT_EQ(TimeManager::FromTimeSpanText(wrong), std::nullopt) << wrong;

    // No date and the empty text stand for each other in both directions.
    EXPECT_EQ(TimeManager::ToDateText(std::nullopt), "");
    EXPECT_EQ(TimeManager::FromDateText(""), std::nullopt);
    EXPECT_EQ(TimeManager::FromDateText(TimeManager::ToDateText(time.UtcNow())), time.UtcNow());
}

}  // namespace

}  // namespace zandrel
