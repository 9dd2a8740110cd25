#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace zandrel {

/// Keeps one listener of a `Signal` subscribed; the listener ends with it. May outlive its signal.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(Subscription&& other) noexcept : alive(std::move(other.alive)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            alive = std::move(other.alive);
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (alive) *alive = false;
        alive.reset();
    }
    bool Active() const { return alive != nullptr; }

private:
    template <class... Args>
    friend class Signal;
    explicit Subscription(std::shared_ptr<bool> listenerAlive) : alive(std::move(listenerAlive)) {}
    void LetGo() { alive.reset(); }

    std::shared_ptr<bool> alive;
};

/// An event. Listeners are called by ascending priority, then in the order of subscription. During a raise,
/// a listener that was ended is not called any more, and one that was added is called from the next raise on.
template <class... Args>
class Signal {
public:
    using Listener = std::function<void(Args...)>;

    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    Subscription Subscribe(Listener listener, int priority = 0) {
        auto alive = std::make_shared<bool>(true);
        List& own = OwnList();
        List ended;  // freed last: what a listener holds may come back to this signal
        for (const Entry& entry : own) {
            if (!*entry.alive) ended.push_back(entry);
        }
        std::erase_if(own, [](const Entry& entry) { return !*entry.alive; });
        auto place = std::upper_bound(own.begin(), own.end(), priority,
                                      [](int wanted, const Entry& entry) { return wanted < entry.priority; });
        own.insert(place, Entry{priority, alive, std::make_shared<Listener>(std::move(listener))});
        return Subscription(std::move(alive));
    }

    /// Subscribes for as long as the signal lasts, or until `Clear`: for listeners that live no shorter.
    void Add(Listener listener, int priority = 0) { Subscribe(std::move(listener), priority).LetGo(); }

    void Raise(Args... args) const {
        const std::shared_ptr<List> current = listeners;  // the signal itself may go while it is raised
        if (!current) return;
        for (const Entry& entry : *current) {
            if (*entry.alive) (*entry.listener)(args...);
        }
    }

    bool HasListeners() const {
        return listeners && std::any_of(listeners->begin(), listeners->end(), [](const Entry& e) { return *e.alive; });
    }

    /// Ends all listeners at once, as a pooled owner does between two lives.
    void Clear() {
        if (!listeners) return;
        for (const Entry& entry : *listeners)
            *entry.alive = false;
        listeners.reset();
    }

private:
    struct Entry {
        int priority;
        std::shared_ptr<bool> alive;
        std::shared_ptr<Listener> listener;
    };
    using List = std::vector<Entry>;

    // A list that is being raised stays as it is: changes go into a copy.
    List& OwnList() {
        if (!listeners) {
            listeners = std::make_shared<List>();
        } else if (listeners.use_count() > 1) {
            listeners = std::make_shared<List>(*listeners);
        }
        return *listeners;
    }

    std::shared_ptr<List> listeners;
};

}  // namespace zandrel
