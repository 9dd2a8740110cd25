#pragma once

#include <array>

#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

struct Vertex {
    Vector2 position;  // in the world
    Vector2 texture;
    Pigment tint;   // multiplies the texture; with an opacity of 0 it glows: it only adds light
    Pigment flash;  // added wherever the texture is opaque
};

/// Four corners in order around the quad, beginning at the lower left one.
using Quad = std::array<Vertex, 4>;

}  // namespace zandrel
