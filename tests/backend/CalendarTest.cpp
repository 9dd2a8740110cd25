/*
 * Moves a clock by hand and checks which day the backend then believes in. The first test feeds
 * rows of days straight into a calendar and compares the earliest and latest day it allows; the
 * second sends the clock of a whole backend back and ahead, and looks at a player's age and quests
 * through ordinary calls.
 */
#include <gtest/gtest.h>

#include "MoveHands.h"
#include "TestOffice.h"
#include "backend/Calendar.h"
#include "backend/Times.h"

namespace zandrel {
namespace {

TEST(CalendarTest, BelievesWhatMostOfTheLastDaysAgreeOn) {
    // After 98, 99 and 100 a jump to 465 leaves 101 to 465 open; 466 makes that 102 to 466, and
    // with 467 the new row settles on a single day.
    const struct {
        const char* name;
        std::vector<int> dates;  // of the days on which the backend ran; today is the last
        int earliest;
        int latest;
    } cases[] = {
        {"the first day", {100}, 100, 100},
        {"day after day", {96, 97, 98, 99, 100}, 100, 100},
        {"back after a year", {98, 99, 100, 465}, 101, 465},
        {"which is true", {98, 99, 100, 465, 466, 467}, 467, 467},
        {"three days behind", {97, 98, 99, 100, 97}, 97, 101},
        {"an empty battery", {97, 98, 99, 100, 0}, 0, 101},
        {"over midnight", {98, 99, 100, 465, 466}, 102, 466},
        {"and right again", {98, 99, 100, 465, 466, 101}, 101, 103},
        {"back and forth", {98, 99, 100, 465, 100, 465, 100, 465}, 101, 465},
        {"a new machine was wrong at first", {0, 100}, 1, 100},
    };
    for (const auto& each : cases) {
        RecordingLogger logger;
        Store store(logger, {});
        ManualClock clock(0);
        Calendar calendar(store, clock);
        int before = 0;
        for (const int date : each.dates) {
            // The clock takes steps, not dates: 98, 99, 100, 465 become 98, 1, 1 and 365, and a
            // date that lies earlier gives a negative step.
            MoveHands(clock, date - std::exchange(before, date));
            calendar.CountDay();
        }
        // Counts no day itself, so it can only agree by what the first calendar left in the store.
        const Calendar again(store, clock);
        for (const Calendar::Span now : {calendar.Now(), again.Now()}) {
            EXPECT_EQ(now.earliest / MS_PER_DAY, each.earliest) << each.name;
            EXPECT_EQ(now.latest / MS_PER_DAY, each.latest) << each.name;
        }
    }
}

TEST(CalendarTest, AWrongClockBeginsNoQuestAnewAndMakesNobodyOlder) {
    TestOffice backend;
    const Json session = backend.SignIn("signInAnonymously");
    const auto load = [&] {
        const std::string token = backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}})["idToken"];
        return backend.Call("LoadUserData", Json::object(), token)["data"];
    };
    const std::string token = backend.SignIn("refresh", {{"refreshToken", session["refreshToken"]}})["idToken"];
    backend.Call("SaveUserData", {{"age", 12}}, token);
    backend.PassDays(10);
    const Json quests = load()["questGroups"];
    // Without quests the comparison below would hold for nothing.
    ASSERT_GE(quests.size(), 2U);
    for (int time = 0; time < 8; ++time) {
        for (const double days : {-3.0, 80.0}) {
            MoveHands(backend.clock, days);
            backend.office.DoOncePerSecond();
            EXPECT_EQ(load()["age"], 12) << time;
            // Quests are compared only once the clock is right again; the age must hold even while
            // it is wrong.
            MoveHands(backend.clock, -days);
            backend.office.DoOncePerSecond();
            EXPECT_EQ(load()["questGroups"], quests) << days;
        }
    }
}

}  // namespace
}  // namespace zandrel
