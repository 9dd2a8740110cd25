/*
 * Runs coroutines piece by piece, one piece for each time their wait is over. `co_await` moves a
 * wait into the coroutine's promise; `Resume` takes it from there into the record and works out
 * when it ends. `ResumeWhere` walks the records and resumes the due ones, for an update and for
 * the end of a frame alike. Scheduler, handles and waiting routines share a record, which may
 * therefore outlast its place in the list, while its coroutine frame is destroyed once the routine
 * has ended or was stopped and is off the stack.
 */
#include "core/Routine.h"

#include <algorithm>

namespace zandrel {

/// One started routine, shared by its scheduler, its handles and whoever waits for it.
struct RoutineRecord {
    Routine::Body body;
    RoutineWait wait;
    double resumeTime = 0;
    std::uint64_t resumeUpdate = 0;
    // Number of the update in which the body ended; those who wait for it go on in a later one.
    std::uint64_t endedAt = 0;
    bool running = false;  // its body or its condition is on the stack right now
    bool finished = false;
    bool stopped = false;

    ~RoutineRecord() { FreeBody(); }
    bool Live() const { return !finished && !stopped; }
    void FreeBody() {
        // The handle is emptied before the frame goes, so that a destructor in the frame that
        // leads back here finds nothing to destroy a second time.
        if (body) std::exchange(body, {}).destroy();
        wait = {};
    }
};

void RoutineWait::await_suspend(Routine::Body body) {
    body.promise().wait = std::move(*this);
}

RoutineWait NextUpdate(std::uint64_t updates) {
    RoutineWait wait;
    wait.updates = updates;
    return wait;
}

RoutineWait Seconds(double seconds) {
    RoutineWait wait;
    wait.kind = RoutineWait::Kind::SECONDS;
    wait.seconds = seconds;
    return wait;
}

RoutineWait RealSeconds(double seconds) {
    RoutineWait wait = Seconds(seconds);
    wait.kind = RoutineWait::Kind::REAL_SECONDS;
    return wait;
}

RoutineWait EndOfFrame() {
    RoutineWait wait;
    wait.kind = RoutineWait::Kind::END_OF_FRAME;
    return wait;
}

RoutineWait Until(std::function<bool()> condition) {
    RoutineWait wait;
    wait.kind = RoutineWait::Kind::CONDITION;
    wait.condition = std::move(condition);
    return wait;
}

bool RoutineHandle::Finished() const {
    return record && record->finished;
}
bool RoutineHandle::Running() const {
    return record && record->Live();
}

void RoutineHandle::Stop() {
    if (!Running()) return;
    const std::shared_ptr<RoutineRecord> kept = record;  // the handle may be a member of what the body owns
    kept->stopped = true;
    // A frame on the stack must not be destroyed; `Resume` or `IsDue` frees it once the call has
    // returned.
    if (!kept->running) kept->FreeBody();
}

RoutineWait RoutineHandle::operator co_await() const {
    RoutineWait wait;
    wait.kind = RoutineWait::Kind::ROUTINE;
    wait.routine = record;
    return wait;
}

RoutineHandle RoutineScheduler::Add(Routine routine) {
    auto record = std::make_shared<RoutineRecord>();
    // Taken out of `routine`, whose destructor would otherwise destroy the frame.
    record->body = std::exchange(routine.body, {});
    // The fresh record waits by updates: started during update 4, it first runs in update 5.
    record->resumeUpdate = update + 1;
    records.push_back(record);
    return RoutineHandle(std::move(record));
}

RoutineHandle RoutineScheduler::Start(Routine routine) {
    return Add(std::move(routine));
}

void RoutineScheduler::StartNow(Routine routine, RoutineHandle& started) {
    started = Add(std::move(routine));
    RunNow(started);
}

void RoutineScheduler::RunNow(const RoutineHandle& started) {
    // `IsDue` is passed over, since it would hold the first part back until the next update. The
    // routine must still be live.
    const std::shared_ptr<RoutineRecord> record = started.record;  // the handle may be replaced meanwhile
    Resume(*record);
}

void RoutineScheduler::Update(double time, double realTime) {
    BeginUpdate(time, realTime);
    ResumeDue();
}

void RoutineScheduler::BeginUpdate(double time, double realTime) {
    ++update;
    now = time;
    realNow = realTime;
}

void RoutineScheduler::ResumeDue() {
    ResumeWhere([this](RoutineRecord& record) { return IsDue(record); });
}

void RoutineScheduler::UpdateEndOfFrame() {
    // `resumeUpdate` is not asked here, so a wait begun in this update ends with this same frame.
    ResumeWhere([](const RoutineRecord& record) { return record.wait.kind == RoutineWait::Kind::END_OF_FRAME; });
}

template <class Due>
void RoutineScheduler::ResumeWhere(Due due) {
    ++walks;
    // By index from the newest down: a body may start routines, which are added behind, or stop any of them.
    for (std::size_t index = records.size(); index-- > 0;) {
        // The copy keeps the record alive and in place while its body changes the list.
        const std::shared_ptr<RoutineRecord> record = records[index];
        // A body may itself lead to another walk, which must not resume what is already on the
        // stack.
        if (record->Live() && !record->running && due(*record)) Resume(*record);
    }
    // Only the outermost walk erases; an inner one would shift the records under the index of the
    // outer.
    if (--walks == 0) {
        std::erase_if(records, [](const auto& record) { return !record->Live() && !record->running; });
    }
}

// In seconds: two updates of 0.05 end a wait of 0.1, though the sums differ in their last bit.
static constexpr double ROUNDING = 1e-9;

bool RoutineScheduler::IsDue(RoutineRecord& record) const {
    // `NextUpdate(3)` awaited in update 10 is due in 13. Waits by time keep `updates` at 1, so
    // even `Seconds(0)` lasts until the next update.
    if (update < record.resumeUpdate) return false;
    switch (record.wait.kind) {
        case RoutineWait::Kind::UPDATES:
            return true;
        case RoutineWait::Kind::SECONDS:
            return now >= record.resumeTime - ROUNDING;
        case RoutineWait::Kind::REAL_SECONDS:
            return realNow >= record.resumeTime - ROUNDING;
        case RoutineWait::Kind::END_OF_FRAME:
            return false;
        case RoutineWait::Kind::CONDITION: {
            bool holds = false;
            record.running = true;  // a condition may stop its own routine, and is needed until it returns
            Guard(logger, "RoutineScheduler", [&] { holds = record.wait.condition(); });
            record.running = false;
            // `Stop` could not free the body during the call, as that would have destroyed the
            // condition being run.
            if (record.stopped) record.FreeBody();
            return holds && record.Live();
        }
        case RoutineWait::Kind::ROUTINE:
            // An empty handle counts as ended. The comparison with `update` makes the outcome
            // independent of which of the two routines the walk reaches first.
            return !record.wait.routine || (record.wait.routine->finished && record.wait.routine->endedAt < update);
    }
    return false;
}

void RoutineScheduler::Resume(RoutineRecord& record) {
    record.running = true;
    record.body.resume();
    record.running = false;
    if (record.body.done()) {
        // Taken out first, because `FreeBody` destroys the promise that holds it.
        const std::exception_ptr error = record.body.promise().error;
        // A body that stopped itself and then ran to its end counts as stopped, so nobody waiting
        // for it goes on.
        record.finished = !record.stopped;
        record.endedAt = update;
        record.FreeBody();
        if (error) Guard(logger, "RoutineScheduler", [&] { std::rethrow_exception(error); });
        return;
    }
    if (record.stopped) {
        record.FreeBody();
        return;
    }
    record.wait = std::move(record.body.promise().wait);
    record.resumeUpdate = update + record.wait.updates;
    // Counted from the time of the current update: `Seconds(5)` awaited at 20 ends at 25.
    record.resumeTime = record.wait.seconds + (record.wait.kind == RoutineWait::Kind::REAL_SECONDS ? realNow : now);
}

void RoutineScheduler::StopAll() {
    // By index, and with the size read anew, because destructors in a freed frame may start
    // routines; these are stopped too.
    for (std::size_t index = 0; index < records.size(); ++index)
        RoutineHandle(records[index]).Stop();
    // During a walk the records stay, since `ResumeWhere` still reads them by index and erases
    // them at its end.
    if (walks == 0) records.clear();
}

std::size_t RoutineScheduler::NumRunning() const {
    // Ended records may stay in the list until a walk is over, so its size would be too high.
    return static_cast<std::size_t>(
        std::count_if(records.begin(), records.end(), [](const auto& record) { return record->Live(); }));
}

}  // namespace zandrel
