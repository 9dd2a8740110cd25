#pragma once

namespace zandrel {

class GameManager;

/// Keeps the map of a match on this machine as it stands now.
void KeepMap(const GameManager& hub);
/// Practice on the map that was kept.
void PlayKeptMap(GameManager& hub);

}  // namespace zandrel
