#pragma once

#include "engine/ui/Style.h"

namespace zandrel {

/// Behind the signs at the top of a match. Fighters pass below them, and their names must not run through the words.
inline constexpr Color SIGN_GROUND = style::EDGE.WithAlpha(0.92F);

}  // namespace zandrel
