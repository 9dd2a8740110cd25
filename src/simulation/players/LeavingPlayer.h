#pragma once

namespace zandrel {

class PlayerComponent;

/// Reports what the match was worth to a player who goes, and leaves its gold behind. To be called while the player
/// still belongs to its team.
void ReportLeavingPlayer(PlayerComponent& player);

}  // namespace zandrel
