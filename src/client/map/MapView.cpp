/*
 * Places a window onto the arena and has its layers draw through one pen, masked to the view's
 * rectangle.
 */
#include "client/map/MapView.h"

#include <algorithm>

#include "engine/draw/QuadList.h"
#include "engine/scene/Transform.h"

namespace zandrel {

void MapView::CenterAround(Vector2 place, const Rectangle& whole) {
    const Vector2 reach = rect.Area().Size() / UnitsPerCell() / 2;
    const auto fit = [](float wanted, float from, float to) {
        // At 5 units per cell, a view 200 wide reaches 20 cells each way. In an arena from 0 to
        // 100 the centre stays within 20 and 80; one from 0 to 30 is too narrow and is centred at
        // 15.
        return from > to ? (from + to) / 2 : std::clamp(wanted, from, to);
    };
    const Vector2 low = whole.Min() + reach;
    const Vector2 high = whole.Max() - reach;
    centre = {fit(place.x, low.x, high.x), fit(place.y, low.y, high.y)};
}

// The inverse of the pen's PlaceOf, so both have to change together.
Vector2 MapView::ToArena(Vector2 point) const {
    return centre + (transform.ToLocal(point) - rect.Area().Centre()) / UnitsPerCell();
}

void MapView::Draw(QuadList& quads, float alpha) const {
    const Rectangle area = rect.Area();
    const MapPen pen(quads, transform.World(), area.Centre(), {centre, UnitsPerCell(), markScale}, color.a * alpha);
    quads.MaskInside(transform.World().Bounds(area));
    for (const MapLayer* layer : layers)
        layer->DrawOn(pen);
    quads.EndMask();
}

}  // namespace zandrel
