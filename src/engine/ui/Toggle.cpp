/*
 * Holds an on or off state, alone or in a group, where going on passes through the group before
 * `Changed` is raised.
 */
#include "engine/ui/Toggle.h"

#include "engine/ui/Graphic.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {

Toggle::~Toggle() {
    if (group) group->Unregister(*this);
}

void Toggle::SetGroup(ToggleGroup* newGroup) {
    if (group == newGroup) return;
    if (group) group->Unregister(*this);
    group = newGroup;
    if (!group) return;
    group->Register(*this);
    // Who joins while on wins: the members already there go off.
    if (on) group->NotifyOn(*this, true);
}

void Toggle::Set(bool isOn, bool tells) {
    if (on == isOn) return;
    on = isOn;
    // The others are off before anybody hears of this one.
    if (on && group) group->NotifyOn(*this, tells);
    if (tells) Changed.Raise(on);
}

void Toggle::OnLaidOut() {
    if (mark) mark->SetEnabled(on);
}

void Toggle::Press() {
    if (!IsUsable()) return;
    // Binds only the player's press; SetOn can still switch off the last one.
    const bool mustStay = on && group && !group->allowsNone;
    if (!mustStay) SetOn(!on);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    event.Take();
    if (event.button == MouseButton::LEFT) Press();
}

}  // namespace zandrel
