#pragma once

#include "engine/scene/Rectangle.h"

namespace zandrel {

/// What the game is shown on, in pixels with the origin at the bottom left. The window keeps it true; a test sets it.
struct Screen {
    int width = 1280;
    int height = 720;
    /// Without the parts that a phone covers with cameras and round corners.
    Rectangle safeArea{0, 0, 1280, 720};
    float pixelsPerInch = 96;
    /// A wish that the window follows.
    bool fullScreen = false;

    Vector2 Size() const { return {static_cast<float>(width), static_cast<float>(height)}; }
    void Resize(int newWidth, int newHeight) {
        width = newWidth;
        height = newHeight;
        safeArea = {0, 0, Size().x, Size().y};
    }
};

}  // namespace zandrel
