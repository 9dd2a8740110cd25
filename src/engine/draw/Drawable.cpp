/*
 * Checks a drawable against what the painter's cameras show, and wraps its drawing in the
 * rectangle of its mask if that mask is active.
 */
#include "engine/draw/Drawable.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/draw/Layers.h"
#include "engine/draw/Painter.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteMask.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void Drawable::SetLayer(std::string_view name) {
    layer = scene.layers.Find(name);
}

const std::string& Drawable::Layer() const {
    return scene.layers.NameOf(layer);
}

bool Drawable::IsVisible() const {
    if (!IsActive()) return false;
    const Rectangle bounds = Bounds();
    const auto& cameras = scene.painter.cameras;
    // Cameras are in this list only while enabled. One that sees the layer and overlaps the bounds
    // is enough.
    return !bounds.Empty() && std::any_of(cameras.begin(), cameras.end(), [&](const Camera* camera) {
        return camera->Sees(layer) && camera->WorldArea().Overlaps(bounds);
    });
}

void Drawable::SetMask(const SpriteMask* newMask, bool inside) {
    mask = newMask;
    insideMask = inside;
}

void Drawable::DrawMasked(QuadList& quads) const {
    quads.Begin();
    const SpriteMask* area = mask.Get();
    // Without a mask, or with an inactive one, the whole of it is drawn.
    if (!area || !area->IsActive()) return Draw(quads);
    insideMask ? quads.MaskInside(area->Area()) : quads.MaskOutside(area->Area());
    Draw(quads);
    quads.EndMask();
}

float Drawable::SortHeight() const {
    return transform.World().origin.y;
}

}  // namespace zandrel
