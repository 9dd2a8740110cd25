#pragma once

#include <string>

namespace zandrel {

class GameManager;

/// Exactly which game this is.
std::string DescribeVersion(GameManager& hub);

/// What the game stands on, and which one it is.
void ShowCredits(GameManager& hub);

}  // namespace zandrel
