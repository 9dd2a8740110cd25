#pragma once

#include "core/Signal.h"
#include "engine/ui/Control.h"

namespace zandrel {

class ToggleGroup;

/// On or off.
class Toggle final : public Control {
public:
    ~Toggle() override;

    bool IsOn() const { return on; }
    void SetOn(bool isOn) { Set(isOn, true); }
    /// Nobody is told, except its group.
    void SetOnSilently(bool isOn) { Set(isOn, false); }
    Signal<bool> Changed;

    /// Seen while it is on.
    Ref<Graphic> mark;

    /// None when it stands for itself.
    ToggleGroup* Group() const { return group.Get(); }
    void SetGroup(ToggleGroup* newGroup);

    void Press() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnLaidOut() override;

private:
    void Set(bool isOn, bool tells);

    Ref<ToggleGroup> group;
    bool on = false;
};

}  // namespace zandrel
