#pragma once

#include <functional>

namespace zandrel {

class GameManager;

/// For what is only open to players with a name: whoever has none chooses one first. Before that the age is asked,
/// unless it is known, since some of what people do together is not for children. Who has a name and does not say how
/// old they are goes on all the same, and is asked again the next time.
void WithNickname(GameManager& hub, std::function<void()> action);

/// Asks for the age, unless it is known, and goes on with whether it is.
void WithAge(GameManager& hub, std::function<void(bool isKnown)> action);

}  // namespace zandrel
