#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>

namespace zandrel {

/// What is on its way to one client. One thread adds, another one takes.
class EventStream {
public:
    /// A client that does not take what it is sent is cut off.
    void Add(std::string event) {
        constexpr std::size_t MOST_BYTES_WAITING = 2U << 20U;
        const std::lock_guard lock(mutex);
        if (!isOpen) return;
        bytes += event.size();
        isOpen = bytes < MOST_BYTES_WAITING;
        events.push_back(std::move(event));
        changed.notify_one();
    }

    void Close() {
        const std::lock_guard lock(mutex);
        isOpen = false;
        changed.notify_one();
    }

    struct News {
        std::deque<std::string> events;  // none when nothing came in time
        bool isOpen = true;
    };
    News Take(std::chrono::milliseconds longest) {
        std::unique_lock lock(mutex);
        changed.wait_for(lock, longest, [this] { return !events.empty() || !isOpen; });
        bytes = 0;
        return {std::exchange(events, {}), isOpen};
    }

private:
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::string> events;
    std::size_t bytes = 0;
    bool isOpen = true;
};

}  // namespace zandrel
