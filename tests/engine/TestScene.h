#pragma once

#include "RecordingLogger.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

namespace zandrel {

/// A scene without a window whose time passes only when a test says so.
struct TestScene {
    RecordingLogger logger;
    ManualClock clock;
    Arrivals arrivals{logger};
    Scene scene{logger, clock, arrivals};

    void Frames(int number, double seconds = 0.05) {
        for (int frame = 0; frame < number; ++frame) {
            clock.Advance(seconds);
            scene.Frame();
        }
    }
};

}  // namespace zandrel
