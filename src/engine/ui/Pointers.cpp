/*
 * Turns a frame's touches, mouse moves, buttons and wheel into calls on the listeners of the
 * objects beneath. Update follows the touches first and the mouse afterwards, keeping a Pointer
 * per finger and button from one frame to the next. Press remembers the target and who heard of
 * it; MoveTo, Hover and Drag keep that record current, and Release ends it with the drop, the up
 * and the click. Raise climbs from an object through its parents until the event is taken, while
 * Tell calls a given chain without stopping.
 */
#include "engine/ui/Pointers.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DragListener.h"
#include "engine/ui/Interface.h"
#include "engine/ui/PointerListener.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

bool IsWithin(const SceneObject* object, const SceneObject& other) {
    return object && (object == &other || object->IsBelow(other));
}

}  // namespace

void Pointers::Update() {
    // A finger that was lifted stays until the next update, so IsOver still answers for it in the
    // frame where it left.
    std::erase_if(pointers, [](const Pointer& pointer) { return pointer.gone; });
    lostWindow = false;
    for (const InputEvent& event : scene.input.Events()) {
        using Kind = InputEvent::Kind;
        if (event.kind == Kind::RELEASE_ALL) lostWindow = true;
        // The last of these events in the frame decides whether the mouse or a finger is in use.
        if (event.kind == Kind::MOUSE_MOVE || event.kind == Kind::MOUSE_DOWN) mouseIsUsed = true;
        if (event.kind == Kind::FINGER_DOWN) mouseIsUsed = false;
    }
    for (const Touch& touch : scene.input.Touches())
        FollowTouch(touch);
    FollowMouse();
}

bool Pointers::IsOver(int finger) const {
    return std::any_of(pointers.begin(), pointers.end(),
                       [&](const Pointer& pointer) { return pointer.finger == finger && pointer.isOver; });
}

Pointers::Pointer& Pointers::Find(int finger, MouseButton button) {
    const auto known = std::find_if(pointers.begin(), pointers.end(), [&](const Pointer& pointer) {
        return pointer.finger == finger && pointer.button == button;
    });
    // A deque keeps references to its elements valid while others are added at its end.
    return known == pointers.end() ? pointers.emplace_back(Pointer{finger, button}) : *known;
}

SceneObject* Pointers::ObjectUnder(const Pointer& pointer) const {
    const bool isMouse = pointer.finger == Touch::MOUSE;
    return isMouse ? interface.ObjectAt(pointer.position) : interface.ObjectUnderFinger(pointer.position);
}

void Pointers::FollowTouch(const Touch& touch) {
    Pointer& pointer = Find(touch.finger, MouseButton::LEFT);
    if (touch.phase == TouchPhase::BEGAN) {
        // The finger may have moved on within the same frame; what it pressed is looked up where
        // it went down.
        pointer.position = touch.start;
        Press(pointer);
    }
    MoveTo(pointer, touch.position);
    if (!touch.HasEnded()) return Hold(pointer);
    Release(pointer, touch.phase == TouchPhase::CANCELLED);
    // The mouse stays over things after its button is up, but a lifted finger leaves all that it
    // was over.
    if (touch.finger == Touch::MOUSE) return;
    Hover(pointer, nullptr);
    pointer.gone = true;
}

void Pointers::FollowMouse() {
    const Input& input = scene.input;
    // While the mouse has a touch, FollowTouch has already moved this pointer.
    if (!input.FindTouch(Touch::MOUSE)) {
        Pointer& pointer = Find(Touch::MOUSE, MouseButton::LEFT);
        if (mouseIsUsed) {
            MoveTo(pointer, input.MousePosition());
        } else {
            Hover(pointer, nullptr);
            pointer.isOver = false;
        }
    }
    for (const MouseButton button : {MouseButton::RIGHT, MouseButton::MIDDLE}) {
        Pointer& pointer = Find(Touch::MOUSE, button);
        if (input.WentDown(button)) {
            pointer.position = input.MousePosition();
            Press(pointer);
        }
        // MoveTo sets it again for a held button. Mere hovering is answered for by the left
        // button's pointer alone.
        pointer.isOver = false;  // unless it is held
        if (!pointer.down) continue;
        MoveTo(pointer, input.MousePosition());
        // A button let go by RELEASE_ALL counts as cancelled: neither drop nor click follows.
        if (input.WentUp(button)) Release(pointer, lostWindow);
    }
    if (input.Scrolled() == Vector2()) return;
    // A passing pointer that is not kept in the list, so the wheel changes nothing about hovering
    // or a press.
    Pointer pointer{Touch::MOUSE, MouseButton::LEFT, input.MousePosition(), input.MousePosition()};
    SceneObject* target = interface.ObjectAt(pointer.position);
    pointer.target = target;
    PointerEvent event = EventOf(pointer);
    event.scrolled = input.Scrolled();
    Raise(target, &PointerListener::OnScroll, event);
}

bool Pointers::IsSteady(const Pointer& pointer) const {
    // At 320 pixels an inch, up to 32 pixels from the start still count as steady.
    return Distance(pointer.start, pointer.position) <= STEADY * scene.screen.pixelsPerInch;
}

void Pointers::MoveTo(Pointer& pointer, Vector2 position) {
    pointer.delta = position - pointer.position;
    pointer.position = position;
    // A finger that hardly moves stays on what it pressed, though that may sink away below its edge.
    const bool isSteady = pointer.down && !pointer.moved && pointer.over && IsSteady(pointer);
    // Looked up anew in each frame, since the interface may move under a resting pointer.
    SceneObject* now = isSteady ? pointer.over.Get() : ObjectUnder(pointer);
    pointer.isOver = now != nullptr;
    Hover(pointer, now);
    if (pointer.down && pointer.delta != Vector2() && pointer.button == MouseButton::LEFT) Drag(pointer);
}

void Pointers::Press(Pointer& pointer) {
    SceneObject* target = ObjectUnder(pointer);
    pointer.start = pointer.position;
    pointer.delta = {};
    pointer.startTime = scene.time.realNow;
    pointer.target = target;
    pointer.down = true;
    pointer.moved = false;
    pointer.canClick = true;
    pointer.canHold = true;
    // Comes before the press is told, so an element hears that it is entered before it hears
    // OnPointerDown.
    Hover(pointer, target);
    // A finger may only be about to scroll; it chooses when it leaves.
    if (pointer.finger == Touch::MOUSE) Focus(pointer);
    PointerEvent event = EventOf(pointer);
    if (pointer.button == MouseButton::LEFT) Raise(target, &DragListener::OnTouch, event);
    // Whoever takes the touch as a drag listener must not keep OnPointerDown from the others.
    event.taken = false;
    pointer.pressed = Raise(target, &PointerListener::OnPointerDown, event);
}

void Pointers::Release(Pointer& pointer, bool cancelled) {
    if (!pointer.down) return;
    pointer.down = false;
    PointerEvent event = EventOf(pointer);
    if (!pointer.dragged.empty()) {
        // Emptied before anyone is told, so the pointer no longer counts them as dragged while
        // they react.
        const Chain dragged = std::exchange(pointer.dragged, {});
        Tell(dragged, &DragListener::OnDragEnd, event);
        // Let go over the dragged object itself or something below it, nothing is dropped. The
        // front is the lowest object that heard of the drag.
        const bool isElsewhere = dragged.front() && !IsWithin(pointer.over.Get(), *dragged.front());
        // A fresh event, because a listener of OnDragEnd may have taken the other one, and Raise
        // would then stop at once.
        PointerEvent dropping = EventOf(pointer);
        if (!cancelled && isElsewhere) Raise(pointer.over.Get(), &PointerListener::OnDrop, dropping);
    }
    Tell(std::exchange(pointer.pressed, {}), &PointerListener::OnPointerUp, event);
    if (cancelled || !pointer.canClick) return;
    if (pointer.finger != Touch::MOUSE) Focus(pointer);
    Click(pointer);
}

// Pressed on one part of a button and let go on another, it is still the button that was clicked.
void Pointers::Click(Pointer& pointer) {
    // Climbs from what was pressed to the first object that also contains what lies under the
    // pointer now. Pressed on a label and let go on the icon beside it, their common button is
    // clicked. Without a common parent it ends at null, and nobody hears of it.
    SceneObject* clicked = pointer.target.Get();
    while (clicked && !IsWithin(pointer.over.Get(), *clicked))
        clicked = clicked->Parent();
    if (IsMeantForThingBefore(pointer, clicked)) return;
    PointerEvent event = EventOf(pointer);
    const Chain heard = Raise(clicked, &PointerListener::OnPointerClick, event);
    // Taken means that someone has heard, so the chain is not empty; its last object is the one
    // that took the click.
    if (event.taken) lastClick = {heard.back(), pointer.position, scene.time.realNow};
}

/// Whoever clicks twice does not use what the first click has brought there.
bool Pointers::IsMeantForThingBefore(const Pointer& pointer, const SceneObject* clicked) const {
    const bool isSecond = scene.time.realNow - lastClick.time < DOUBLE_CLICK &&
                          Distance(lastClick.position, pointer.position) <= STEADY * scene.screen.pixelsPerInch;
    // A second click counts only within whoever took the first. If the first closed a window, the
    // second does not reach what lay behind it. The first click of all is no second one, as
    // lastClick begins at minus DOUBLE_CLICK.
    return isSecond && !(lastClick.taker && IsWithin(clicked, *lastClick.taker));
}

void Pointers::Hover(Pointer& pointer, SceneObject* now) {
    if (pointer.over == now) return;
    // The other buttons share the mouse's place; if they told of it too, elements would be entered
    // and left several times.
    if (pointer.button != MouseButton::LEFT) {
        pointer.over = now;
        return;
    }
    const Chain left = ChainOf(pointer.over.Get());
    const Chain entered = ChainOf(now);
    SceneObject* before = pointer.over.Get();
    pointer.over = now;
    PointerEvent event = EventOf(pointer);
    for (const Ref<SceneObject>& object : left) {
        // Objects that contain both the old and the new place hear nothing. From one button to its
        // neighbour in a panel, the first is left and the second entered, but the panel stays
        // entered.
        if (object && !IsWithin(now, *object)) Tell({object}, &PointerListener::OnPointerExit, event);
    }
    for (const Ref<SceneObject>& object : entered) {
        if (object && !IsWithin(before, *object)) Tell({object}, &PointerListener::OnPointerEnter, event);
    }
}

void Pointers::Drag(Pointer& pointer) {
    if (!pointer.moved) {
        // Until the pointer has strayed far enough, no drag begins, and the press can still become
        // a click or a long press.
        if (IsSteady(pointer)) return;
        pointer.moved = true;
        return BeginDrag(pointer);
    }
    PointerEvent event = EventOf(pointer);
    Tell(pointer.dragged, &DragListener::OnDrag, event);
}

void Pointers::BeginDrag(Pointer& pointer) {
    PointerEvent event = EventOf(pointer);
    // Holds everyone who heard, not just the one that took it. A list that declines the direction
    // still gets OnDrag and has to ignore it.
    pointer.dragged = Raise(pointer.target.Get(), &DragListener::OnDragBegin, event);
    // With nobody to follow the drag, the press goes on, and letting go may still click.
    if (pointer.dragged.empty()) return;
    pointer.canClick = false;
    // What is not dragged itself, such as a button in a list, is no longer pressed.
    const auto isDragged = [&](const Ref<SceneObject>& object) {
        return std::find(pointer.dragged.begin(), pointer.dragged.end(), object) != pointer.dragged.end();
    };
    Chain left;
    std::copy_if(pointer.pressed.begin(), pointer.pressed.end(), std::back_inserter(left), std::not_fn(isDragged));
    // They hear of the end now, so Release must not tell them a second time.
    std::erase_if(pointer.pressed, std::not_fn(isDragged));
    Tell(left, &PointerListener::OnPointerUp, event);
}

void Pointers::Hold(Pointer& pointer) {
    if (!pointer.down || !pointer.canHold || scene.time.realNow - pointer.startTime < LONG_PRESS) return;
    // Cleared before the check for movement: each press gets one chance at most, even if nobody
    // takes it.
    pointer.canHold = false;
    if (pointer.moved) return;
    PointerEvent event = EventOf(pointer);
    Raise(pointer.target.Get(), &PointerListener::OnLongPress, event);
    if (event.taken) pointer.canClick = false;
}

/// Only what is written into gets it: keys would use another control again that was merely clicked. What cannot be used
/// takes it from nobody.
void Pointers::Focus(const Pointer& pointer) {
    const SceneObject* target = pointer.target.Get();
    auto* control = target ? target->FindInParents<Control>() : nullptr;
    if (IsMeantForThingBefore(pointer, target) || (control && !control->IsUsable())) return;
    // Null when the target is no text field or there is no target, so pressing beside a field
    // takes the focus from it.
    interface.SetFocus(dynamic_cast<TextField*>(control));
}

Pointers::Chain Pointers::ChainOf(SceneObject* from) {
    Chain chain;
    for (SceneObject* object = from; object; object = object->Parent())
        chain.emplace_back(object);
    return chain;
}

PointerEvent Pointers::EventOf(const Pointer& pointer) const {
    PointerEvent event{pointer.finger, pointer.button, pointer.position, pointer.start, pointer.delta};
    // What was pressed comes first, so a drag keeps its target wherever the pointer goes.
    event.target = pointer.target ? pointer.target.Get() : pointer.over.Get();
    const Canvas* canvas = event.target ? CanvasOf(*event.target) : nullptr;
    if (canvas) {
        event.world = canvas->ScreenToWorld(event.position);
        event.worldStart = canvas->ScreenToWorld(event.start);
    }
    return event;
}

template <class Listener>
Pointers::Chain Pointers::Raise(SceneObject* from, void (Listener::*callback)(PointerEvent&),
                                PointerEvent& event) const {
    Chain heard;
    // The whole chain is built before the first call, so a listener that moves objects about does
    // not change who comes next.
    for (const Ref<SceneObject>& object : ChainOf(from)) {
        if (event.taken) break;
        if (Tell({object}, callback, event)) heard.push_back(object);
    }
    return heard;
}

template <class Listener>
bool Pointers::Tell(const Chain& chain, void (Listener::*callback)(PointerEvent&), PointerEvent& event) const {
    bool heard = false;
    for (const Ref<SceneObject>& each : chain) {
        // A listener may destroy it, but its memory lasts until the end of the frame.
        const SceneObject* object = each.Get();
        // Asked anew for each object, because a listener before it may have switched it off.
        if (!object || !object->IsActiveInHierarchy()) continue;
        // All listeners of one object hear the event, even after one of them took it; Raise looks
        // at that only between objects.
        for (Listener* listener : object->template FindEnabled<Listener>()) {
            heard = true;
            Guard(scene.logger, object->name, [&] { (listener->*callback)(event); });
        }
    }
    return heard;
}

}  // namespace zandrel
