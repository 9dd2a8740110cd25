#pragma once

namespace zandrel {

class GameManager;

/// What the game stands on, and exactly which game this is.
void ShowCredits(GameManager& hub);

}  // namespace zandrel
