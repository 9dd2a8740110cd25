#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "core/Clock.h"
#include "hosting/PausableMatch.h"

namespace zandrel {

class HostedMatch;

/// Lets a match live through the time that passes for its host. Its own clock stands still while a step is not done.
class MatchTimer {
public:
    static constexpr double PERIOD = 0.01;

    /// What exceeds so many periods at once is lost: a hitch or a sleeping machine makes no jump.
    MatchTimer(std::int64_t utcMilliseconds, int mostPeriods) : clock(utcMilliseconds), mostAtOnce(mostPeriods) {}

    const Clock& GetClock() const { return clock; }
    /// What the match wants done; none stops it.
    void Set(std::function<void()> callback) { timer = std::move(callback); }
    /// For a new match.
    void Reset() { owed = 0; }

    /// Works until that moment or a little longer, and leaves the rest to the next time. `beforeStep` is called before
    /// each step.
    void Advance(HostedMatch& match, double seconds, PausableMatch::Moment end,
                 const std::function<void()>& beforeStep = {});

private:
    ManualClock clock;
    const int mostAtOnce;
    std::function<void()> timer;
    double owed = 0;
};

}  // namespace zandrel
