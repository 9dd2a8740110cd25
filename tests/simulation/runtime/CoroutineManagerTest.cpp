/*
 * Checks the coroutine manager's time against a clock moved by hand, and when a waiting routine
 * resumes.
 */
#include <gtest/gtest.h>

#include "RecordingLogger.h"
#include "core/Clock.h"
#include "simulation/runtime/CoroutineManager.h"

namespace zandrel {
namespace {

Routine NoteTime(const CoroutineManager& manager, float* time, double wait) {
    co_await Seconds(wait);
    *time = manager.GetTime().time;
}

TEST(CoroutineManagerTest, EachUpdateCountsWholeMilliseconds) {
    RecordingLogger log;
    ManualClock clock;
    CoroutineManager manager(clock, log);
    clock.Advance(5);
    manager.Run();
    for (int update = 0; update < 1000; ++update) {
        clock.Advance(0.0166);
        manager.CoroutineUpdate();
    }
    // Each step of 16.6 ms counts as 16, so 1000 updates make 16 seconds and not 16.6. The 5
    // seconds before Run are left out.
    EXPECT_NEAR(manager.GetTime().time, 16, 0.001) << "time begins with Run";
}

TEST(CoroutineManagerTest, AWaitCountsAlsoWhileNobodyUpdates) {
    RecordingLogger log;
    ManualClock clock;
    CoroutineManager manager(clock, log);
    manager.Run();
    float resumed = -1;
    manager.StartCoroutine(NoteTime(manager, &resumed, 5));
    const auto advance = [&](double seconds) {
        clock.Advance(seconds);
        manager.CoroutineUpdate();
    };
    advance(0.01);
    advance(4.98);
    EXPECT_FLOAT_EQ(resumed, -1);
    advance(100);
    // At 4.99 seconds the wait is still open. The single update after the long gap ends it, so the
    // routine reads 104.99 and not 5.
    EXPECT_NEAR(resumed, 104.99, 0.001);
}

}  // namespace
}  // namespace zandrel
