/*
 * Gathers the rates and the longest frame over an interval, then writes one rounded number in
 * OnFrame's last step and starts afresh.
 */
#include "client/developer/FPSText.h"

#include <algorithm>
#include <utility>

#include "client/developer/ReadingColor.h"
#include "core/Rounding.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"

namespace zandrel {

void FPSText::OnStarted() {
    timeLeft = updateInterval;
    if (fpsText) fpsText->SetText("");
}

void FPSText::OnFrame() {
    const float seconds = scene.time.realDelta;
    // A frame without length would divide by zero below.
    if (seconds <= 0) return;
    timeLeft -= seconds;
    accumulated += 1 / seconds;
    ++frames;
    ++totalNumFrames;
    maxFrameTime = std::max(maxFrameTime, seconds);
    if (timeLeft <= 0) EndInterval();
}

void FPSText::EndInterval() {
    constexpr float SLOW = 30;
    constexpr float VERY_SLOW = 10;
    // The mean of the rates, not frames divided by time: frames of 0.01 and 0.1 seconds give (100
    // + 10) / 2 = 55, not 18.
    const float average = std::exchange(accumulated, 0.0F) / static_cast<float>(std::exchange(frames, 0));
    const float longest = std::exchange(maxFrameTime, 0.0F);
    timeLeft = updateInterval;
    if (!fpsText) return;
    number.Set(RoundHalfToEven(showLowestOverInterval ? 1 / longest : average));
    fpsText->SetText(number.Value());
    // The colour follows the average, even when the number shows the longest frame.
    fpsText->color = ReadingColor(average < VERY_SLOW, average < SLOW);
}

}  // namespace zandrel
