#pragma once

#include "core/Clock.h"

namespace zandrel {

/// Somebody sets the machine's clock forwards, or back. No time passes.
inline void MoveHands(ManualClock& clock, double days) {
    const double seconds = clock.Seconds();
    clock = ManualClock(clock.UtcMilliseconds() + static_cast<std::int64_t>((days * 86'400 - seconds) * 1000));
    clock.Advance(seconds);
}

}  // namespace zandrel
