#include "engine/ui/Button.h"

namespace zandrel {

void Button::Click() {
    if (IsUsable()) Clicked.Raise();
}

void Button::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (clicksAtOnce && event.button == MouseButton::LEFT) Click();
}

void Button::OnClick(PointerEvent& event) {
    event.Take();
    if (event.button == MouseButton::RIGHT && IsUsable()) RightClicked.Raise();
    if (event.button == MouseButton::LEFT && !clicksAtOnce) Click();
}

void Button::OnLongPress(PointerEvent& event) {
    if (!Held.HasListeners()) return;
    event.Take();
    if (IsUsable()) Held.Raise();
}

}  // namespace zandrel
