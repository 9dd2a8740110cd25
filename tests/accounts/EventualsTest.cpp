/*
 * Runs groups of steps, in sequence or in parallel, whose ends the test triggers by hand, and
 * checks that each group reports its own end exactly once, or not at all once it has gone.
 */
#include <gtest/gtest.h>
#include <utility>

#include "accounts/Eventuals.h"

namespace zandrel {
namespace {

/// A step that ends when the test says so.
struct Step {
    IEventual::Completed end;
    // Stays empty until the group starts this step, so end also tells whether it has begun. The
    // lambda keeps this, so a Step must not be copied or moved.
    EventualPointer eventual = std::make_shared<Eventual>([this](IEventual::Completed done) { end = std::move(done); });
};

TEST(EventualsTest, OneAfterTheOther) {
    Step first;
    Step second;
    SequentialEventuals all({NullEventual::Instance(), first.eventual, NullEventual::Instance()});
    int ends = 0;
    all.Execute([&] { ++ends; });
    EXPECT_EQ(all.NonNullCount(), 1U);
    all.Add(second.eventual);
    EXPECT_FALSE(second.end);
    first.end();
    EXPECT_EQ(ends, 0);
    second.end();
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(all.IsComplete());
}

TEST(EventualsTest, AStepThatEndsTwiceOrTooLateChangesNothing) {
    Step first;
    Step second;
    int ends = 0;
    {
        // Hands the pointers over, so the steps keep none and only end is left to call after the
        // group has gone.
        SequentialEventuals all({std::exchange(first.eventual, {}), std::exchange(second.eventual, {})});
        all.Execute([&] { ++ends; });
        first.end();
        first.end();
        EXPECT_EQ(ends, 0) << "the second one goes on";
    }
    second.end();
    EXPECT_EQ(ends, 0);
}

TEST(EventualsTest, AllAtOnce) {
    Step first;
    Step second;
    ParallelEventuals all({first.eventual, NullEventual::Instance(), second.eventual});
    int ends = 0;
    all.Execute([&] { ++ends; });
    second.end();
    // Must not count as the end of the other step.
    second.end();
    EXPECT_EQ(ends, 0);
    first.end();
    first.end();
    EXPECT_EQ(ends, 1);
}

}  // namespace
}  // namespace zandrel
