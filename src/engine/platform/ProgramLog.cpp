/*
 * Passes each message to the console and then to the listeners, under one lock. The lock is
 * recursive, so a listener may write, add or drop listeners itself; `telling` keeps its own
 * messages from going round again.
 */
#include "engine/platform/ProgramLog.h"

#include <algorithm>
#include <utility>

#include "engine/platform/StackTrace.h"

namespace zandrel {

std::shared_ptr<void> ProgramLog::Listen(Listener listener) {
    const std::lock_guard lock(mutex);
    const auto added = std::make_shared<Listener>(std::move(listener));
    listeners.push_back(added);
    // The handle's deleter removes the listener. It needs the lock, so it waits while another
    // thread is still telling.
    return {added.get(), [this, added](void*) {
                const std::lock_guard ending(mutex);
                std::erase(listeners, added);
            }};
}

void ProgramLog::Log(std::string_view message, LogLevel level) {
    const std::lock_guard lock(mutex);
    ConsoleLogger::Log(message, level);
    if (telling || listeners.empty()) return;
    telling = true;
    const std::string stack = level == LogLevel::ERROR ? StackTrace(1) : std::string();
    // Goes through a copy, since a listener may change the list; the search skips those dropped
    // meanwhile.
    for (const std::shared_ptr<Listener>& each : Listeners(listeners)) {
        const bool stillListens = std::find(listeners.begin(), listeners.end(), each) != listeners.end();
        if (stillListens) Guard(*this, "ProgramLog", [&] { (*each)({level, message, stack}); });
    }
    telling = false;
}

}  // namespace zandrel
