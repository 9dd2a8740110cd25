/*
 * Builds a queue of steps, each the list of events for one frame, and hands them to an Input one
 * at a time. The building methods return the script, so that calls can be chained. Step has to run
 * before the Take of the Input for its events to count in that frame.
 */
#include "engine/input/InputScript.h"

#include <algorithm>

namespace zandrel {

using Kind = InputEvent::Kind;

InputScript& InputScript::Add(std::vector<InputEvent> events) {
    steps.push_back(std::move(events));
    return *this;
}

InputScript& InputScript::Tap(Vector2 place, int finger) {
    Add({{.kind = Kind::FINGER_DOWN, .position = place, .finger = finger}});
    return Add({{.kind = Kind::FINGER_UP, .position = place, .finger = finger}});
}

// With 5 frames this makes eight steps: down, five moves, a rest and up.
InputScript& InputScript::Drag(Vector2 from, Vector2 to, int frames, int finger) {
    Add({{.kind = Kind::FINGER_DOWN, .position = from, .finger = finger}});
    for (int frame = 1; frame <= frames; ++frame) {
        // From 0 to 100 in 5 frames the places are 20, 40, 60, 80 and 100. With 0 frames the loop
        // is skipped, so nothing is divided by zero.
        const Vector2 place = from + (to - from) * (static_cast<float>(frame) / static_cast<float>(frames));
        Add({{.kind = Kind::FINGER_MOVE, .position = place, .finger = finger}});
    }
    // In this frame the touch becomes STATIONARY with no delta.
    Wait(1);
    return Add({{.kind = Kind::FINGER_UP, .position = to, .finger = finger}});
}

InputScript& InputScript::Click(Vector2 place, MouseButton button) {
    Add({{.kind = Kind::MOUSE_DOWN, .position = place, .button = button}});
    return Add({{.kind = Kind::MOUSE_UP, .position = place, .button = button}});
}

InputScript& InputScript::MoveMouse(Vector2 place) {
    return Add({{.kind = Kind::MOUSE_MOVE, .position = place}});
}

InputScript& InputScript::Scroll(Vector2 notches) {
    return Add({{.kind = Kind::SCROLL, .position = notches}});
}

InputScript& InputScript::Press(std::initializer_list<Key> keys) {
    std::vector<InputEvent> down;
    std::vector<InputEvent> up;
    for (const Key key : keys) {
        down.push_back({.kind = Kind::KEY_DOWN, .key = key});
        up.push_back({.kind = Kind::KEY_UP, .key = key});
    }
    // The last key down is the first up: Shift and A are released as A, then Shift.
    std::reverse(up.begin(), up.end());
    Add(std::move(down));
    return Add(std::move(up));
}

// Sends the text alone; no key goes down for it.
InputScript& InputScript::Type(std::string_view text) {
    return Add({{.kind = Kind::TEXT, .text = std::string(text)}});
}

InputScript& InputScript::Wait(int frames) {
    // An empty step still takes up its frame.
    for (int frame = 0; frame < frames; ++frame)
        Add({});
    return *this;
}

void InputScript::Step() {
    if (steps.empty()) return;
    for (InputEvent& event : steps.front())
        input.Add(std::move(event));
    steps.pop_front();
}

}  // namespace zandrel
