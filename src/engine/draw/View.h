#pragma once

#include <memory>

#include "engine/draw/Color.h"
#include "engine/draw/QuadList.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Texture;

/// What one camera shows in one frame.
struct View {
    std::shared_ptr<const Texture> target;  // none: the window
    Rectangle pixels;                       // what it fills there
    Rectangle world;                        // what of the world it shows there
    Color background;
    QuadList quads;
};

}  // namespace zandrel
