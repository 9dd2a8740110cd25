#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "core/LoggerBase.h"

namespace zandrel {

class RoutineScheduler;
class RoutineHandle;

/// A function that runs over many updates. Its body waits with `co_await` of one of the waits below:
///
///     Routine CloseLater(Room& room) {
///         co_await Seconds(5);
///         room.Close();
///     }
///
/// The compiler we build with miscompiles a `co_await` inside a larger expression, so it is always a statement of its
/// own or stands right after `=`, and what is awaited holds no filled braces, no `?:` and no lambda that captures by
/// value. A test checks all sources for this. Parameters are taken by value or refer to what outlives the routine.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Body = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : body(std::exchange(other.body, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(body, other.body);
        return *this;
    }
    ~Routine() {
        if (body) body.destroy();
    }

private:
    friend class RoutineScheduler;
    explicit Routine(Body routineBody) : body(routineBody) {}

    Body body;
};

/// What a routine waits for. Made by the functions below.
struct RoutineWait {
    enum class Kind { UPDATES, SECONDS, REAL_SECONDS, END_OF_FRAME, CONDITION, ROUTINE };

    Kind kind = Kind::UPDATES;
    std::uint64_t updates = 1;
    double seconds = 0;
    std::function<bool()> condition;
    std::shared_ptr<struct RoutineRecord> routine;

    bool await_ready() const noexcept { return false; }
    void await_suspend(Routine::Body body);
    void await_resume() const noexcept {}
};

/// Goes on at the next update, or at the n-th from now.
RoutineWait NextUpdate(std::uint64_t updates = 1);
/// Goes on at the first update at which so many seconds of the scheduler's time have passed.
RoutineWait Seconds(double seconds);
/// The same by the time that no pause and no time scale touches.
RoutineWait RealSeconds(double seconds);
/// Goes on after the layout of the current frame, where the owner of the scheduler has such a moment.
RoutineWait EndOfFrame();
/// Goes on at the first update at which the condition holds.
RoutineWait Until(std::function<bool()> condition);

/// A started routine. Dropping the handle leaves the routine running.
class RoutineHandle {
public:
    RoutineHandle() = default;

    /// True from the end of the body on, never after `Stop`.
    bool Finished() const;
    bool Running() const;
    /// The routine is never resumed again. It may stop itself: its current part runs to the next wait.
    void Stop();

    /// Awaiting a handle goes on in the update after that routine ended; never when it was stopped.
    RoutineWait operator co_await() const;

private:
    friend class RoutineScheduler;
    explicit RoutineHandle(std::shared_ptr<RoutineRecord> started) : record(std::move(started)) {}

    std::shared_ptr<RoutineRecord> record;
};

/// Runs routines, the newest first. A routine that throws ends; the others go on.
class RoutineScheduler {
public:
    explicit RoutineScheduler(LoggerBase& log) : logger(log) {}
    ~RoutineScheduler() { StopAll(); }
    RoutineScheduler(const RoutineScheduler&) = delete;
    RoutineScheduler& operator=(const RoutineScheduler&) = delete;

    /// The first part runs at the next update; within an update, at the following one.
    RoutineHandle Start(Routine routine);
    /// The first part runs before this returns. `started` is set before it runs, so that the body can stop itself.
    void StartNow(Routine routine, RoutineHandle& started);
    /// Runs the first part of a routine that `Start` has just returned.
    void RunNow(const RoutineHandle& started);

    /// One update at these times, in seconds.
    void Update(double time, double realTime);
    void Update(double time) { Update(time, time); }
    // The same in two steps, for a frame that starts routines before it resumes those that are due: from the first
    // step on they belong to this update, and go on in the next one at the earliest.
    void BeginUpdate(double time, double realTime);
    void ResumeDue();
    /// Resumes what waits for the end of the frame.
    void UpdateEndOfFrame();

    void StopAll();
    std::size_t NumRunning() const;

private:
    RoutineHandle Add(Routine routine);
    bool IsDue(RoutineRecord& record) const;
    void Resume(RoutineRecord& record);
    template <class Due>
    void ResumeWhere(Due due);

    LoggerBase& logger;
    std::vector<std::shared_ptr<RoutineRecord>> records;  // the newest last
    std::uint64_t update = 0;
    double now = 0;
    double realNow = 0;
    int walks = 0;
};

struct Routine::promise_type {
    RoutineWait wait;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Body::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
};

}  // namespace zandrel
