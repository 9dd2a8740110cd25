#pragma once

#include <functional>

namespace zandrel {

class GameManager;

/// For what is only open to players with a name: whoever has none chooses one first.
void WithNickname(GameManager& hub, std::function<void()> action);
/// The same for what is done with other people: the age is asked, too, unless it is known.
void WithNicknameAfterAge(GameManager& hub, std::function<void()> action);

}  // namespace zandrel
