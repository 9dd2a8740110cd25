#pragma once

namespace zandrel {

class Scene;

/// How many frames a second the window shows: `scene.System<FrameRate>()`.
struct FrameRate {
    explicit FrameRate(Scene&) {}

    static constexpr int OF_DISPLAY = 0;
    static constexpr int UNLIMITED = -1;
    int target = OF_DISPLAY;
};

}  // namespace zandrel
