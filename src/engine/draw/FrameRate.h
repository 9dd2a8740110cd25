#pragma once

namespace zandrel {

class Scene;

/// How many frames a second the window shows: `scene.System<FrameRate>()`.
struct FrameRate {
    explicit FrameRate(Scene&) {}

    static constexpr int OF_DISPLAY = 0;
    static constexpr int UNLIMITED = -1;
    int target = OF_DISPLAY;
    /// Then frames follow each other as fast as answers can come in, and a window shows only some of them. It prepares
    /// nothing that none of them needs.
    bool isLoading = false;
};

}  // namespace zandrel
