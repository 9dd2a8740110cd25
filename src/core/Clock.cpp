#include "core/Clock.h"

#include <chrono>
#include <ctime>

namespace zandrel {

// Time passes for others while this machine sleeps, and nobody can set this clock.
double SystemClock::Seconds() const {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

std::int64_t SystemClock::UtcMilliseconds() const {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace zandrel
