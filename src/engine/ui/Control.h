#pragma once

#include "core/Ref.h"
#include "engine/draw/Color.h"
#include "engine/ui/Element.h"
#include "engine/ui/PointerListener.h"

namespace zandrel {

class Graphic;
class Interface;

/// An element that the player uses: a button, a slider and the like. It can have the focus.
class Control : public Element, public PointerListener {
public:
    enum class State {
        NORMAL,
        HIGHLIGHTED,  // the mouse is over it
        PRESSED,
        FOCUSED,  // a key has moved the focus here
        DISABLED,
    };
    /// How it shows its state.
    enum class Reaction {
        TINT,       // its graphic is tinted
        ANIMATION,  // the animator of its object gets the trigger "Normal", "Highlighted", "Pressed", "Selected" or
                    // "Disabled"
        NONE,
    };

    Control();
    ~Control() override;

    /// Greyed and without reaction when false.
    bool interactable = true;
    Reaction reaction = Reaction::TINT;
    /// What shows the state; from the start, the graphic of its own object.
    Ref<Graphic> graphic;

    /// Active, interactable, and not within a group that is switched off.
    bool IsUsable() const;
    bool HasFocus() const;
    State GetState() const;

    /// What Enter does to it.
    virtual void Press() {}
    /// Gets what is typed while it has the focus. False when that means nothing here and may move the focus.
    virtual bool TakeKey(const InputEvent&) { return false; }
    virtual void OnFocused() {}
    virtual void OnUnfocused() {}
    /// Once a frame, when everything has its final place and size.
    virtual void OnLaidOut() {}

    void Surround(Surroundings& around) const override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnDisabled() override;

protected:
    Interface& interface;

private:
    friend class Interface;

    /// Once a frame.
    void ShowState();

    State shown = State::NORMAL;
    bool hovered = false;
    bool pressed = false;
};

}  // namespace zandrel
