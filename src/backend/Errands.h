#pragma once

#include <condition_variable>
#include <deque>
#include <exception>
#include <functional>
#include <mutex>
#include <thread>

namespace zandrel {

class LoggerBase;

/// What the thread that plays the matches wants of the office, whose lock others may hold for long. Another thread does
/// it, in the order of the calls.
class Errands {
public:
    /// With what went wrong; nothing where all went well.
    using Done = std::function<void(std::exception_ptr)>;

    explicit Errands(LoggerBase& log);
    /// All that was asked for is done before, but nobody hears of it any more.
    ~Errands();
    Errands(const Errands&) = delete;
    Errands& operator=(const Errands&) = delete;

    /// `done` is called by a later `Deliver`. Without one, an error is logged.
    void Run(std::function<void()> work, Done done = {});
    void Deliver();
    /// Waits for all that was asked for, also by those who hear that something is done.
    void Finish();

private:
    struct Errand {
        std::function<void()> work;
        Done done;
        std::exception_ptr error;
    };

    void Work();

    LoggerBase& logger;
    std::mutex mutex;  // guards the rest
    std::condition_variable changed;
    std::deque<Errand> open;  // the first one is at work
    std::deque<Errand> finished;
    bool isEnding = false;
    std::thread thread;
};

}  // namespace zandrel
