#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace zandrel {

class Toggle;

/// Toggles of which only one is on.
class ToggleGroup : public Component {
public:
    /// Whether the player can switch off the one that is on.
    bool allowsNone = false;

    /// Those that are active, in the order in which they joined.
    std::vector<Toggle*> Toggles() const;
    /// The first one that is on; none when none is.
    Toggle* FirstOn() const;
    void SwitchAllOff();

    /// A toggle joins by `Toggle::SetGroup`.
    virtual void Register(Toggle& toggle);
    virtual void Unregister(Toggle& toggle);
    /// Switches all others off. `tells`: they tell their listeners.
    virtual void NotifyOn(Toggle& toggle, bool tells);

private:
    std::vector<Toggle*> members;
};

}  // namespace zandrel
