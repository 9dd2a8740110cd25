#pragma once

#include "core/Signal.h"
#include "engine/ui/Control.h"
#include "engine/ui/DragListener.h"

namespace zandrel {

/// A number that the player sets along a line, or that only shows how much there is of something.
class Slider final : public Control, public DragListener {
public:
    /// Where it grows to.
    enum class Direction { RIGHT, LEFT, UP, DOWN };

    float Value() const { return value; }
    /// Kept within the range.
    void SetValue(float newValue) { Set(newValue, true); }
    void SetValueSilently(float newValue) { Set(newValue, false); }
    Signal<float> Changed;

    float Least() const { return least; }
    float Most() const { return most; }
    void SetRange(float lowest, float highest);
    bool wholeNumbers = false;
    Direction direction = Direction::RIGHT;

    /// Stretches over the part below the value, by its anchors.
    Ref<SceneObject> fill;
    /// Stands at the value, by its anchors.
    Ref<SceneObject> handle;

    void OnCreated() override { Show(); }
    bool TakeKey(const InputEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void Set(float newValue, bool tells);
    void Show() const;
    bool IsLevel() const { return direction == Direction::RIGHT || direction == Direction::LEFT; }
    bool IsReversed() const { return direction == Direction::LEFT || direction == Direction::DOWN; }
    void FollowPointer(const PointerEvent& event);

    float value = 0;
    float least = 0;
    float most = 1;
    bool dragged = false;
};

}  // namespace zandrel
