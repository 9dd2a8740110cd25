/*
 * Settles the match for a player who goes. The result is sent first, then the carried gold is
 * turned into loot and struck off the leaderboard. ReportLeavingPlayer works out from the game
 * state whether the match is still open, and LeaveGold runs only if it is. Both need the player's
 * handlers and its entry on the board, so they have to run before PlayerComponent::OnDespawn takes
 * that entry away.
 */
#include "simulation/players/LeavingPlayer.h"

#include "core/Rounding.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/match/WinConditions.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

bool IsInPlay(const PlayerComponent& player) {
    return player.sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning();
}

/// Gold that is gone from the match makes nobody its leader. The dead have dropped theirs before.
void LeaveGold(PlayerComponent& player, ZandrelManager& match) {
    SharedGameManager& shared = *match.sharedGameManager;
    if (!shared.ShouldScoresBeGoldCarried()) return;
    const float held =
        player.objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::GOLD, 0);
    // Nothing falls for the dead or while loot cannot be picked up, but the score below is cleared
    // all the same. A share of 2.5 drops 2, one of 3.5 drops 4, and one of 0.5 rounds to 0 and
    // creates no loot.
    const int dropped =
        IsInPlay(player) && match.CanPickupLoot() ? RoundHalfToEven(shared.GoldDroppedWhenDead(held)) : 0;
    if (dropped > 0) {
        match.objectManager->CreateLoot({{StatisticType::GOLD, static_cast<float>(dropped)}},
                                        player.gameObject->transform.position);
    }
    const auto event = shared.sharedLeaderBoardManager->SetScoreAndGenerateLeaderboardEventIfNecessary(
        static_cast<std::uint16_t>(player.actorNumber), 0);
    if (event) match.networkManager->SendEventToAllPlayers(*event);
    match.RefreshPlayersTeamLeaderboard();
}

}  // namespace

void ReportLeavingPlayer(PlayerComponent& player) {
    // Bots and spectators get no result, and their gold is not touched here.
    if (player.isServerAIPlayer || player.sharedPlayerComponent->IsSpectator()) return;
    ZandrelManager& match = player.Zandrel();
    const SharedGameManager& shared = *match.sharedGameManager;
    const bool isOpen = shared.currentGameState == NetworkGameState::PLAYING && !match.winConditions->IsDecided();
    // A line that broke in the waiting area may be noticed only now.
    const bool hasSeenBeginning = !player.serverNetworkHandler->IsAwaitingStateModeChangeAcknowledge();
    if (isOpen && !hasSeenBeginning) return;
    // Who is dead for good has played to the end, even if the team fights on.
    const bool couldPlayOn = IsInPlay(player) || shared.CanRespawnWithoutTeam();
    // Set before the result is sent, or the flag would miss it. Leaving after the decision does
    // not count as early.
    if (isOpen && couldPlayOn) player.sharedPlayerComponent->sharedPlayerData.playerMatchResult.leftMatchEarly = 1;
    // Goes out while the score on the board still stands, since LeaveGold sets it to 0.
    player.SendPlayerMatchResultIfNeeded(true);
    if (isOpen) LeaveGold(player, match);
}

}  // namespace zandrel
