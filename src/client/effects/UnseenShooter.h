#pragma once

#include <optional>
#include <string>

namespace zandrel {

class GameManager;
class PlayerHandler;

/// Whoever shoots within the player's sight should be seen. If somebody isn't, this tells of the shot and of all that
/// could explain it: a fault of ours, or a changed program. Nothing for bots and for who may be hidden.
std::optional<std::string> DescribeUnseenShooter(const GameManager& gameManager, const PlayerHandler& shooter,
                                                 const std::string& shot);

}  // namespace zandrel
