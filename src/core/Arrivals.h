#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string_view>
#include <utility>
#include <vector>

#include "core/LoggerBase.h"
#include "core/Signal.h"

namespace zandrel {

/// What arrives from outside: replies, loaded content, packets. It is handed out at one fixed point of the frame and
/// never inside the call that asked for it. Outlives the services that use it.
class Arrivals {
public:
    explicit Arrivals(LoggerBase& log) : logger(log), queue(std::make_shared<Queue>()) {}
    ~Arrivals() { queue->Close(); }
    Arrivals(const Arrivals&) = delete;
    Arrivals& operator=(const Arrivals&) = delete;

    /// Asks a service at every delivery for what is new, for as long as the subscription lives.
    Subscription Poll(std::string_view place, std::function<void()> service);

    /// Runs the step at the next delivery, in the order of the calls. Any thread may call this.
    void Add(std::function<void()> step) { queue->Add(std::move(step)); }

    /// The one call in a frame. A step that throws costs itself alone. What is added meanwhile waits for the next
    /// delivery, except by the services, whose news are handed out at once.
    void Deliver();

    /// The steps on their way. Whoever may outlive the arrivals keeps this; what is added afterwards is dropped.
    class Queue {
    public:
        void Add(std::function<void()> step);

    private:
        friend class Arrivals;
        std::vector<std::function<void()>> Take();
        void Close();

        std::mutex mutex;  // guards the rest
        std::vector<std::function<void()>> steps;
        bool isOpen = true;
    };
    const std::shared_ptr<Queue>& Steps() const { return queue; }

private:
    LoggerBase& logger;
    Signal<> services;
    std::shared_ptr<Queue> queue;
};

}  // namespace zandrel
