/*
 * While the left button is held, the pointer is brought into canvas space and tested against the
 * areas in each frame; the object is deactivated once none contains it. An area that no longer
 * exists counts as not touched.
 */
#include "client/ui/HideOnOutsideClick.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"

namespace zandrel {

void HideOnOutsideClick::OnFrame() {
    const Canvas* canvas = CanvasOf(object);
    if (!canvas || !scene.input.IsHeld(MouseButton::LEFT)) return;
    const Vector2 place = canvas->ScreenToWorld(scene.input.MousePosition());
    const bool isInside = std::ranges::any_of(
        detectionAreas, [&](const Ref<SceneObject>& area) { return area && area->Rect().Contains(place); });
    if (!isInside) object.SetActive(false);
}

}  // namespace zandrel
