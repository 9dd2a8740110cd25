#include "engine/animation/Ease.h"

#include <cmath>
#include <numbers>

namespace zandrel {
namespace {

/// The slow start of each family. The other two follow from it.
float Start(int family, float t, float overshoot) {
    switch (family) {
        case 0:
            return 1 - std::cos(t * std::numbers::pi_v<float> / 2);
        case 1:
            return t * t;
        case 2:
            return t * t * t;
        case 3:
            return t * t * t * t;
        case 4:
            return t * t * t * t * t;
        case 5:
            return t == 0 ? 0 : std::exp2(10 * (t - 1));
        case 6:
            return t * t * ((overshoot + 1) * t - overshoot);
        default:
            return t == 0 || t == 1
                       ? t
                       : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075F) * 2 * std::numbers::pi_v<float> / 0.3F);
    }
}

}  // namespace

float ApplyEase(Ease ease, float t, float overshoot) {
    if (ease == Ease::LINEAR) return t;
    const int number = static_cast<int>(ease) - 1;
    const int family = number / 3;
    switch (number % 3) {
        case 0:
            return Start(family, t, overshoot);
        case 1:
            return 1 - Start(family, 1 - t, overshoot);
        default:
            // A swing of half the time has to be wider to reach as far.
            overshoot *= 1.525F;
            return t < 0.5F ? Start(family, 2 * t, overshoot) / 2 : 1 - Start(family, 2 - 2 * t, overshoot) / 2;
    }
}

}  // namespace zandrel
