#pragma once

#include "engine/ui/PointerEvent.h"

namespace zandrel {

/// For components that follow a finger. All above the touched element hear of a drag, unless one takes its beginning.
class DragListener {
public:
    virtual ~DragListener() = default;

    /// A finger came down on it, which may begin a drag.
    virtual void OnTouch(PointerEvent&) {}
    virtual void OnDragBegin(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnDragEnd(PointerEvent&) {}
};

}  // namespace zandrel
