/*
 * Turns passing time into steps of one PERIOD, finishing a step begun earlier before it starts
 * another.
 */
#include "hosting/MatchTimer.h"

#include <algorithm>

#include "hosting/HostedMatch.h"

namespace zandrel {

void MatchTimer::Advance(HostedMatch& match, double seconds, PausableMatch::Moment end,
                         const std::function<void()>& beforeStep) {
    owed += seconds;
    int numSteps = 0;
    while (match.IsInStep() || (timer && owed >= PERIOD && numSteps < mostAtOnce)) {
        if (match.IsInStep()) {
            match.ContinueStep(end);
        } else {
            ++numSteps;
            owed -= PERIOD;
            clock.Advance(PERIOD);
            if (beforeStep) beforeStep();
            match.BeginStep(timer, end);  // a copy, since it may stop the timer
        }
        if (match.IsInStep() || PausableMatch::Moment::clock::now() >= end) {
            // Out of time: up to mostAtOnce periods stay owed.
            owed = std::min(owed, mostAtOnce * PERIOD);
            return;
        }
    }
    // After five steps out of 0.5 seconds, 0.45 are owed and all but 0.01 are dropped.
    owed = std::min(owed, PERIOD);
}

}  // namespace zandrel
