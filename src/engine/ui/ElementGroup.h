#pragma once

#include "engine/ui/Element.h"

namespace zandrel {

/// Fades or switches off everything on its object and below.
class ElementGroup final : public Element {
public:
    /// At 0 nothing is there to be touched, either.
    float alpha = 1;
    /// Controls are greyed and do not react when false.
    bool interactable = true;
    /// Otherwise fingers and the mouse reach what lies behind.
    bool catchesPointer = true;

    void Surround(Surroundings& around) const override {
        around.alpha *= alpha;
        around.usable = around.usable && interactable;
        around.catchesPointer = around.catchesPointer && catchesPointer;
    }
};

}  // namespace zandrel
