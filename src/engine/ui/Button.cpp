/*
 * Raises its signals for the pointer and lets the button sink while it is pressed. Each change of
 * the pressed state starts a tween from the present depth, which moves and shrinks the button step
 * by step.
 */
#include "engine/ui/Button.h"

#include "engine/animation/Tweens.h"
#include "engine/ui/Style.h"

namespace zandrel {

void Button::Click() {
    if (IsUsable()) Clicked.Raise();
}

void Button::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (clicksAtOnce && event.button == MouseButton::LEFT) Click();
}

void Button::OnPointerClick(PointerEvent& event) {
    event.Take();
    if (event.button == MouseButton::LEFT && !clicksAtOnce) Click();
}

void Button::OnLongPress(PointerEvent& event) {
    if (!Held.HasListeners()) return;
    event.Take();
    if (IsUsable()) Held.Raise();
}

void Button::OnLaidOut() {
    const bool isPressed = reaction == Reaction::TINT && GetState() == State::PRESSED;
    if (isDown == isPressed) return;
    isDown = isPressed;
    // Read only at rest: halfway down, the scale already contains the sinking and would shrink
    // further with each press.
    if (depth == 0) restingScale = transform.LocalScale();
    sinking.Kill();
    sinking = Change(object, depth, isDown ? 1 : 0, isDown ? style::PRESS_SECONDS : style::RELEASE_SECONDS,
                     [this](float now) { Sink(now); });
    sinking.SetEase(isDown ? Ease::OUT_QUAD : Ease::OUT_BACK);
}

void Button::Sink(float newDepth) {
    depth = newDepth;
    rect.SetShift({0, -style::PRESS_DEPTH * depth});
    // Depth 0 gives the resting scale, depth 1 gives PRESS_SCALE times as much.
    transform.SetLocalScale(restingScale * (1 - (1 - style::PRESS_SCALE) * depth));
}

}  // namespace zandrel
