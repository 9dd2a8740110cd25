#pragma once

#include <vector>

#include "engine/scene/Vector2.h"

namespace zandrel {

class Scene;

/// Of a scene: where the thumbs of somebody on a phone lie, so that nothing is shown there that they are to see.
struct CoveredByThumbs {
    struct Circle {
        Vector2 middle;
        float radius;
    };

    explicit CoveredByThumbs(Scene&) {}

    std::vector<Circle> circles;  // in pixels of the screen
    double toldAt = -1;           // in each frame that has sticks
};

}  // namespace zandrel
