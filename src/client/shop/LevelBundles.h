#pragma once

#include "accounts/Eventuals.h"

namespace zandrel {

class GameManager;

/// Bundles that a new level has opened, shown on arrival in the lobby: after certain matches, and once in each run to
/// who has been here before.
EventualPointer StartCheckForMetaLevelBundle(GameManager& hub);

}  // namespace zandrel
