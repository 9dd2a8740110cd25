/*
 * Places a picture so that its pivot lies on the object, and draws up to three things in order:
 * the colour adjustment, a white edge, then the picture itself. `Area` gives the rectangle in the
 * object's own space that the drawing uses.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

SpriteRenderer::SpriteRenderer(std::string_view spriteName) : sprite(scene.sprites.Find(spriteName)) {}

Rectangle SpriteRenderer::Area() const {
    if (!sprite) return {};
    const Vector2 shown = size.value_or(sprite->Size());
    // A pivot of (0.5, 0.5) and a size of 2 by 1 give a rectangle from (-1, -0.5) to (1, 0.5).
    return {-sprite->pivot.x * shown.x, -sprite->pivot.y * shown.y, shown.x, shown.y};
}

Rectangle SpriteRenderer::Bounds() const {
    // Without opacity nothing can be seen of it, unless it glows.
    if (color.a <= 0 || !sprite || !sprite->texture) return {};
    return transform.World().Bounds(Area());
}

void SpriteRenderer::Draw(QuadList& quads) const {
    Placement placement = transform.World();
    // Turning an axis round mirrors the picture about its pivot, so it stays on its object.
    if (flipX) placement.xAxis = -placement.xAxis;
    if (flipY) placement.yAxis = -placement.yAxis;
    Pigment tint = color;
    // The colour was already multiplied by its opacity, so with an alpha of 0 it is added and
    // covers nothing.
    if (glows) tint.a = 0;
    const Pigment lit = flash == CLEAR ? Pigment() : Pigment(flash * Color{1, 1, 1, color.a});
    quads.Adjust(adjustment);
    if (edge > 0) {
        const Pigment white = WHITE.WithAlpha(color.a);
        DrawEdge(edge, [&](Vector2 aside) {
            // The step aside is applied after the object's placement, so the edge is equally wide
            // however the object is turned or scaled.
            DrawSprite(quads, Placement::Of(aside, 0, {1, 1}) * placement, Area(), *sprite, white, white);
        });
    }
    if (size && sprite->border.Any()) {
        DrawSliced(quads, placement, Area(), *sprite, 1 / sprite->pixelsPerUnit, tint, lit);
    } else {
        DrawSprite(quads, placement, Area(), *sprite, tint, lit);
    }
}

}  // namespace zandrel
