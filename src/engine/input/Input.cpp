/*
 * Turns a queue of events into what is held, went down and went up in one frame. Take drives it
 * all: it clears what counts for a single frame, applies the waiting events in their order until
 * one has to wait, and then works out the named buttons from keys and mouse buttons. The left
 * mouse button also makes a touch, and the first finger also moves the mouse and presses that
 * button. An added event changes nothing before the next Take.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

namespace zandrel {

using Kind = InputEvent::Kind;

// The pointer leads into the list of touches, so it must not be kept beyond the next Take.
const Touch* Input::FindTouch(int finger) const {
    const auto place = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.finger == finger; });
    return place == touches.end() ? nullptr : &*place;
}

void Input::Take(double realTime) {
    keys.BeginFrame();
    buttons.BeginFrame();
    scrolled = {};
    events.clear();
    // An ended touch stays in the list for the rest of its last frame, so that readers can see the
    // end, and goes here.
    std::erase_if(touches, [](const Touch& touch) { return touch.HasEnded(); });
    for (Touch& touch : touches) {
        touch.phase = TouchPhase::STATIONARY;
        touch.delta = {};
    }

    // What follows an event that has to wait comes after it, whatever it is.
    std::size_t taken = 0;
    // The first waiting event is never held back: by now no touch is new or ended and the list of
    // events is empty. So the queue moves on in each frame.
    while (taken < waiting.size() && !MustWait(waiting[taken])) {
        // The event is listed before the next one is tested, as MustWait looks there for keys that
        // went down.
        events.push_back(std::move(waiting[taken++]));
        Apply(events.back(), realTime);
    }
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(taken));
    // Comes last, since it reads what the events have just done to keys and mouse buttons.
    for (NamedButton& button : named)
        FollowSources(button);
}

// --- Buttons with a name ---------------------------------------------------------------------------------------------

const Input::NamedButton& Input::Find(std::string_view button) const {
    const auto place =
        std::find_if(named.begin(), named.end(), [&](const auto& other) { return other.name == button; });
    if (place == named.end()) throw std::invalid_argument("There is no button '" + std::string(button) + "'");
    return *place;
}

bool Input::IsFedBy(std::string_view button, Key key) const {
    const std::vector<Key>& keysOfIt = Find(button).keys;
    return std::find(keysOfIt.begin(), keysOfIt.end(), key) != keysOfIt.end();
}

// A button that is replaced counts as not held until the next Take, even if one of its new keys is
// down.
void Input::Feed(std::string_view button, std::vector<Key> byKeys, std::vector<MouseButton> byMouse) {
    std::erase_if(named, [&](const NamedButton& other) { return other.name == button; });
    named.push_back({std::string(button), std::move(byKeys), std::move(byMouse)});
}

// A second key that is pressed while the first is held changes nothing.
void Input::FollowSources(NamedButton& button) const {
    const bool wasHeld = button.held;
    button.held = button.down = button.up = false;
    const auto follow = [&button](const auto& sources, const auto& source) {
        button.held = button.held || sources.held[Place(source)];
        button.down = button.down || sources.down[Place(source)];
        button.up = button.up || sources.up[Place(source)];
    };
    for (const Key key : button.keys)
        follow(keys, key);
    for (const MouseButton source : button.mouse)
        follow(buttons, source);
    // While Return is held, Keypad Enter doesn't make "Submit" go down again, and letting go of
    // one doesn't make it go up before the other is released, too.
    button.down = button.down && !wasHeld;
    button.up = button.up && !button.held;
}

// A finger that touches the screen and leaves it within one frame is seen to do so in two, and so is one that comes
// back at once. What was held when a key went down is still held in its frame.
bool Input::MustWait(const InputEvent& event) const {
    constexpr Key HELD_ALONG[] = {Key::LEFT_SHIFT, Key::RIGHT_SHIFT, Key::LEFT_CONTROL, Key::RIGHT_CONTROL};
    // With Shift down, A down and Shift up in one frame, the last one waits, so that A is seen
    // together with Shift.
    if (event.kind == Kind::KEY_UP && std::ranges::find(HELD_ALONG, event.key) != std::end(HELD_ALONG)) {
        return std::ranges::any_of(events, [](const InputEvent& each) { return each.kind == Kind::KEY_DOWN; });
    }
    const bool isMouse = event.kind == Kind::MOUSE_DOWN || event.kind == Kind::MOUSE_UP;
    // The other buttons make no touch. Their click within one frame shows as down and up at once.
    if (isMouse && event.button != MouseButton::LEFT) return false;
    const Touch* touch = FindTouch(isMouse ? Touch::MOUSE : event.finger);
    if (!touch) return false;
    // The touch has to be seen as BEGAN for a frame; the next Take makes it STATIONARY, and then
    // the end gets through.
    if (event.kind == Kind::FINGER_UP || event.kind == Kind::MOUSE_UP) return touch->phase == TouchPhase::BEGAN;
    // The ended touch is still in the list, and BeginTouch would ignore a finger that it finds
    // there.
    return (event.kind == Kind::FINGER_DOWN || event.kind == Kind::MOUSE_DOWN) && touch->HasEnded();
}

void Input::Apply(const InputEvent& event, double realTime) {
    switch (event.kind) {
        case Kind::FINGER_DOWN:
        case Kind::FINGER_MOVE:
        case Kind::FINGER_UP:
        case Kind::FINGER_CANCEL:
            return ApplyFinger(event, realTime);
        case Kind::MOUSE_MOVE:
        case Kind::MOUSE_DOWN:
        case Kind::MOUSE_UP:
            return ApplyMouse(event, realTime);
        case Kind::SCROLL:
            scrolled += event.position;
            break;
        case Kind::KEY_DOWN:
            // Place 0 also stands for key numbers from 512 on, which must not count as a held key.
            // A key that repeats is held already, so Press doesn't report it as going down again.
            if (Place(event.key) != 0) keys.Press(Place(event.key));
            break;
        case Kind::KEY_UP:
            keys.Release(Place(event.key));
            break;
        case Kind::RELEASE_ALL:
            keys.ReleaseAll();
            buttons.ReleaseAll();
            for (Touch& touch : touches) {
                if (!touch.HasEnded()) touch.phase = TouchPhase::CANCELLED;
            }
            break;
        case Kind::TEXT:
        case Kind::COMPOSITION:
            break;
    }
}

void Input::ApplyFinger(const InputEvent& event, double realTime) {
    if (event.kind == Kind::FINGER_DOWN) BeginTouch(event.finger, event.position, realTime);
    // Asked after BeginTouch, or the first finger would not find itself at the front.
    const bool actsAsMouse = !touches.empty() && touches.front().finger == event.finger;
    if (actsAsMouse && event.kind != Kind::FINGER_CANCEL) mouse = event.position;
    if (event.kind != Kind::FINGER_CANCEL) MoveTouch(event.finger, event.position);
    // A further finger presses nothing.
    if (event.kind == Kind::FINGER_DOWN && touches.size() == 1) buttons.Press(Place(MouseButton::LEFT));
    if (event.kind != Kind::FINGER_UP && event.kind != Kind::FINGER_CANCEL) return;
    if (actsAsMouse) buttons.Release(Place(MouseButton::LEFT));
    EndTouch(event.finger, event.kind == Kind::FINGER_UP ? TouchPhase::ENDED : TouchPhase::CANCELLED);
}

void Input::ApplyMouse(const InputEvent& event, double realTime) {
    const bool actsAsFinger = event.button == MouseButton::LEFT;
    mouse = event.position;
    if (event.kind == Kind::MOUSE_DOWN) {
        buttons.Press(Place(event.button));
        if (actsAsFinger) BeginTouch(Touch::MOUSE, event.position, realTime);
    }
    if (event.kind == Kind::MOUSE_UP) buttons.Release(Place(event.button));
    // The move comes before the end, because an ended touch moves no more. Without a touch it does
    // nothing.
    MoveTouch(Touch::MOUSE, event.position);
    if (event.kind == Kind::MOUSE_UP && actsAsFinger) EndTouch(Touch::MOUSE, TouchPhase::ENDED);
}

void Input::BeginTouch(int finger, Vector2 position, double realTime) {
    // A second down of the same finger keeps the first start and its time.
    if (FindTouch(finger)) return;
    touches.push_back({.finger = finger, .start = position, .position = position, .startTime = realTime});
}

void Input::MoveTouch(int finger, Vector2 position) {
    for (Touch& touch : touches) {
        if (touch.finger != finger || touch.HasEnded() || touch.position == position) continue;
        // Several moves in a frame add up: 3 and then 4 pixels make 7. A touch that is new stays
        // BEGAN although it moves.
        touch.delta += position - touch.position;
        touch.position = position;
        if (touch.phase == TouchPhase::STATIONARY) touch.phase = TouchPhase::MOVED;
    }
}

void Input::EndTouch(int finger, TouchPhase phase) {
    for (Touch& touch : touches) {
        // The first end counts: what RELEASE_ALL has cancelled is not turned into ENDED by a
        // release in the same frame.
        if (touch.finger == finger && !touch.HasEnded()) touch.phase = phase;
    }
}

}  // namespace zandrel
