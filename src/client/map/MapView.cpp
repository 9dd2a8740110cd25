#include "client/map/MapView.h"

#include "engine/draw/QuadList.h"
#include "engine/scene/Transform.h"

namespace zandrel {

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
