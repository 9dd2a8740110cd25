/*
 * Draws a picture or a plain rectangle, whole or in part. Draw picks one of three ways: slices for
 * a bordered picture with Fill::ALL, quads about the middle for an incomplete round fill, and
 * otherwise one quad. Shares are measured on a square from 0 to 1 and applied alike to the area
 * and to the part of the texture, so a partly filled picture is cut off, not squeezed.
 */
#include "engine/ui/Image.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {
namespace {

constexpr Vector2 MIDDLE{0.5F, 0.5F};

Vector2 Within(const Rectangle& area, Vector2 share) {
    return area.Min() + area.Size() * share;
}

Rectangle Within(const Rectangle& area, const Rectangle& share) {
    return Rectangle::Between(Within(area, share.Min()), Within(area, share.Max()));
}

/// What is left of the square from (0, 0) to (1, 1).
Rectangle ShareOf(Image::Fill fill, float filled) {
    switch (fill) {
        case Image::Fill::FROM_LEFT:
            return {0, 0, filled, 1};
        case Image::Fill::FROM_RIGHT:
            return {1 - filled, 0, filled, 1};
        case Image::Fill::FROM_BOTTOM:
            return {0, 0, 1, filled};
        case Image::Fill::FROM_TOP:
            return {0, 1 - filled, 1, filled};
        default:
            return {0, 0, 1, 1};
    }
}

/// Where a ray from the middle leaves the square, after a share of a full turn from the top.
Vector2 EdgeAt(float turn, bool clockwise) {
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    const Vector2 ray{clockwise ? std::sin(angle) : -std::sin(angle), std::cos(angle)};
    // Scales the ray until its longer side is 0.5: an eighth of a turn clockwise points to about
    // (0.71, 0.71) and ends in the corner (1, 1).
    return MIDDLE + ray * (0.5F / std::max(std::abs(ray.x), std::abs(ray.y)));
}

}  // namespace

Image::Image(std::string_view spriteName) : sprite(scene.sprites.Find(spriteName)) {}

void Image::TakeSpriteSize() {
    if (sprite) rect.SetSize(sprite->pixels);
}

Rectangle Image::PictureArea() const {
    const Rectangle area = rect.Area();
    if (!keepsAspect || !sprite || area.Empty()) return area;
    // The tighter side decides: a picture of 50 by 50 in an area of 200 by 100 is scaled by min(4,
    // 2) = 2.
    const float scale = std::min(area.width / sprite->pixels.x, area.height / sprite->pixels.y);
    return Rectangle::Around(area.Centre(), sprite->pixels * scale);
}

void Image::Draw(QuadList& quads, float alpha) const {
    const Pigment paint = Paint(alpha);
    if (paint.a == 0 || (sprite && !sprite->texture)) return;
    const Rectangle area = PictureArea();
    // With any other fill, the border is stretched along with the rest.
    if (sprite && sprite->border.Any() && fill == Fill::ALL) {
        return DrawSliced(quads, transform.World(), area, *sprite, 1 / borderPixelsPerUnit, paint, {}, hasMiddle);
    }
    const Rectangle shownArea = sprite ? Within(area, sprite->visible) : area;
    const Rectangle part = sprite ? sprite->part : Rectangle{0, 0, 1, 1};
    quads.Use(sprite ? sprite->texture.get() : nullptr);
    // Relies on the two round fills being the last in Fill. A full one goes on to ShareOf, which
    // gives the whole square.
    if (fill >= Fill::CLOCKWISE && filled < 1) return DrawRadial(quads, shownArea, part, paint);
    const Rectangle share = ShareOf(fill, std::clamp(filled, 0.0F, 1.0F));
    if (!share.Empty()) quads.Add(transform.World(), Within(shownArea, share), Within(part, share), paint);
}

// The edge of the filled part runs over the corners of the square; two of its sides and the middle make a quad.
void Image::DrawRadial(QuadList& quads, const Rectangle& area, const Rectangle& part, Pigment paint) const {
    if (!(filled > 0)) return;
    const bool clockwise = fill == Fill::CLOCKWISE;
    // Room for the start, up to four corners and the end.
    std::array<Vector2, 6> edge{EdgeAt(0, clockwise)};
    std::size_t last = 0;
    for (const float corner : {0.125F, 0.375F, 0.625F, 0.875F}) {
        if (corner < filled) edge[++last] = EdgeAt(corner, clockwise);
    }
    edge[++last] = EdgeAt(filled, clockwise);
    const auto vertex = [&](Vector2 share) {
        return Vertex{transform.World() * Within(area, share), Within(part, share), paint, {}};
    };
    for (std::size_t place = 0; place < last; place += 2) {
        // Filled to 0.5, the edge has points 0 to 3: the first quad takes 0, 1 and 2, the second 2
        // and 3, with 3 doubled to make a triangle.
        const Vector2 next = edge[std::min(place + 2, last)];
        quads.Add({vertex(MIDDLE), vertex(edge[place]), vertex(edge[place + 1]), vertex(next)});
    }
}

}  // namespace zandrel
