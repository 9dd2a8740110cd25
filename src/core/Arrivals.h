#pragma once

#include <functional>
#include <mutex>
#include <string_view>
#include <vector>

#include "core/LoggerBase.h"
#include "core/Signal.h"

namespace zandrel {

/// What arrives from outside: replies, loaded content, packets. It is handed out at one fixed point of the frame and
/// never inside the call that asked for it. Outlives the services that use it.
class Arrivals {
public:
    explicit Arrivals(LoggerBase& log) : logger(log) {}

    /// Asks a service at every delivery for what is new, for as long as the subscription lives.
    Subscription Poll(std::string_view place, std::function<void()> service);

    /// Runs the step at the next delivery, in the order of the calls. Any thread may call this.
    void Add(std::function<void()> step);

    /// The one call in a frame. A step that throws costs itself alone. What is added meanwhile waits for the next
    /// delivery, except by the services, whose news are handed out at once.
    void Deliver();

private:
    LoggerBase& logger;
    Signal<> services;
    std::mutex mutex;  // guards `steps`
    std::vector<std::function<void()>> steps;
};

}  // namespace zandrel
