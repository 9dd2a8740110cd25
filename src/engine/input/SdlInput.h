#pragma once

#include <optional>
#include <string>

#include "engine/input/InputEvent.h"

union SDL_Event;

namespace zandrel {

struct Screen;

/// What an event of the window means for the game; none when it is no input.
std::optional<InputEvent> TranslateInput(const SDL_Event& event, const Screen& screen);

/// What the player's keyboard has written on it, such as "Z" for W on a French one; otherwise the name of the key.
std::string LabelOfKey(Key key);

}  // namespace zandrel
