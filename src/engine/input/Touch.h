#pragma once

#include "engine/scene/Vector2.h"

namespace zandrel {

enum class TouchPhase { BEGAN, MOVED, STATIONARY, ENDED, CANCELLED };

/// A finger on the screen. It is still listed in the frame in which it ends.
struct Touch {
    /// The finger that the mouse acts as.
    static constexpr int MOUSE = -1;

    int finger = 0;
    TouchPhase phase = TouchPhase::BEGAN;
    // Pixels from the bottom left of the screen.
    Vector2 start;
    Vector2 position;
    Vector2 delta;         // since the last frame
    double startTime = 0;  // real time of the scene, in seconds

    bool HasEnded() const { return phase == TouchPhase::ENDED || phase == TouchPhase::CANCELLED; }
};

}  // namespace zandrel
