/*
 * Drives coroutines through a scheduler by hand and records in one trace when each part of them
 * runs. Every update first adds a '|', so a letter's place among the bars tells the update it ran
 * in. Routines take the trace by reference and write to it before and after a wait; the handles
 * that Start returns serve to stop them, to wait for them or to ask how they ended.
 */
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

#include "RecordingLogger.h"
#include "core/Routine.h"

namespace zandrel {
namespace {

struct RoutineTest : testing::Test {
    RecordingLogger logger;
    // Takes the logger by reference, so the logger has to be declared before it.
    RoutineScheduler scheduler{logger};
    std::string trace;

    void UpdateTimes(int times) {
        for (int i = 0; i < times; ++i) {
            trace += '|';
            // Passes the running total, not the step. A step of 0.25 is exact in binary, so sums
            // such as 0.75 carry no rounding error.
            scheduler.Update(time += 0.25);
        }
    }
    double time = 0;
};

Routine Write(std::string& trace, char letter, RoutineWait wait) {
    trace += letter;
    co_await wait;
    trace += letter;
}

TEST_F(RoutineTest, EachWaitEndsAtItsUpdate) {
    // The routine starts in the first update. With Seconds(0.5) it begins at a time t and goes on
    // at t + 0.5, two updates later: "|a||a|||". NextUpdate(3) takes three updates: "|a|||a||".
    const struct {
        const char* name;
        RoutineWait wait;
        const char* trace;
    } cases[] = {
        {"next update", NextUpdate(), "|a|a||||"},
        {"third update", NextUpdate(3), "|a|||a||"},
        {"seconds", Seconds(0.5), "|a||a|||"},
        {"no time at all", Seconds(0), "|a|a||||"},
        {"a condition that holds", Until([] { return true; }), "|a|a||||"},
        {"a condition that never holds", Until([] { return false; }), "|a|||||"},
        {"end of frame, which never comes", EndOfFrame(), "|a|||||"},
    };
    for (const auto& [name, wait, expected] : cases) {
        SCOPED_TRACE(name);
        trace.clear();
        RoutineHandle handle = scheduler.Start(Write(trace, 'a', wait));
        UpdateTimes(6);
        EXPECT_EQ(trace, expected);
        // The waits that never end would otherwise leave their routine in the scheduler for the
        // cases that follow.
        handle.Stop();
    }
}

TEST_F(RoutineTest, NewestRunsFirstAndAStartedOneNotBeforeTheNextUpdate) {
    scheduler.Start(Write(trace, 'a', NextUpdate()));
    scheduler.Start(Write(trace, 'b', NextUpdate()));
    EXPECT_EQ(trace, "");
    UpdateTimes(3);
    EXPECT_EQ(trace, "|ba|ba|");
}

TEST_F(RoutineTest, StartNowRunsTheFirstPartInsideTheCall) {
    RoutineHandle handle;
    scheduler.StartNow(Write(trace, 'a', EndOfFrame()), handle);
    EXPECT_EQ(trace, "a");
    UpdateTimes(1);
    EXPECT_EQ(trace, "a|");
    scheduler.UpdateEndOfFrame();
    EXPECT_EQ(trace, "a|a");
    EXPECT_TRUE(handle.Finished());
}

// Takes the handle by value, so the coroutine keeps its own copy for as long as it waits.
Routine WaitFor(std::string& trace, RoutineHandle other) {
    co_await other;
    trace += 'w';
}

TEST_F(RoutineTest, AWaitingRoutineGoesOnInTheUpdateAfterTheOtherEnded) {
    const RoutineHandle other = scheduler.Start(Write(trace, 'a', NextUpdate(2)));
    scheduler.Start(WaitFor(trace, other));
    UpdateTimes(5);
    // The waiting routine is the newer one and runs first in each update. In the third it looks
    // before 'a' has ended, so 'w' comes in the fourth.
    EXPECT_EQ(trace, "|a||a|w|");
}

TEST_F(RoutineTest, AWaitingRoutineNeverGoesOnWhenTheOtherWasStopped) {
    RoutineHandle other = scheduler.Start(Write(trace, 'a', NextUpdate(2)));
    scheduler.Start(WaitFor(trace, other));
    UpdateTimes(1);
    other.Stop();
    UpdateTimes(4);
    EXPECT_EQ(trace, "|a||||");
    // Stopped is not finished: the handle tells the two apart, and the waiting routine goes on
    // only after a real end.
    EXPECT_FALSE(other.Finished());
}

// Takes the handles by reference because its own is filled in only after Start has returned. The
// body first runs in the next update, when both are set.
Routine StopAllOf(std::string& trace, RoutineHandle& self, RoutineHandle& other) {
    self.Stop();
    other.Stop();
    // Stopping itself does not cut the routine off at once: it runs on to its next wait and never
    // comes back from there.
    trace += 's';
    co_await NextUpdate();
    trace += "never";
}

TEST_F(RoutineTest, ARoutineMayStopItselfAndOthersWhileTheRestGoesOn) {
    scheduler.Start(Write(trace, 'c', NextUpdate()));
    RoutineHandle other = scheduler.Start(Write(trace, 'o', NextUpdate()));
    RoutineHandle self;
    self = scheduler.Start(StopAllOf(trace, self, other));
    UpdateTimes(3);
    EXPECT_EQ(trace, "|sc|c|");
    EXPECT_EQ(scheduler.NumRunning(), 0U);
}

TEST_F(RoutineTest, AConditionMayStopItsOwnRoutine) {
    RoutineHandle self;
    // Forty characters are more than the usual strings keep inside themselves, so the text lies on
    // the heap and memory freed too early has a chance to show.
    const std::string held(40, 'x');
    self = scheduler.Start(Write(trace, 'a', Until([this, &self, held] {
                                     self.Stop();
                                     trace += held.back();  // which lives as long as the condition
                                     return true;
                                 })));
    UpdateTimes(3);
    // The condition is asked in the second update and says true, yet the second 'a' is missing,
    // because the routine was stopped meanwhile.
    EXPECT_EQ(trace, "|a|x|");
    EXPECT_EQ(scheduler.NumRunning(), 0U);
}

Routine Fail() {
    co_await NextUpdate();
    throw std::runtime_error("the gate is stuck");
}

TEST_F(RoutineTest, AFailingRoutineCostsOnlyItself) {
    scheduler.Start(Write(trace, 'a', NextUpdate()));
    const RoutineHandle failing = scheduler.Start(Fail());
    UpdateTimes(3);
    // The throw comes in the second update, before the older routine has its turn there, and that
    // one still writes its 'a'.
    EXPECT_EQ(trace, "|a|a|");
    EXPECT_TRUE(failing.Finished());
    EXPECT_EQ(logger.Text(), "ERROR RoutineScheduler Exception: the gate is stuck\n");
}

// Counts its living copies in an int outside. Copying adds one and destruction takes one away, so
// the count returns to 0 only when each copy is gone.
struct Owned {
    explicit Owned(int& counter) : alive(&counter) { ++*alive; }
    Owned(const Owned& other) : alive(other.alive) { ++*alive; }
    ~Owned() { --*alive; }
    int* alive;
};

Routine Keep(Owned owned) {
    // The pointer is never null here, so this loops until the routine is destroyed from outside.
    while (owned.alive)
        co_await NextUpdate();
}

TEST_F(RoutineTest, WhatARoutineHoldsIsFreedWhenItIsStoppedOrItsSchedulerGoes) {
    int alive = 0;
    // Declared outside the block so that the handle is still there when the scheduler is gone, and
    // can be asked safely that it no longer runs.
    RoutineHandle outlives;
    {
        RoutineScheduler own(logger);
        RoutineHandle stopped = own.Start(Keep(Owned(alive)));
        outlives = own.Start(Keep(Owned(alive)));
        own.Update(1);
        EXPECT_EQ(alive, 2);
        stopped.Stop();
        EXPECT_EQ(alive, 1);
    }
    EXPECT_EQ(alive, 0);
    EXPECT_FALSE(outlives.Running());
}

}  // namespace
}  // namespace zandrel
