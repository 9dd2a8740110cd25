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

PausableMatch::~PausableMatch() {
    while (IsInStep())
        ContinueStep(Moment::max());
}

void PausableMatch::BeginStep(std::function<void()> call, Moment end) {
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

ZandrelManager* PausableMatch::operator->() {
    while (IsInStep())
        ContinueStep(Moment::max());
    return match.get();
}

}  // namespace zandrel
