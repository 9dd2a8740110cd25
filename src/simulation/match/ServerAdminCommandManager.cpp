/*
 * Turns a line of chat into one command, which acts on the room, the bots or the player who typed
 * it. Skipping, winning and losing depend on the current mode, and the defense mode handles its
 * own share through its manager. Modes without a rule for winning or losing ignore those two
 * commands.
 */
#include "simulation/match/ServerAdminCommandManager.h"

#include <limits>

#include "core/LoggerBase.h"
#include "core/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Puts a player ahead in HOLD_THE_GOLD only as long as the others score less.
constexpr std::uint16_t WINNING_SCORE = 999;

}  // namespace

void ServerAdminCommandManager::ProcessAdminCommand(int actorNumber, const std::string& message) {
    const std::vector<std::string_view> words = Split(message, ' ');
    const std::string_view command = words.front();
    PlayerComponent* player = zandrelManager.GetPlayerComponent(actorNumber);
    // Names must match exactly, capitals included. A command whose conditions fail, such as
    // WinGame from somebody without a player, falls through to the warning at the end.
    if (command == "SkipSpawnTime") return CommandSkipSpawnTime();
    if (command == "SkipGameTime") return CommandSkipGameTime();
    if (command == "DamageCrystals") {
        // In other modes the command is known but does nothing, so it leaves no warning.
        if (Shared().IsDefenseMode()) zandrelManager.defenseModeManager->DamageCrystals();
        return;
    }
    if (command == "WinGame" && player) return CommandWinGame(*player);
    if (command == "LoseGame" && player) return CommandLoseGame(*player);
    if (command == "SetBots" && words.size() == 2) {
        // Text that is no number ends in the warning, like a missing or surplus word.
        if (const auto count = ParseNumber<int>(words[1])) return CommandSetBots(*count);
    }
    Log().Warn("ZandrelManager ProcessAdminCommand() Unknown admin command: {0}", message);
}

void ServerAdminCommandManager::CommandSkipSpawnTime() {
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents)
        player->CheckForSpawnUpdates(true);
}

void ServerAdminCommandManager::CommandSkipGameTime() {
    if (Shared().IsDefenseMode()) return zandrelManager.defenseModeManager->SkipWaveTime();
    // The end is not set to this moment but leaves the grace period: at server time 100 with a
    // period of 5, the mode ends at 105.
    zandrelManager.SetModeEndTime(zandrelManager.serverTime + Data().endGameGracePeriodForMatchResult);
}

void ServerAdminCommandManager::CommandSetBots(int numBots) {
    zandrelManager.aiPlayerManager->SetNumberOfBots(numBots);
    // The new number is only a target until this call brings the bots in line with it.
    zandrelManager.aiPlayerManager->EnsureCorrectNumberOfAIPlayers();
}

void ServerAdminCommandManager::Kill(PlayerComponent& player, const PlayerComponent& killer) {
    // The state is overwritten first, so a player who is still spawning is killed as a living one.
    player.sharedPlayerComponent->playerState = PlayerState::ALIVE;
    zandrelManager.KillPlayer(player, killer.objectNetworkHandler, true, AbilityType::UNINITIALIZED);
}

void ServerAdminCommandManager::DestroyGoals(std::uint16_t teamID, bool ofThatTeam) {
    for (const auto& [goalID, goalTeam] : Shared().teamGoalObjects) {
        const ZandrelObject* goal = zandrelManager.GetServerObject(goalID);
        // Skips goals on the wrong side of the choice: for team 1 and false, those of team 1 are
        // passed over and all others are hit. Goals whose object is gone are skipped too.
        if (!goal || (goalTeam == teamID) != ofThatTeam) continue;
        if (auto* building = goal->GetComponent<ServerBuildableComponent>()) {
            // Damage is negative here, and an infinite amount exceeds the health of any building.
            building->HitForDamage(0, -std::numeric_limits<float>::infinity());
        }
    }
}

void ServerAdminCommandManager::CommandWinGame(PlayerComponent& player) {
    switch (Shared().currentGameMode) {
        case NetworkGameMode::ROYALE_MODE:
            for (const auto& [actorNumber, other] : zandrelManager.playerComponents) {
                if (other != &player) Kill(*other, player);
            }
            return;
        case NetworkGameMode::HOLD_THE_GOLD:
            zandrelManager.SetModeEndTime(zandrelManager.serverTime);
            // Scores are kept by player number, which for a player is also the ID of the object.
            return Shared().sharedLeaderBoardManager->SetScore(player.gameObject->serverObjectID, WINNING_SCORE);
        case NetworkGameMode::DEFENSE:
            return zandrelManager.defenseModeManager->WinGame();
        case NetworkGameMode::RED_VS_BLUE_MODE:
            return DestroyGoals(player.gameObject->teamID, false);
        default:
            return;
    }
}

void ServerAdminCommandManager::CommandLoseGame(PlayerComponent& player) {
    switch (Shared().currentGameMode) {
        case NetworkGameMode::ROYALE_MODE:
            return Kill(player, player);
        case NetworkGameMode::HOLD_THE_GOLD:
            zandrelManager.SetModeEndTime(zandrelManager.serverTime);
            for (const auto& [actorNumber, other] : zandrelManager.playerComponents) {
                if (other == &player) continue;
                // Losing means that everybody else gets the winning score, so the player's own
                // score stays as it is. Alone in the room, the player merely ends the mode.
                Shared().sharedLeaderBoardManager->SetScore(static_cast<std::uint16_t>(actorNumber), WINNING_SCORE);
            }
            return;
        case NetworkGameMode::DEFENSE:
            return zandrelManager.defenseModeManager->LoseGame();
        case NetworkGameMode::RED_VS_BLUE_MODE:
            return DestroyGoals(player.gameObject->teamID, true);
        default:
            return;
    }
}

}  // namespace zandrel
