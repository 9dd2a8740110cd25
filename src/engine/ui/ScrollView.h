#pragma once

#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DragListener.h"
#include "engine/ui/Element.h"
#include "engine/ui/PointerListener.h"

namespace zandrel {

/// Shows a part of something larger, which the player moves with a finger or the wheel. Children of the content that
/// lie far outside cost next to nothing; whatever changes there is arranged when it comes near.
class ScrollView final : public Element, public PointerListener, public DragListener {
public:
    /// What is moved. It lies below the viewport.
    Ref<SceneObject> content;
    /// What it is seen through; none: this object.
    Ref<SceneObject> viewport;
    bool horizontal = false;
    bool vertical = true;
    /// Goes on for a while when the finger leaves it.
    bool hasInertia = true;

    /// Above 0, it comes to rest only where a whole number of steps is hidden, such as pages or cards with their gap.
    float step = 0;
    std::size_t Step() const { return resting; }
    /// Scrolls there.
    void ShowStep(std::size_t number);

    /// 0 shows the left and the lower end, 1 the right and the upper end. It may lie beyond; then the content comes
    /// back by itself.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    void SetHorizontalPosition(float position) { SetPosition({position, Position().y}); }
    void SetVerticalPosition(float position) { SetPosition({Position().x, position}); }
    Signal<Vector2> Moved;

    /// In units a second.
    Vector2 velocity;
    void Stop() { velocity = {}; }
    bool IsDragged() const { return dragged; }

    /// Moves as little as it takes to see the whole object, which lies within the content.
    void Reveal(const SceneObject& object);

    void OnLateFrame() override;
    void OnDisabled() override;
    void OnScroll(PointerEvent& event) override;
    void OnTouch(PointerEvent&) override { Stop(); }
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;

private:
    const SceneObject& View() const { return viewport ? *viewport : object; }
    /// What the content covers of the viewport's own space.
    Rectangle ContentArea() const;
    /// How far the content has to move until no gap is left beside it.
    Vector2 WayBack() const;
    void MoveContent(Vector2 by);
    /// How much of its beginning is hidden, along the way that it scrolls.
    float Hidden() const;
    /// Chooses the nearest step to where it would glide.
    void Settle();
    void MoveToStep(float share);
    void MarkFarChildren() const;
    Vector2 PointerIn(const PointerEvent& event) const;

    Subscription laidOut = scene.LayingOut.Subscribe([this] { MarkFarChildren(); });
    Vector2 lastPosition;
    Vector2 dragStart;     // of the pointer
    Vector2 contentStart;  // of the content
    Vector2 lastContent;
    bool dragged = false;
    std::size_t resting = 0;  // the step where it is, or goes to
};

}  // namespace zandrel
