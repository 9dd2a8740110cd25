#pragma once

#include "engine/draw/Color.h"
#include "engine/scene/Placement.h"

namespace zandrel {

class QuadList;
class Texture;
struct Sprite;

/// Draws on a map. Places are those of the arena; widths and the heights of marks are units of the interface.
class MapPen {
public:
    struct Scale {
        Vector2 centre;           // what of the arena lies in the middle of the map
        float unitsPerCell = 1;   // of the interface
        float unitsPerPoint = 1;  // how large marks are drawn; 1 on the small map
    };
    /// `middle` is that of the map, in the space of its element.
    MapPen(QuadList& list, const Placement& element, Vector2 middle, const Scale& mapScale, float mapAlpha)
        : quads(list), placement(element), origin(middle), scale(mapScale), alpha(mapAlpha) {}

    float UnitsPerCell() const { return scale.unitsPerCell; }

    void Picture(const Texture& texture, const Rectangle& area, const Color& tint) const;
    void Fill(const Rectangle& area, const Color& color) const;
    void FillAround(const Rectangle& hole, const Color& color) const;
    void Frame(const Rectangle& area, float width, const Color& color) const;
    void DashedFrame(const Rectangle& area, float width, const Color& color) const;
    void Line(Vector2 from, Vector2 to, float width, const Color& color) const;
    /// Its dashes move along by `shift` units.
    void DashedLine(Vector2 from, Vector2 to, float width, const Color& color, float shift = 0) const;
    /// A picture that is so high, whatever the scale of the map. It stands on its pivot.
    void Mark(Vector2 place, const Sprite& sprite, float height, const Color& tint = WHITE) const;
    /// The visible part of a picture fits into a square whose middle lies so many units above the place.
    void MarkInside(Vector2 place, float above, const Sprite& sprite, float size) const;

private:
    Vector2 PlaceOf(Vector2 place) const { return origin + (place - scale.centre) * scale.unitsPerCell; }
    Rectangle AreaOf(const Rectangle& area) const;
    void Stroke(Vector2 from, Vector2 to, float width, const Color& color) const;
    Pigment Paint(const Color& color) const { return color.WithAlpha(color.a * alpha); }

    QuadList& quads;
    Placement placement;
    Vector2 origin;
    Scale scale;
    float alpha;
};

}  // namespace zandrel
