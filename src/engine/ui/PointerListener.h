#pragma once

#include "engine/ui/PointerEvent.h"

namespace zandrel {

/// For components that react when their object, or one below it, is touched.
class PointerListener {
public:
    virtual ~PointerListener() = default;

    virtual void OnPointerDown(PointerEvent&) {}
    /// Comes to all that have heard of the touch, wherever it ends; also when a drag begins that others follow.
    virtual void OnPointerUp(PointerEvent&) {}
    /// Down and up again on the same element, with any button of the mouse.
    virtual void OnPointerClick(PointerEvent&) {}
    /// Held for half a second without moving. When it is taken, no click follows.
    virtual void OnLongPress(PointerEvent&) {}
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}
    virtual void OnScroll(PointerEvent&) {}
    /// Something that was dragged is let go over it.
    virtual void OnDrop(PointerEvent&) {}
};

}  // namespace zandrel
