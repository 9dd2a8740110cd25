#pragma once

#include <deque>
#include <initializer_list>
#include <string_view>
#include <vector>

#include "engine/input/Input.h"

namespace zandrel {

/// Plays what a player would do, one step for each frame. Places are pixels of the screen.
class InputScript {
public:
    explicit InputScript(Input& played) : input(played) {}

    InputScript& Tap(Vector2 place, int finger = 0);
    /// In so many frames from one place to the other. The finger rests there for a frame before it leaves.
    InputScript& Drag(Vector2 from, Vector2 to, int frames = 5, int finger = 0);
    InputScript& Click(Vector2 place, MouseButton button = MouseButton::LEFT);
    InputScript& MoveMouse(Vector2 place);
    InputScript& Scroll(Vector2 notches);
    /// All down together, then up again.
    InputScript& Press(std::initializer_list<Key> keys);
    InputScript& Press(Key key) { return Press({key}); }
    InputScript& Type(std::string_view text);
    InputScript& Wait(int frames);

    /// Hands the next step to the input. Called before each frame.
    void Step();
    bool IsDone() const { return steps.empty(); }

private:
    InputScript& Add(std::vector<InputEvent> events);

    Input& input;
    std::deque<std::vector<InputEvent>> steps;
};

}  // namespace zandrel
