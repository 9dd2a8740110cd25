#pragma once

namespace zandrel {

/// How a movement starts and stops. IN starts slowly, OUT ends slowly. BACK swings over its goal, ELASTIC rings.
enum class Ease {
    LINEAR,
    IN_SINE,
    OUT_SINE,
    IN_OUT_SINE,
    IN_QUAD,
    OUT_QUAD,
    IN_OUT_QUAD,
    IN_CUBIC,
    OUT_CUBIC,
    IN_OUT_CUBIC,
    IN_QUART,
    OUT_QUART,
    IN_OUT_QUART,
    IN_QUINT,
    OUT_QUINT,
    IN_OUT_QUINT,
    IN_EXPO,
    OUT_EXPO,
    IN_OUT_EXPO,
    IN_BACK,
    OUT_BACK,
    IN_OUT_BACK,
    IN_ELASTIC,
    OUT_ELASTIC,
    IN_OUT_ELASTIC,
};

/// The share of the way that is done when the share `t` of the time is over; both run from 0 to 1. `overshoot` is how
/// far BACK swings.
float ApplyEase(Ease ease, float t, float overshoot = 1.70158F);

}  // namespace zandrel
