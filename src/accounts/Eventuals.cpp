/*
 * Runs steps that end through a callback, singly, in a row or all together. Each kind marks itself
 * complete before it calls back, and empties its stored callback first, so that it is called once
 * at most per run. The two groups pass lambdas holding a bare this to their steps, so a group must
 * outlive the steps it has started.
 */
#include "accounts/Eventuals.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace zandrel {

Eventual::Eventual(std::function<void(Completed)> doCallback) : work(std::move(doCallback)) {
    if (!work) throw std::invalid_argument("Eventual: doCallback is missing");
}

// Nobody waits for it any more.
Eventual::~Eventual() {
    // The callback given to the work shares End, not this object. A late answer then still finds
    // valid memory, but nobody to call.
    if (end) end->completed = nullptr;
}

void Eventual::Execute(Completed completed) {
    end = std::make_shared<End>(End{std::move(completed)});
    // A dialog that the step has shown may outlive it, and may be answered twice.
    work([end = end] {
        end->isReached = true;
        if (const Completed completed = std::exchange(end->completed, nullptr)) completed();
    });
}

const EventualPointer& NullEventual::Instance() {
    static const EventualPointer INSTANCE = std::make_shared<NullEventual>();
    return INSTANCE;
}

std::size_t SequentialEventuals::NonNullCount() const {
    // Compares pointers, so only the shared instance counts as nothing to do.
    return static_cast<std::size_t>(std::count_if(
        eventuals.begin(), eventuals.end(), [](const auto& eventual) { return eventual != NullEventual::Instance(); }));
}

void SequentialEventuals::Execute(Completed completed) {
    completedCallback = std::move(completed);
    next = 0;
    Advance();
}

void SequentialEventuals::Advance() {
    if (next < eventuals.size()) {
        // next moves on before the step runs, because a step may end inside Execute and so enter
        // Advance again.
        const EventualPointer step = eventuals[next++];  // stays while others are added
        step->Execute([this] { Advance(); });
        return;
    }
    isComplete = true;
    if (const Completed completed = std::exchange(completedCallback, nullptr)) completed();
}

void ParallelEventuals::Execute(Completed completed) {
    completedCallback = std::move(completed);
    // A copy, since a step may add others while this loop runs, which could invalidate its
    // iterators.
    const std::vector<EventualPointer> steps = eventuals;
    for (const EventualPointer& step : steps)
        step->Execute([this] { CompleteIfAllAre(); });
    // Without steps no callback would ever come; this call ends an empty group.
    CompleteIfAllAre();
}

void ParallelEventuals::CompleteIfAllAre() {
    if (isComplete || !std::all_of(eventuals.begin(), eventuals.end(), [](const auto& e) { return e->IsComplete(); })) {
        return;
    }
    isComplete = true;
    if (const Completed completed = std::exchange(completedCallback, nullptr)) completed();
}

}  // namespace zandrel
