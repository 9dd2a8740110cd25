/*
 * Gathers drawn frames until about a second of real time has passed, then turns them into a
 * slowest and an average rate, keeps both in short histories and announces them.
 */
#include "client/app/FPSCalculator.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "core/Rounding.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void FPSCalculator::OnFrame() {
    const float seconds = scene.time.realDelta;
    // A frame without time would divide by zero below.
    if (seconds <= 0) return;
    timeLeft -= seconds;
    sumOfRates += 1 / seconds;
    ++frames;
    longestFrame = std::max(longestFrame, seconds);
    if (timeLeft <= 0) EndSecond();
}

void FPSCalculator::EndSecond() {
    lastSlowestFPS = RoundHalfToEven(1 / std::exchange(longestFrame, 0.0F));
    // The mean of each frame's own rate, not frames by time: frames of 0.01 s and 0.04 s give (100
    // + 25) / 2 = 62.5 before rounding.
    lastAverageFPS = RoundHalfToEven(std::exchange(sumOfRates, 0.0F) / static_cast<float>(std::exchange(frames, 0)));
    timeLeft = 1;
    Remember(slowest, lastSlowestFPS);
    Remember(averages, lastAverageFPS);
    InformOfFrameRateEvent.Raise(lastSlowestFPS, lastAverageFPS);
}

void FPSCalculator::Remember(History& history, int rate) {
    history.push_back(rate);
    if (history.size() > HISTORY_LENGTH) history.pop_front();
}

float FPSCalculator::AverageOfLast(const History& history, int seconds) {
    const auto count = std::min<std::ptrdiff_t>(std::max(seconds, 0), std::ssize(history));
    return count == 0 ? 0 : static_cast<float>(std::accumulate(history.end() - count, history.end(), 0)) / count;
}

}  // namespace zandrel
