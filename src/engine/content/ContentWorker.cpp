/*
 * Runs jobs one at a time in the order they were added, on a thread of its own or, without one,
 * within `Add`.
 */
#include "engine/content/ContentWorker.h"

#include <utility>

namespace zandrel {

ContentWorker::ContentWorker(Mode mode) {
    if (mode == Mode::IN_BACKGROUND) thread = std::thread([this] { Work(); });
}

ContentWorker::~ContentWorker() {
    if (!thread.joinable()) return;
    {
        const std::lock_guard lock(mutex);
        ending = true;
    }
    changed.notify_one();
    thread.join();
}

void ContentWorker::Add(std::function<void()> job) {
    if (!thread.joinable()) return job();
    {
        const std::lock_guard lock(mutex);
        jobs.push_back(std::move(job));
    }
    changed.notify_one();
}

void ContentWorker::Work() {
    while (true) {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return ending || !jobs.empty(); });
        // Looked at before the queue, so jobs that still wait are dropped.
        if (ending) return;
        const std::function<void()> job = std::move(jobs.front());
        jobs.pop_front();
        // The job runs without the lock, so that `Add` need not wait for it and the job itself may
        // add others.
        lock.unlock();
        job();
    }
}

}  // namespace zandrel
