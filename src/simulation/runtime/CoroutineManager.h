#pragma once

#include "core/Routine.h"

namespace zandrel {

class Clock;
class LoggerBase;

/// The scheduler's time in seconds: whole milliseconds of the host's clock, summed from update to update. What is left
/// of one at an update is lost.
struct CoroutineTime {
    float deltaTime = 0;
    float timeScale = 1;
    float unscaledDeltaTime = 0;
    float time = 0;
};

/// Runs the match's routines: newest first, the first part of a routine at the update after its start.
class CoroutineManager {
public:
    CoroutineManager(const Clock& hostClock, LoggerBase& logger);

    /// Starts the clock; only the first call counts.
    void Run();
    void CoroutineUpdate();

    RoutineHandle StartCoroutine(Routine routine) { return scheduler.Start(std::move(routine)); }
    const CoroutineTime& GetTime() const { return time; }

private:
    const Clock& clock;
    RoutineScheduler scheduler;
    CoroutineTime time;
    double lastUpdate = 0;
    bool isRunning = false;
};

}  // namespace zandrel
