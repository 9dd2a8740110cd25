/*
 * Derives one state for a control from its flags, the focus and its surroundings, and shows it as
 * a tint or an animator trigger. Pointer events only set flags; once a frame Interface::LayOut
 * calls ShowState, which turns them into what is seen. Each control lists itself with the scene's
 * Interface for as long as it lives.
 */
#include "engine/ui/Control.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Style.h"

namespace zandrel {
namespace {

// In the order of State, whose number picks the entry: FOCUSED, the fourth, sends "Selected".
constexpr const char* TRIGGERS[] = {"Normal", "Highlighted", "Pressed", "Selected", "Disabled"};

/// Moves each share of a colour towards its goal, by so much at most.
Color Approach(const Color& from, const Color& to, float most) {
    const auto approach = [most](float now, float goal) { return now + std::clamp(goal - now, -most, most); };
    return {approach(from.r, to.r), approach(from.g, to.g), approach(from.b, to.b), approach(from.a, to.a)};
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
    // The first match wins: a control both pressed and hovered is PRESSED, and an unusable one is
    // DISABLED whatever else holds.
    if (!IsUsable()) return State::DISABLED;
    if (pressed) return State::PRESSED;
    if (hovered) return State::HIGHLIGHTED;
    return HasFocus() && interface.ring ? State::FOCUSED : State::NORMAL;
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
    const Color& goal = style::TINTS[static_cast<std::size_t>(now)];
    // Not tied to a change, as each frame goes only one step: a share going from 0 to 1 takes
    // about TINT_SECONDS.
    graphic->tint = Approach(graphic->tint, goal, scene.time.realDelta / style::TINT_SECONDS);
}

void Control::Surround(Surroundings& around) const {
    if (!interactable) around.alpha *= style::DISABLED_ALPHA;
}

void Control::OnPointerDown(PointerEvent& event) {
    if (event.button == MouseButton::LEFT && IsUsable()) pressed = true;
    event.Take();
}

void Control::OnPointerUp(PointerEvent& event) {
    // Does not ask IsUsable, so a control switched off while held is still released.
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
