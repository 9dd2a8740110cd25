/*
 * Keeps its members in the order of joining and switches the others off when one goes on.
 */
#include "engine/ui/ToggleGroup.h"

#include <algorithm>

#include "engine/ui/Toggle.h"

namespace zandrel {

std::vector<Toggle*> ToggleGroup::Toggles() const {
    std::vector<Toggle*> active;
    std::copy_if(members.begin(), members.end(), std::back_inserter(active),
                 [](const Toggle* toggle) { return toggle->IsActive(); });
    return active;
}

Toggle* ToggleGroup::FirstOn() const {
    const auto first = std::find_if(members.begin(), members.end(),
                                    [](const Toggle* toggle) { return toggle->IsActive() && toggle->IsOn(); });
    return first == members.end() ? nullptr : *first;
}

void ToggleGroup::SwitchAllOff() {
    // Goes through a copy, since a listener may make a toggle join or leave. Inactive members go
    // off too.
    for (Toggle* toggle : std::vector<Toggle*>(members))
        toggle->SetOn(false);
}

void ToggleGroup::Register(Toggle& toggle) {
    members.push_back(&toggle);
}

void ToggleGroup::Unregister(Toggle& toggle) {
    std::erase(members, &toggle);
}

// This does not call itself again through the others, because a toggle notifies its group only
// when it goes on.
void ToggleGroup::NotifyOn(Toggle& toggle, bool tells) {
    for (Toggle* other : std::vector<Toggle*>(members)) {
        if (other == &toggle) continue;
        tells ? other->SetOn(false) : other->SetOnSilently(false);
    }
}

}  // namespace zandrel
