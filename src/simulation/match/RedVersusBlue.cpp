/*
 * Reckons the standing of the two sides from their towers, reports it to players and pays the
 * winners once. Nothing is carried over between counts: each question walks the goal objects anew,
 * and only the flag for the bonus is kept until ResetState clears it.
 */
#include "simulation/match/RedVersusBlue.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

bool RedVersusBlue::IsPlayed() const {
    return Shared().TeamsScoreGoalDamage();
}

RedVersusBlue::Sides RedVersusBlue::CountTowers(bool withFallen) const {
    Sides sides;
    for (const auto& [towerID, team] : Shared().teamGoalObjects) {
        const ZandrelObject* tower = zandrelManager.GetServerObject(towerID);
        if (!tower) continue;
        if (!tower->GetComponent<ServerBuildableComponent>()) {
            Log().Warn("CheckForRvBWinCondition() couldn't find SBC for building {0}", towerID);
            continue;
        }
        if (!tower->networkHandler) {
            Log().Warn("CheckForRvBWinCondition() couldn't find ONH for building {0}", towerID);
            continue;
        }
        // Goals of other teams are left out, as the choice below would otherwise credit them to
        // the sola side.
        if (team != SharedGameManager::LUMA_TEAM_ID && team != SharedGameManager::SOLA_TEAM_ID) continue;
        const float health =
            tower->networkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::HEALTH, 0);
        if (!withFallen && health <= 0) continue;
        Side& side = team == SharedGameManager::LUMA_TEAM_ID ? sides.luma : sides.sola;
        // The bonus rewards standing towers as well as their health: with a bonus of 1000, towers
        // at 250.7 and -5 give 1250 and 1000. Negative health is raised to 0 first, because
        // converting it to an unsigned number is undefined.
        side.health += Data().rvbBonusHPPerTower + static_cast<std::uint32_t>(std::max(health, 0.0F));
        ++side.towersLeft;
    }
    return sides;
}

bool RedVersusBlue::CanDamageTowers() const {
    constexpr float TIME_BEFORE_TOWERS_COUNT = 3;
    // A side without counted towers looks like one that has lost, so the count is not consulted in
    // the first three seconds.
    if (!IsPlayed() || zandrelManager.GetModeElapsedTime() < TIME_BEFORE_TOWERS_COUNT) return true;
    return !CountTowers().HasOneLost() && zandrelManager.CanPickupLoot();
}

bool RedVersusBlue::UpdateTeamScores() {
    const Sides sides = CountTowers();
    TellTeamScores(sides);
    return sides.HasOneLost();
}

void RedVersusBlue::TellTeamScores(const Sides& sides) {
    const auto event = Shared().ModifyTeamBuildingHealthAndGenerateEventIfNecessary(
        sides.luma.health, sides.sola.health, sides.luma.towersLeft, sides.sola.towersLeft);
    if (event) zandrelManager.networkManager->SendEventToAllPlayers(*event);
}

void RedVersusBlue::AwardWinBonus() {
    if (!IsPlayed() || wasWinBonusAwarded) return;
    // Set before anything is paid, so a later call in the same match adds no points.
    wasWinBonusAwarded = true;
    // Towers at zero health that have not yet gone are left out of this final tally, unlike in the
    // running one.
    TellTeamScores(CountTowers(false));
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const std::uint16_t winner = board.GetWinningTeamId();
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        if (player->gameObject->teamID != winner) continue;
        const auto event = board.ModifyScoreAndGenerateLeaderboardEventForThisPlayer(
            static_cast<std::uint16_t>(actorNumber), Data().pointsForWinning);
        if (event) zandrelManager.networkManager->SendEventToAllPlayers(*event);
    }
}

}  // namespace zandrel
