#pragma once

#include <atomic>

#include "core/Clock.h"

namespace zandrel {

/// The time of another clock as it was at the last step. Any thread may read it, also when the other one is a test's.
class SteppedClock final : public Clock {
public:
    explicit SteppedClock(const Clock& clock) : source(clock) { Step(); }

    void Step() {
        seconds = source.Seconds();
        utcMilliseconds = source.UtcMilliseconds();
    }

    double Seconds() const override { return seconds; }
    std::int64_t UtcMilliseconds() const override { return utcMilliseconds; }

private:
    const Clock& source;
    std::atomic<double> seconds;
    std::atomic<std::int64_t> utcMilliseconds;
};

}  // namespace zandrel
