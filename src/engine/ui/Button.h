#pragma once

#include "core/Signal.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Control.h"

namespace zandrel {

class Button final : public Control {
public:
    Signal<> Clicked;
    /// Once it is held for half a second. With listeners here, no click follows.
    Signal<> Held;
    /// Does not wait until the finger leaves.
    bool clicksAtOnce = false;

    /// As if the player had done it; nothing while the button cannot be used.
    void Click();
    void Press() override { Click(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnLongPress(PointerEvent& event) override;
    void OnLaidOut() override;

private:
    /// 1 is all the way down.
    void Sink(float depth);

    bool isDown = false;
    float depth = 0;
    Vector2 restingScale;
    Tween sinking;
};

}  // namespace zandrel
