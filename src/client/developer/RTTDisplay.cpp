/*
 * Gathers round-trip times as they arrive, turns them into an average and a maximum when UpdateRTT
 * closes the interval, and leaves a dirty flag by which the next frame rewrites the text.
 */
#include "client/developer/RTTDisplay.h"

#include <algorithm>
#include <utility>

#include "client/developer/ReadingColor.h"
#include "core/Rounding.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float MILLISECONDS = 1000;

}  // namespace

void RTTDisplay::ReceiveNewRTTValue(float newRTTValue) {
    ++count;
    sum += newRTTValue;
    highest = std::max(highest, newRTTValue);
}

void RTTDisplay::UpdateRTT() {
    // An empty interval divides 0 by 1 and gives 0. In a later one, 0.1 and 0.2 give 0.3 / 2 =
    // 0.15, which is 150 ms.
    average = std::exchange(sum, 0.0F) / static_cast<float>(std::max(1, std::exchange(count, 0)));
    lastHighest = std::exchange(highest, 0.0F);
    isDirty = true;
}

int RTTDisplay::GetAverageRTT() const {
    return RoundHalfToEven(average * MILLISECONDS);
}

void RTTDisplay::OnFrame() {
    if (std::exchange(isDirty, false) && rttText) Show();
}

void RTTDisplay::Show() {
    constexpr int SLOW = 150;
    constexpr int VERY_SLOW = 300;
    number.Set(showHighestOverInterval ? RoundHalfToEven(lastHighest * MILLISECONDS) : GetAverageRTT());
    rttText->SetText(number.Value());
    // The color follows the average even when the highest value is shown. Exactly 150 still counts
    // as good.
    rttText->color = ReadingColor(GetAverageRTT() > VERY_SLOW, GetAverageRTT() > SLOW);
}

}  // namespace zandrel
