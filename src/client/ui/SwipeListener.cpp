/*
 * Raises at most one swipe for a drag, once the finger is more than 20 local units to a side of
 * its start.
 */
#include "client/ui/SwipeListener.h"

#include <cmath>

#include "engine/scene/SceneObject.h"

namespace zandrel {

void SwipeListener::OnDragBegin(PointerEvent& event) {
    // Without a start, a drag begun while locked stays silent even if unlocked midway.
    if (locked) return;
    event.Take();
    start = transform.ToLocal(event.worldStart).x;
}

void SwipeListener::OnDrag(PointerEvent& event) {
    constexpr float LEAST = 20;
    if (locked || !start) return;
    const float way = transform.ToLocal(event.world).x - *start;
    if (std::abs(way) <= LEAST) return;
    start.reset();
    (way > 0 ? SwipeRightEvent : SwipeLeftEvent).Raise();
}

}  // namespace zandrel
