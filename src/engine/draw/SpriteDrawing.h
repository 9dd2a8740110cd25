#pragma once

#include "engine/draw/Color.h"
#include "engine/scene/Placement.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class QuadList;
struct Sprite;

/// Stretches the picture over the area of an object's own space.
void DrawSprite(QuadList& quads, const Placement& placement, const Rectangle& area, const Sprite& sprite, Pigment tint,
                Pigment flash = {});

/// Keeps the border of the picture as it is, at `unitsPerPixel`, and stretches what lies between. Borders that are
/// larger than the area shrink.
void DrawSliced(QuadList& quads, const Placement& placement, const Rectangle& area, const Sprite& sprite,
                float unitsPerPixel, Pigment tint, Pigment flash = {}, bool withMiddle = true);

}  // namespace zandrel
