#pragma once

#include <functional>

namespace zandrel {

class GameManager;

/// For what is only open to players with a name: whoever has none chooses one first.
void WithNickname(GameManager& hub, std::function<void()> action);

}  // namespace zandrel
