#include "core/Arrivals.h"

#include <string>
#include <utility>

namespace zandrel {

Subscription Arrivals::Poll(std::string_view place, std::function<void()> service) {
    return services.Subscribe(
        [this, place = std::string(place), service = std::move(service)] { Guard(logger, place, service); });
}

void Arrivals::Add(std::function<void()> step) {
    const std::lock_guard lock(mutex);
    steps.push_back(std::move(step));
}

void Arrivals::Deliver() {
    services.Raise();
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard lock(mutex);
        due.swap(steps);
    }
    for (const std::function<void()>& step : due)
        Guard(logger, "Arrivals", step);
}

}  // namespace zandrel
