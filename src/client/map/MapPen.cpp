/*
 * Turns places of the arena into quads in the space of the map's element. PlaceOf shifts by the
 * centre and scales by the cells; widths and mark heights follow unitsPerPoint instead, so they
 * stay the same when the map zooms. Lines, frames and dashes end in Stroke, marks in DrawSprite,
 * and colours pass through Paint, which applies the map's own alpha. The texture is chosen with
 * Use before plain quads are added.
 */
#include "client/map/MapPen.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/QuadList.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/Texture.h"

namespace zandrel {

// Two corners are enough, because PlaceOf shifts and scales but does not turn.
Rectangle MapPen::AreaOf(const Rectangle& area) const {
    return Rectangle::Between(PlaceOf(area.Min()), PlaceOf(area.Max()));
}

void MapPen::Picture(const Texture& texture, const Rectangle& area, const Color& tint) const {
    quads.Use(&texture);
    quads.Add(placement, AreaOf(area), {0, 0, 1, 1}, Paint(tint));
}

void MapPen::Fill(const Rectangle& area, const Color& color) const {
    quads.Use(nullptr);
    quads.Add(placement, AreaOf(area), {}, Paint(color));
}

void MapPen::FillAround(const Rectangle& hole, const Color& color) const {
    constexpr float FAR = 200;
    // The mask takes the bounds after placement, whereas Fill places its rectangle itself. FAR is
    // in cells, as the hole is grown before it is converted. Without EndMask, what is drawn next
    // would be masked too.
    quads.MaskOutside(placement.Bounds(AreaOf(hole)));
    Fill(hole.Grown(FAR), color);
    quads.EndMask();
}

void MapPen::Frame(const Rectangle& area, float width, const Color& color) const {
    const Vector2 low = area.Min();
    const Vector2 high = area.Max();
    Line(low, {high.x, low.y}, width, color);
    Line({high.x, low.y}, high, width, color);
    Line(high, {low.x, high.y}, width, color);
    Line({low.x, high.y}, low, width, color);
}

void MapPen::DashedFrame(const Rectangle& area, float width, const Color& color) const {
    const Vector2 low = area.Min();
    const Vector2 high = area.Max();
    DashedLine(low, {high.x, low.y}, width, color);
    DashedLine({high.x, low.y}, high, width, color);
    DashedLine(high, {low.x, high.y}, width, color);
    DashedLine({low.x, high.y}, low, width, color);
}

void MapPen::Line(Vector2 from, Vector2 to, float width, const Color& color) const {
    quads.Use(nullptr);
    Stroke(PlaceOf(from), PlaceOf(to), width * scale.unitsPerPoint, color);
}

void MapPen::DashedLine(Vector2 from, Vector2 to, float width, const Color& color, float shift) const {
    constexpr float DASH = 3;  // times the width, as much as the gap behind it
    const Vector2 start = PlaceOf(from);
    const Vector2 whole = PlaceOf(to) - start;
    const float length = whole.Length();
    const Vector2 along = whole.Normalized();
    const float thickness = width * scale.unitsPerPoint;
    const float dash = DASH * thickness;
    quads.Use(nullptr);
    // Starts up to two periods before the line, so that a dash sliding in is drawn in part. With
    // dashes of 6 and a shift of 8, the first runs from -4 to 2 and is cut to 0 to 2; the next
    // starts at 8.
    for (float place = std::fmod(shift, 2 * dash) - 2 * dash; place < length; place += 2 * dash) {
        const float end = std::min(place + dash, length);
        if (end > 0) Stroke(start + along * std::max(place, 0.0F), start + along * end, thickness, color);
    }
}

void MapPen::Stroke(Vector2 from, Vector2 to, float width, const Color& color) const {
    // Half the width is added at both ends too, which closes the corners of a frame. From (0, 0)
    // to (10, 0) with width 2, the quad spans -1 to 11 across and -1 to 1 upwards.
    const Vector2 along = (to - from).Normalized() * (width / 2);
    const Vector2 side{-along.y, along.x};
    const Pigment paint = Paint(color);
    const auto corner = [&](Vector2 place) { return Vertex{placement * place, {}, paint, {}}; };
    quads.Add(Quad{corner(from - along - side), corner(to + along - side), corner(to + along + side),
                   corner(from - along + side)});
}

void MapPen::Mark(Vector2 place, const Sprite& sprite, float height, const Color& tint) const {
    // The height is given and the width follows the picture's shape: 40 by 20 pixels at height 10
    // become 20 by 10 at scale 1.
    const Vector2 size = sprite.pixels * (height * scale.unitsPerPoint / sprite.pixels.y);
    const Vector2 corner = PlaceOf(place) - size * sprite.pivot;
    DrawSprite(quads, placement, {corner.x, corner.y, size.x, size.y}, sprite, Paint(tint));
}

void MapPen::MarkInside(Vector2 place, float above, const Sprite& sprite, float size) const {
    const Vector2 seen = sprite.pixels * sprite.visible.Size();
    // The longer visible side gets the wanted size; the floor of 1 prevents a division by zero
    // when nothing is visible. If 32 by 16 pixels of a 64 by 64 picture are visible, size 16 gives
    // zoom 0.5 and a whole of 32 by 32.
    const float zoom = size * scale.unitsPerPoint / std::max({seen.x, seen.y, 1.0F});
    const Vector2 whole = sprite.pixels * zoom;
    const Vector2 corner = PlaceOf(place) + Vector2{0, above * scale.unitsPerPoint} - whole * sprite.visible.Centre();
    DrawSprite(quads, placement, {corner.x, corner.y, whole.x, whole.y}, sprite, Paint(WHITE));
}

}  // namespace zandrel
