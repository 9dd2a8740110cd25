#pragma once

#include <optional>

#include "core/Signal.h"
#include "engine/scene/Component.h"
#include "engine/ui/DragListener.h"

namespace zandrel {

/// Hears of a finger that strokes over its object to a side. Carousels follow the finger by themselves.
class SwipeListener final : public Component, public DragListener {
public:
    Signal<> SwipeLeftEvent;
    Signal<> SwipeRightEvent;
    bool locked = false;

    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent&) override { start.reset(); }

private:
    std::optional<float> start;  // none once the swipe was told
};

}  // namespace zandrel
