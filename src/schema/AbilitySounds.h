#pragma once

#include <string_view>

#include "schema/Types.h"

namespace zandrel {

/// The clip below content/sounds/abilities that is heard when somebody uses it; empty for none.
std::string_view ClipOf(AbilityType ability);

}  // namespace zandrel
