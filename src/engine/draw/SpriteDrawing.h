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

/// Calls it with the eight steps aside in which a shape is drawn once more, behind itself, to have an edge so wide.
template <class DrawAside>
void DrawEdge(float width, DrawAside drawAside) {
    constexpr float SLANTING = 0.7F;
    for (const float x : {-1.0F, 0.0F, 1.0F}) {
        for (const float y : {-1.0F, 0.0F, 1.0F}) {
            if (x != 0 || y != 0) drawAside(Vector2{x, y} * (x != 0 && y != 0 ? SLANTING * width : width));
        }
    }
}

}  // namespace zandrel
