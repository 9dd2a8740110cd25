#pragma once

#include <cstdint>
#include <string>

#include "core/Clock.h"

namespace zandrel {

/// Moments as whole seconds since 1970-01-01 00:00 UTC.
class UnixTime {
public:
    explicit UnixTime(const Clock& clockInUse) : clock(clockInUse) {}

    std::int64_t Current() const { return clock.GetUnixTime(); }
    std::int64_t SecondsElapsed(std::int64_t moment) const { return SecondsElapsed(Current(), moment); }
    /// The midnight at which today began, or another day counted from it.
    std::int64_t UnixTimestampAtStartOfDay(int dayOffset = 0) const;

    static std::int64_t SecondsElapsed(std::int64_t from, std::int64_t to) { return from < to ? to - from : from - to; }
    static std::int64_t StartOfDay(std::int64_t moment);
    /// From 1 to 12.
    static int GetMonthOfTimestamp(std::int64_t moment);
    /// As a clock counts down: 5:07, and from an hour on 1:05:07.
    static std::string SecondsToDisplayString(std::int64_t seconds);

private:
    const Clock& clock;
};

}  // namespace zandrel
