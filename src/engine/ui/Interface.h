#pragma once

#include <memory>
#include <vector>

#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/ui/Pointers.h"

namespace zandrel {

class Canvas;
class Control;
class Device;
class Image;
class Scene;

/// What the player does with the interface of a scene: `scene.System<Interface>()`.
class Interface {
public:
    explicit Interface(Scene& owner);
    ~Interface();
    Interface(const Interface&) = delete;
    Interface& operator=(const Interface&) = delete;

    // Fingers and the mouse

    /// Whether the finger touches the interface in this frame; the mouse is `Touch::MOUSE`.
    bool IsOver(int finger) const { return pointers.IsOver(finger); }
    /// What catches the pointer at a point of the screen; none when nothing does.
    SceneObject* ObjectAt(Vector2 screen) const;
    /// The same for a finger, which also reaches the nearest control that is smaller than a fingertip.
    SceneObject* ObjectUnderFinger(Vector2 screen) const;
    /// All that lies there, the topmost first.
    std::vector<SceneObject*> ObjectsAt(Vector2 screen) const;

    /// Lays a canvas over all others that fill the screen.
    void PutInFront(Canvas& canvas);

    // The focus: the control that keys are for

    /// None when no control has it.
    Control* Focus() const { return focus.Get(); }
    void SetFocus(Control* control);
    /// All active controls, in the order of their making.
    std::vector<Control*> Controls() const;
    /// Tab, Shift+Tab and the arrows move the focus, Enter presses what has it, and Escape takes it away. A game that
    /// sees to this itself switches it off. Text fields have their keys in any case.
    bool navigates = true;
    /// Where Tab goes, one after the other; none: to all controls, as they are laid out.
    std::vector<Ref<Control>> tabOrder;

    /// Whose clipboard text fields use. It must outlive the scene.
    Device& GetDevice() const { return *device; }
    void SetDevice(Device& used) { device = &used; }

private:
    friend class Canvas;
    friend class Control;

    void Add(Canvas& canvas) { canvases.insert(canvases.begin(), &canvas); }
    void Remove(Canvas& canvas) { std::erase(canvases, &canvas); }
    void SortCanvases();

    void TakeInput();
    void LayOut();
    /// Moves the focus or uses what has it.
    void Navigate(const InputEvent& event);
    /// Gives it the focus, and scrolls until it is seen.
    void Reveal(Control* next);

    Scene& scene;
    Pointers pointers;
    std::vector<Canvas*> canvases;   // from front to back
    std::vector<Control*> controls;  // in the order of their making
    Ref<Control> focus;
    Ref<Image> ring;  // around a control that a key has given the focus
    std::unique_ptr<Device> ownDevice;
    Device* device;
    Subscription inputTaken;
    Subscription layingOut;
};

}  // namespace zandrel
