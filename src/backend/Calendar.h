#pragma once

#include <cstdint>
#include <vector>

namespace zandrel {

class Clock;
class Store;

/// The days on which the backend ran. Clocks go wrong and are set right again: a battery is empty, or somebody has
/// turned them a year too far. So nothing is done by the clock alone that could not be taken back, but by what most of
/// the last days agree on.
class Calendar {
public:
    Calendar(Store& keptTables, const Clock& time);

    /// The time by the clock lies within, and mostly is both. UTC milliseconds.
    struct Span {
        std::int64_t earliest;  // by which things end, grow old and are deleted
        std::int64_t latest;    // what lies ahead of it is wrong
    };
    Span Now() const;

    /// To be called now and then. However far the clock jumps, it is another day once. Answers whether it has just
    /// become one.
    bool CountDay();

private:
    std::vector<std::int64_t> DatesUntil(std::int64_t today) const;

    Store& store;
    const Clock& clock;
    std::vector<std::int64_t> dates;  // days since 1970, each once, the newest first
};

}  // namespace zandrel
