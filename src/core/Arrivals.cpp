/*
 * Collects steps from any thread under a lock and runs them in `Deliver` after the lock is
 * released, so that a step may add further ones without blocking itself.
 */
#include "core/Arrivals.h"

#include <string>
#include <utility>

namespace zandrel {

Subscription Arrivals::Poll(std::string_view place, std::function<void()> service) {
    return services.Subscribe(
        [this, place = std::string(place), service = std::move(service)] { Guard(logger, place, service); });
}

void Arrivals::Deliver() {
    // Comes before `Take`, so that steps which the services add just now still leave the queue in
    // this delivery.
    services.Raise();
    for (const std::function<void()>& step : queue->Take())
        Guard(logger, "Arrivals", step);
}

void Arrivals::Queue::Add(std::function<void()> step) {
    const std::lock_guard lock(mutex);
    if (isOpen) steps.push_back(std::move(step));
}

std::vector<std::function<void()>> Arrivals::Queue::Take() {
    const std::lock_guard lock(mutex);
    return std::exchange(steps, {});
}

void Arrivals::Queue::Close() {
    std::vector<std::function<void()>> dropped;  // freed without the lock, since what they hold may come back here
    const std::lock_guard lock(mutex);
    dropped.swap(steps);
    isOpen = false;
}

}  // namespace zandrel
