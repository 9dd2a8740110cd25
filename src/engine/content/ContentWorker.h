#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace zandrel {

/// Reads and unpacks files beside the frames, one after the other.
class ContentWorker {
public:
    /// At once is for runs that must be the same every time: then a load always takes the same number of frames.
    enum class Mode { IN_BACKGROUND, AT_ONCE };

    explicit ContentWorker(Mode mode);
    /// Finishes the job at hand and drops the others.
    ~ContentWorker();
    ContentWorker(const ContentWorker&) = delete;
    ContentWorker& operator=(const ContentWorker&) = delete;

    /// The job must not throw.
    void Add(std::function<void()> job);

private:
    void Work();

    std::mutex mutex;  // guards the two below
    std::deque<std::function<void()>> jobs;
    bool ending = false;
    std::condition_variable changed;
    std::thread thread;
};

}  // namespace zandrel
