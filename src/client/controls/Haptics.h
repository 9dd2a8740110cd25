#pragma once

namespace zandrel {

class GameManager;
enum class Haptic;

/// In the player's hand, unless they do not want it.
void Vibrate(const GameManager& hub, Haptic strength);

}  // namespace zandrel
