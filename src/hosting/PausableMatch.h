#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "core/Fiber.h"

namespace zandrel {

class ZandrelManager;
class ZandrelServerHostInterface;
struct ZandrelManagerSettings;

/// A match whose steps can pause. Some take long, as when the map is placed, and whoever hosts it has other things to
/// do in between. The match notices nothing, as long as its clock stands still meanwhile.
class PausableMatch {
public:
    using Moment = std::chrono::steady_clock::time_point;

    PausableMatch(ZandrelServerHostInterface& host, ZandrelManagerSettings settings);
    ~PausableMatch();

    /// Does what the match wants done at its timer, until that moment or a little longer.
    void BeginStep(std::function<void()> call, Moment end);
    void ContinueStep(Moment end);
    /// Some of the last step is left to be done.
    bool IsInStep() const { return step.IsPaused(); }

    /// At once, or when the step is done.
    void ReceiveUpdate(int actorNumber, std::span<const std::uint8_t> bytes);
    /// For everything else: what is left of the step is done first.
    ZandrelManager* operator->();
    const ZandrelManager* operator->() const { return const_cast<PausableMatch&>(*this).operator->(); }

private:
    struct Update {
        int actorNumber;
        std::vector<std::uint8_t> bytes;
    };

    void FinishStep();

    Fiber step;
    Moment endOfPart;
    std::vector<Update> waitingUpdates;
    std::unique_ptr<ZandrelManager> match;
};

}  // namespace zandrel
