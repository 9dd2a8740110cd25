#include "engine/ui/Control.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Style.h"

namespace zandrel {
namespace {

constexpr const char* TRIGGERS[] = {"Normal", "Highlighted", "Pressed", "Selected", "Disabled"};

/// Moves a share towards its goal, by so much at most.
float Approach(float from, float to, float most) {
    return from + std::clamp(to - from, -most, most);
}

}  // namespace

Control::Control() : interface(scene.System<Interface>()) {
    interface.controls.push_back(this);
}

Control::~Control() {
    std::erase(interface.controls, this);
}

bool Control::IsUsable() const {
    return interactable && IsActive() && SurroundingsOf(object).usable;
}

bool Control::HasFocus() const {
    return interface.Focus() == this;
}

Control::State Control::GetState() const {
    if (!IsUsable()) return State::DISABLED;
    if (pressed) return State::PRESSED;
    if (hovered) return State::HIGHLIGHTED;
    return HasFocus() ? State::FOCUSED : State::NORMAL;
}

void Control::ShowState() {
    const State now = GetState();
    const bool changed = now != shown;
    shown = now;
    if (reaction == Reaction::ANIMATION && changed) {
        if (auto* animator = object.Find<Animator>()) animator->SetTrigger(TRIGGERS[static_cast<int>(now)]);
    }
    if (reaction != Reaction::TINT) return;
    if (!graphic) graphic = object.Find<Graphic>();
    if (!graphic) return;
    const Color goal = style::TINTS[static_cast<std::size_t>(now)];
    const float most = scene.time.realDelta / style::TINT_SECONDS;
    Color& tint = graphic->tint;
    tint = {Approach(tint.r, goal.r, most), Approach(tint.g, goal.g, most), Approach(tint.b, goal.b, most),
            Approach(tint.a, goal.a, most)};
}

void Control::OnPointerDown(PointerEvent& event) {
    if (event.button == MouseButton::LEFT && IsUsable()) pressed = true;
    event.Take();
}

void Control::OnPointerUp(PointerEvent& event) {
    if (event.button == MouseButton::LEFT) pressed = false;
}

void Control::OnPointerEnter(PointerEvent&) {
    hovered = true;
}

void Control::OnPointerExit(PointerEvent&) {
    hovered = false;
}

void Control::OnDisabled() {
    hovered = false;
    pressed = false;
}

}  // namespace zandrel
