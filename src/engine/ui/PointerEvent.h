#pragma once

#include "engine/input/InputEvent.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class SceneObject;

/// Something that a finger or the mouse does to the interface. It rises from the topmost element to those that this
/// lies below, until one of them takes it.
struct PointerEvent {
    int finger = 0;  // `Touch::MOUSE` for the mouse
    MouseButton button = MouseButton::LEFT;
    // Pixels of the screen.
    Vector2 position;
    Vector2 start;
    Vector2 delta;  // since the last event of its kind
    /// The same places in the world, as the canvas shows it.
    Vector2 world;
    Vector2 worldStart;
    /// What lies topmost there.
    SceneObject* target = nullptr;
    /// Of the wheel, in notches.
    Vector2 scrolled;

    /// Those above do not hear of it.
    void Take() { taken = true; }
    bool taken = false;
};

}  // namespace zandrel
