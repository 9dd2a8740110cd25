#pragma once

#include <deque>

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

/// Measures in each second how fast the game is drawn, in frames a second.
class FPSCalculator final : public Component {
public:
    static constexpr int HISTORY_LENGTH = 30;

    /// Once a second: what the longest frame makes, and the average.
    Signal<int, int> InformOfFrameRateEvent;
    int lastSlowestFPS = 0;
    int lastAverageFPS = 0;

    /// Of the last so many seconds, as far as they were measured; 0 in the first one.
    float GetSlowestFPSForLastXSeconds(int seconds) const { return AverageOfLast(slowest, seconds); }
    float GetAverageFPSForLastXSeconds(int seconds) const { return AverageOfLast(averages, seconds); }

    void OnFrame() override;

private:
    using History = std::deque<int>;  // the newest last

    static float AverageOfLast(const History& history, int seconds);
    static void Remember(History& history, int rate);
    void EndSecond();

    History slowest;
    History averages;
    float timeLeft = 1;
    float sumOfRates = 0;
    int frames = 0;
    float longestFrame = 0;
};

}  // namespace zandrel
