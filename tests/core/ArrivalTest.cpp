/*
 * Tests how results and steps are handed over through Arrivals. A Promise is the answering side
 * and a Pending the waiting side; answers and added steps take effect only when Deliver is called.
 * The tests build up a trace of what ran and cover errors, releases, lost promises, the end of the
 * queue and routines that wait.
 */
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>
#include <thread>

#include "RecordingLogger.h"
#include "core/Pending.h"

namespace zandrel {
namespace {

class ArrivalTest : public testing::Test {
protected:
    RecordingLogger logger;
    Arrivals arrivals{logger};
    std::string trace;
};

TEST_F(ArrivalTest, AStepThatThrowsCostsItselfAloneAndNewStepsWait) {
    Subscription service = arrivals.Poll("Service", [&] {
        trace += 's';
        arrivals.Add([&] { trace += 'n'; });
        throw std::runtime_error("line lost");
    });
    arrivals.Add([] { throw std::runtime_error("bad reply"); });
    arrivals.Add([&] {
        trace += 'a';
        arrivals.Add([&] { trace += 'b'; });
    });
    EXPECT_EQ(trace, "");
    arrivals.Deliver();
    // The poll runs before the waiting steps are taken up, so the n it adds still joins this
    // delivery, behind a. The b is added by a step that is already being delivered, so it waits
    // for the next one.
    EXPECT_EQ(trace, "san");
    service.End();
    arrivals.Deliver();
    EXPECT_EQ(trace, "sanb");
    // An error in a poll is logged under the name of the poll, one in an added step under the
    // common name.
    EXPECT_EQ(logger.Text(), "ERROR Service Exception: line lost\nERROR Arrivals Exception: bad reply\n");
}

TEST_F(ArrivalTest, AResultArrivesOnceAndOnlyInADelivery) {
    const Promise<std::string> promise(arrivals);
    Pending<std::string> pending = promise.Ask();
    pending.OnDone([&] { trace += pending.Result(); });
    // The answer comes from another thread. After the join it has surely been given, yet the
    // waiting side must not see it before a delivery.
    std::thread([&] { promise.Succeed("x"); }).join();
    // The first answer counts, so this one changes nothing.
    promise.Fail("too late");
    EXPECT_TRUE(pending.Valid());
    EXPECT_FALSE(pending.Done());
    EXPECT_THROW(pending.Result(), std::logic_error);
    arrivals.Deliver();
    EXPECT_EQ(trace, "x");
    EXPECT_TRUE(pending.Succeeded());

    pending.OnDone([&] { trace += 'y'; });  // long done: still not inside the call
    EXPECT_EQ(trace, "x");
    arrivals.Deliver();
    arrivals.Deliver();
    EXPECT_EQ(trace, "xy");
}

TEST_F(ArrivalTest, NothingArrivesAfterARelease) {
    const Promise<int> first(arrivals);
    const Promise<int> second(arrivals);
    Pending<int> pending = first.Ask();
    pending.OnDone([&] { trace += '1'; });
    first.Succeed(1);  // on its way already
    // Assigning a new Pending releases the old one. Its callback must not run, although the answer
    // is already queued, so no 1 shows up in the trace.
    pending = second.Ask();
    EXPECT_FALSE(first.Wanted());
    EXPECT_TRUE(second.Wanted());
    pending.OnDone([&] {
        trace += '2';
        pending.Release();  // also from inside the callback
        trace += pending.Valid() ? 'v' : 'g';
    });
    second.Fail("gone");
    arrivals.Deliver();
    EXPECT_EQ(trace, "2g");
    EXPECT_FALSE(pending.Done());
}

TEST_F(ArrivalTest, AReleaseMayEndTheHolder) {
    struct Holder {
        Pending<int> pending;
    };
    const Promise<int> promise(arrivals);
    auto holder = std::make_shared<Holder>();
    const std::weak_ptr<Holder> watched = holder;
    holder->pending = promise.Ask();
    // The callback owns the holder and the holder owns the callback through its Pending, a cycle
    // that only a release can break.
    holder->pending.OnDone([holder] { FAIL() << holder->pending.Result(); });
    Holder& alone = *holder;
    holder.reset();
    // Freeing the callback drops the last owner, so the Pending is destroyed while its own Release
    // still runs. Nothing may use alone after this line.
    alone.pending.Release();
    EXPECT_TRUE(watched.expired());
}

TEST_F(ArrivalTest, WhoeverAskedLearnsThatNobodyWillAnswer) {
    RoutineScheduler scheduler(logger);
    // The promise is taken by value, so the routine keeps its own copy until it ends. The
    // exception ends it, and with it the last one who could answer.
    const auto work = [](Promise<int> promise) -> Routine {
        co_await NextUpdate();
        if (promise.Wanted()) throw std::runtime_error("the file is gone");
        promise.Succeed(1);
    };
    Pending<int> pending;
    {
        // This copy goes at the end of the block and leaves only the one inside the routine.
        const Promise<int> promise(arrivals);
        pending = promise.Ask();
        scheduler.Start(work(promise));
    }
    scheduler.Update(1);
    arrivals.Deliver();
    EXPECT_FALSE(pending.Done());
    scheduler.Update(2);
    // The routine has failed by now, but the loss of the promise is a result like any other and
    // needs a delivery to arrive.
    EXPECT_FALSE(pending.Done());
    arrivals.Deliver();
    EXPECT_TRUE(pending.Failed());
    EXPECT_EQ(pending.Error(), "Nobody answered");
}

TEST_F(ArrivalTest, AnswersAfterTheEndAreDropped) {
    auto ending = std::make_unique<Arrivals>(logger);
    const Promise<int> late(*ending);
    const Pending<int> pending = late.Ask();
    // This step holds a promise on the same queue that is about to destroy it. The promise dies
    // unanswered in the middle of that, which must do no harm.
    ending->Add([waiting = Promise<int>(*ending)] { waiting.Fail("never runs"); });
    ending.reset();
    late.Succeed(1);
    EXPECT_FALSE(pending.Done());
}

TEST_F(ArrivalTest, ARoutineWaitsForAResult) {
    RoutineScheduler scheduler(logger);
    const Promise<int> promise(arrivals);
    // Everything the routine needs comes in as a parameter and so lives in its frame. Captures
    // would stay in the lambda and have to outlive each wait.
    const auto read = [](Pending<int> pending, std::string& trace) -> Routine {
        co_await pending;
        trace += pending.Succeeded() ? std::to_string(pending.Result()) : pending.Error();
    };
    scheduler.Start(read(promise.Ask(), trace));
    scheduler.Update(0);
    scheduler.Update(1);
    EXPECT_EQ(trace, "");
    promise.Succeed(7);
    arrivals.Deliver();
    scheduler.Update(2);
    EXPECT_EQ(trace, "7");
}

}  // namespace
}  // namespace zandrel
