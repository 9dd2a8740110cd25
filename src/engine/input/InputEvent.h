#pragma once

#include <string>

#include "engine/input/Key.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

enum class MouseButton { LEFT, RIGHT, MIDDLE };

/// One thing that a player did, or that a test or script does in a player's place.
struct InputEvent {
    enum class Kind {
        FINGER_DOWN,
        FINGER_MOVE,
        FINGER_UP,
        FINGER_CANCEL,
        MOUSE_MOVE,
        MOUSE_DOWN,
        MOUSE_UP,
        SCROLL,
        KEY_DOWN,
        KEY_UP,
        TEXT,         // was typed
        COMPOSITION,  // is being composed with an input method, and replaces what was composed before
        RELEASE_ALL,  // the window lost the focus: nothing is held any more
    };

    Kind kind = Kind::MOUSE_MOVE;
    Vector2
        position{};  // pixels from the bottom left; the distance for SCROLL, in notches, positive to the upper right
    int finger = 0;
    MouseButton button = MouseButton::LEFT;
    Key key = Key::NONE;
    Key letter = Key::NONE;  // what the key writes on the player's keyboard, where that is a key, too
    bool repeated = false;   // the key is merely held long enough to write once more
    std::string text{};
    int caret = 0;  // within a composition, in characters
};

}  // namespace zandrel
