#pragma once

#include <cstdint>

namespace zandrel {

/// Where a match or a client reads the time. It is handed in, so that a test can let ten minutes pass at once.
class Clock {
public:
    virtual ~Clock() = default;

    /// Seconds since any fixed moment; never goes back.
    virtual double Seconds() const = 0;
    /// Wall clock: milliseconds since 1970-01-01 00:00 UTC.
    virtual std::int64_t UtcMilliseconds() const = 0;
    /// Whole seconds since the same moment.
    std::int64_t GetUnixTime() const { return UtcMilliseconds() / 1000; }
};

class SystemClock final : public Clock {
public:
    double Seconds() const override;
    std::int64_t UtcMilliseconds() const override;
};

/// Stands still until it is told to go on.
class ManualClock final : public Clock {
public:
    explicit ManualClock(std::int64_t startUtcMilliseconds = 1'767'225'600'000)  // 2026-01-01
        : utcStart(startUtcMilliseconds) {}

    void Advance(double seconds) { now += seconds; }

    double Seconds() const override { return now; }
    std::int64_t UtcMilliseconds() const override { return utcStart + static_cast<std::int64_t>(now * 1000.0); }

private:
    double now = 0;
    std::int64_t utcStart;
};

}  // namespace zandrel
