#pragma once

#include <deque>
#include <vector>

#include "core/Ref.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/PointerEvent.h"

namespace zandrel {

class Interface;
class Scene;
struct Touch;

/// Turns the fingers and the mouse of a scene into events of the elements that they touch.
class Pointers {
public:
    /// In seconds.
    static constexpr double LONG_PRESS = 0.5;
    /// How far a finger may stray for a click, in inches.
    static constexpr float STEADY = 0.1F;
    /// Two clicks at one place within so many seconds mean the same thing.
    static constexpr double DOUBLE_CLICK = 0.3;

    Pointers(Scene& shown, Interface& owner) : scene(shown), interface(owner) {}

    /// Once a frame, when its input is known.
    void Update();

    /// Whether there is a part of the interface under it in this frame.
    bool IsOver(int finger) const;

private:
    using Chain = std::vector<Ref<SceneObject>>;

    /// A finger, or a button of the mouse.
    struct Pointer {
        int finger;
        MouseButton button;
        Vector2 position{};
        Vector2 start{};
        Vector2 delta{};
        double startTime = 0;
        Ref<SceneObject> over{};    // what lies topmost now
        Ref<SceneObject> target{};  // what lay topmost when it went down
        Chain pressed{};            // who heard of that
        Chain dragged{};            // who follows it
        bool isOver = false;        // something in this frame
        bool down = false;
        bool gone = false;
        bool moved = false;  // too far for a click
        bool canClick = false;
        bool canHold = false;  // for a long press
    };

    struct TakenClick {
        Ref<SceneObject> taker;
        Vector2 position;
        double time = -DOUBLE_CLICK;
    };

    Pointer& Find(int finger, MouseButton button);
    SceneObject* ObjectUnder(const Pointer& pointer) const;
    void FollowTouch(const Touch& touch);
    void FollowMouse();

    bool IsSteady(const Pointer& pointer) const;
    void MoveTo(Pointer& pointer, Vector2 position);
    void Press(Pointer& pointer);
    void Release(Pointer& pointer, bool cancelled);
    void Hover(Pointer& pointer, SceneObject* now);
    void Drag(Pointer& pointer);
    void BeginDrag(Pointer& pointer);
    void Hold(Pointer& pointer);
    void Click(Pointer& pointer);
    bool IsMeantForThingBefore(const Pointer& pointer, const SceneObject* clicked) const;
    void Focus(const Pointer& pointer);

    static Chain ChainOf(SceneObject* from);
    PointerEvent EventOf(const Pointer& pointer) const;
    /// From an object upwards until one takes the event. Gives back those that have a listener.
    template <class Listener>
    Chain Raise(SceneObject* from, void (Listener::*callback)(PointerEvent&), PointerEvent& event) const;
    /// All of them. False when none has a listener.
    template <class Listener>
    bool Tell(const Chain& chain, void (Listener::*callback)(PointerEvent&), PointerEvent& event) const;

    Scene& scene;
    Interface& interface;
    std::deque<Pointer> pointers;
    TakenClick lastClick;
    bool lostWindow = false;   // in this frame: what was let go was not clicked
    bool mouseIsUsed = false;  // otherwise the mouse stands where a finger was last
};

}  // namespace zandrel
