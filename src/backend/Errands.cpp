/*
 * Does work on one thread and reports it on another. Run queues an errand in open, Work does it
 * and moves it to finished, and Deliver calls its done function on the thread of its own caller.
 * One mutex guards both queues, but is let go while work and done functions run.
 */
#include "backend/Errands.h"

#include <utility>

#include "core/LoggerBase.h"

namespace zandrel {

Errands::Errands(LoggerBase& log) : logger(log), thread([this] { Work(); }) {}

Errands::~Errands() {
    {
        const std::lock_guard alone(mutex);
        isEnding = true;
    }
    changed.notify_all();
    thread.join();
}

void Errands::Run(std::function<void()> work, Done done) {
    {
        const std::lock_guard alone(mutex);
        open.push_back({std::move(work), std::move(done), nullptr});
    }
    changed.notify_all();
}

void Errands::Work() {
    std::unique_lock lock(mutex);
    while (true) {
        changed.wait(lock, [this] { return isEnding || !open.empty(); });
        // Empty only when ending, so what is still open gets done first.
        if (open.empty()) return;
        // It stays at the front while at work, so that Finish does not take the queue for empty. A
        // push_back to a deque leaves this reference valid.
        Errand& errand = open.front();
        lock.unlock();
        try {
            errand.work();
        } catch (...) {
            errand.error = std::current_exception();
        }
        lock.lock();
        finished.push_back(std::move(errand));
        open.pop_front();
        changed.notify_all();
    }
}

void Errands::Deliver() {
    std::deque<Errand> news;
    {
        const std::lock_guard alone(mutex);
        news.swap(finished);
    }
    for (const Errand& errand : news) {
        Guard(logger, "Errands", [&errand] {
            if (errand.done) return errand.done(errand.error);
            if (errand.error) std::rethrow_exception(errand.error);
        });
    }
}

void Errands::Finish() {
    std::unique_lock lock(mutex);
    // A done function may call Run again, hence the loop. An errand's work must not call this: it
    // would wait for itself.
    while (!open.empty() || !finished.empty()) {
        changed.wait(lock, [this] { return open.empty(); });
        lock.unlock();
        Deliver();
        lock.lock();
    }
}

}  // namespace zandrel
