/*
 * Runs a match's steps on a fiber, so that a long one can stop at a deadline and go on later.
 * BeginStep starts a step and ContinueStep resumes it; meanwhile incoming updates wait in order,
 * and other access through the arrow operator completes the step first.
 */
#include "hosting/PausableMatch.h"

#include <utility>

#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

PausableMatch::PausableMatch(ZandrelServerHostInterface& host, ZandrelManagerSettings settings) {
    settings.pause = [this] {
        if (step.IsInside() && Moment::clock::now() >= endOfPart) step.Pause();
    };
    match = std::make_unique<ZandrelManager>(host, std::move(settings));
}

// A paused step may still use the match, so it has to end before the members are destroyed.
PausableMatch::~PausableMatch() {
    FinishStep();
}

void PausableMatch::BeginStep(std::function<void()> call, Moment end) {
    if (step.IsInside()) return call();  // a part of that step
    FinishStep();
    endOfPart = end;
    step.Start(std::move(call));
}

void PausableMatch::ContinueStep(Moment end) {
    endOfPart = end;
    step.Continue();
    if (IsInStep()) return;
    for (const Update& update : std::exchange(waitingUpdates, {}))
        ReceiveUpdate(update.actorNumber, update.bytes);
}

void PausableMatch::ReceiveUpdate(int actorNumber, std::span<const std::uint8_t> bytes) {
    if (IsInStep()) {
        waitingUpdates.push_back({actorNumber, {bytes.begin(), bytes.end()}});
    } else {
        match->networkManager->OnRaiseEvent(actorNumber, bytes);
    }
}

void PausableMatch::FinishStep() {
    // With the deadline at the end of time the pause does not trigger again.
    while (IsInStep())
        ContinueStep(Moment::max());
}

ZandrelManager* PausableMatch::operator->() {
    FinishStep();
    return match.get();
}

}  // namespace zandrel
