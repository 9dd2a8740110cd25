#pragma once

#include <array>

#include "engine/scene/Rectangle.h"

namespace zandrel {

class Scene;

/// Of a scene: what the panels in the upper corners of a match cover, so that arrows stay below them.
struct CoveredCorners {
    explicit CoveredCorners(Scene&) {}

    std::array<Rectangle, 2> areas;  // in pixels of the screen
};

}  // namespace zandrel
