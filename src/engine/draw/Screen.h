#pragma once

#include "engine/scene/Rectangle.h"

namespace zandrel {

/// What the game is shown on, in pixels with the origin at the bottom left. The window keeps its size true; a test sets
/// it.
struct Screen {
    int width = 1280;
    int height = 720;
    /// How much cameras and round corners of a phone cover at each edge.
    struct Edges {
        int left = 0;
        int right = 0;
        int top = 0;
        int bottom = 0;
    };
    Edges covered;
    float pixelsPerInch = 96;
    /// A wish that the window follows.
    bool fullScreen = false;

    Vector2 Size() const { return {static_cast<float>(width), static_cast<float>(height)}; }
    /// Without what is covered, unless that leaves too little of a small window to play in.
    Rectangle SafeArea() const {
        const bool isWide = (covered.left + covered.right) * 2 < width;
        const bool isHigh = (covered.top + covered.bottom) * 2 < height;
        if (!isWide || !isHigh) return {0, 0, Size().x, Size().y};
        return {static_cast<float>(covered.left), static_cast<float>(covered.bottom),
                static_cast<float>(width - covered.left - covered.right),
                static_cast<float>(height - covered.top - covered.bottom)};
    }
    void Resize(int newWidth, int newHeight) {
        width = newWidth;
        height = newHeight;
    }
};

}  // namespace zandrel
