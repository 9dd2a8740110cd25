#pragma once

#include <optional>

#include "engine/input/InputEvent.h"

union SDL_Event;

namespace zandrel {

struct Screen;

/// What an event of the window means for the game; none when it is no input.
std::optional<InputEvent> TranslateInput(const SDL_Event& event, const Screen& screen);

/// Which key the player's keyboard has where an English one has this letter: where W, A, S and D are, fingers walk.
Key KeyAtPlaceOf(Key letter);

}  // namespace zandrel
