/*
 * Drives the routine scheduler from the host's clock; updates do nothing until `Run` has set the
 * starting point.
 */
#include "simulation/runtime/CoroutineManager.h"

#include <algorithm>
#include <cmath>

#include "core/Clock.h"

namespace zandrel {

CoroutineManager::CoroutineManager(const Clock& hostClock, LoggerBase& logger) : clock(hostClock), scheduler(logger) {}

void CoroutineManager::Run() {
    if (isRunning) return;
    isRunning = true;
    lastUpdate = clock.Seconds();
}

void CoroutineManager::CoroutineUpdate() {
    if (!isRunning) return;
    const double now = clock.Seconds();
    // Rounds down to whole milliseconds: 0.0166 s counts as 0.016. The small addend keeps an exact
    // 16 ms from becoming 15 through floating-point error.
    const double elapsed = std::floor((now - lastUpdate) * 1000.0 + 1e-6) / 1000.0;
    lastUpdate = now;
    time.unscaledDeltaTime = static_cast<float>(elapsed);
    time.deltaTime = time.unscaledDeltaTime * std::max(time.timeScale, 0.0F);
    // Sums unscaled time, so the time scale does not slow the routines.
    time.time += time.unscaledDeltaTime;
    scheduler.Update(time.time);
}

}  // namespace zandrel
