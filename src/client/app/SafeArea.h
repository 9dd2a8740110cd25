#pragma once

#include "core/Signal.h"
#include "engine/ui/Element.h"

namespace zandrel {

class ScreenManager;

/// Keeps its rectangle inside the part of the screen that no camera and no round corner covers.
class SafeArea final : public Element {
public:
    explicit SafeArea(ScreenManager& screenManager) : screen(screenManager) {}

    void OnEnabled() override;
    void OnDisabled() override { changes.End(); }

private:
    ScreenManager& screen;
    Subscription changes;
};

}  // namespace zandrel
