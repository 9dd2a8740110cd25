/*
 * Turns a picture into quads, either as one stretched quad or as a grid of three by three. Each
 * quad pairs a piece of the area with a piece of the texture. For the grid, the same cutting rule
 * serves both, so the pieces match by row and column, counted from the lower left.
 */
#include "engine/draw/SpriteDrawing.h"

#include <algorithm>
#include <array>

#include "engine/draw/QuadList.h"
#include "engine/draw/Sprite.h"

namespace zandrel {
namespace {

/// The share of an area.
Rectangle Within(const Rectangle& area, const Rectangle& share) {
    return {area.x + area.width * share.x, area.y + area.height * share.y, area.width * share.width,
            area.height * share.height};
}

/// Where one axis is cut: its ends, and the inner edges of both borders.
using Cuts = std::array<float, 4>;

// Borders that together exceed the length shrink by one factor, and nothing is left between them:
// a length of 10 with borders of 6 and 14 gives the factor 0.5 and cuts at 0, 3, 3 and 10.
Cuts CutsOf(float start, float length, float low, float high) {
    const float both = low + high;
    const float fitting = both > length && both > 0 ? length / both : 1;
    return {start, start + low * fitting, start + length - high * fitting, start + length};
}

}  // namespace

void DrawSprite(QuadList& quads, const Placement& placement, const Rectangle& area, const Sprite& sprite, Pigment tint,
                Pigment flash) {
    if (!sprite.texture) return;
    quads.Use(sprite.texture.get());
    quads.Add(placement, Within(area, sprite.visible), sprite.part, tint, flash);
}

void DrawSliced(QuadList& quads, const Placement& placement, const Rectangle& area, const Sprite& sprite,
                float unitsPerPixel, Pigment tint, Pigment flash, bool withMiddle) {
    if (!sprite.texture) return;
    quads.Use(sprite.texture.get());
    const Sprite::Border& border = sprite.border;
    const Cuts x = CutsOf(area.x, area.width, border.left * unitsPerPixel, border.right * unitsPerPixel);
    const Cuts y = CutsOf(area.y, area.height, border.bottom * unitsPerPixel, border.top * unitsPerPixel);
    // Borders count pixels of the drawing, which the texture may hold at another resolution.
    const Vector2 perPixel = sprite.part.Size() / sprite.pixels;
    const Cuts u = CutsOf(sprite.part.x, sprite.part.width, border.left * perPixel.x, border.right * perPixel.x);
    const Cuts v = CutsOf(sprite.part.y, sprite.part.height, border.bottom * perPixel.y, border.top * perPixel.y);
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            if (!withMiddle && row == 1 && column == 1) continue;
            const Rectangle own = Rectangle::Between({x[column], y[row]}, {x[column + 1], y[row + 1]});
            // A border of 0 has no piece of its own.
            if (own.Empty()) continue;
            Rectangle part = Rectangle::Between({u[column], v[row]}, {u[column + 1], v[row + 1]});
            // Squeezed, the middle would be drawn from a smaller copy of the picture, whose edges are blurred.
            if (column == 1) part.width = std::min(part.width, own.width / unitsPerPixel * perPixel.x);
            // If a middle of 40 pixels gets room for only 16, its lowest 16 are shown unsqueezed;
            // with room for more than 40, all of it stretches.
            if (row == 1) part.height = std::min(part.height, own.height / unitsPerPixel * perPixel.y);
            quads.Add(placement, own, part, tint, flash);
        }
    }
}

}  // namespace zandrel
