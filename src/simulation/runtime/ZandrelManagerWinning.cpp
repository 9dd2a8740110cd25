// When a match is won or over, and the small rules of the modes.

#include <algorithm>

#include "core/LoggerBase.h"
#include "protocol/events/WinConditionTimerEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/objects/ServerResourceBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Seconds between the fall of the last tower and the end.
constexpr float TIME_TO_ENJOY_VICTORY = 5;

// A failed report counts as returned, since the question is whether there is still something to
// wait for. A player without a userID is not waited for either.
bool HasResultReturned(const PlayerComponent& player) {
    const PlayerMatchResultState state = player.GetPlayerMatchResultSentState();
    return player.userID.empty() || state == PlayerMatchResultState::SUCCEEDED ||
           state == PlayerMatchResultState::FAILED;
}

}  // namespace

// Picks the end rule by mode, and does nothing outside of PLAYING. Red versus blue can end by its
// towers or by the clock, so it runs both checks; the royale and gold rules do not look at the
// clock.
void ZandrelManager::CheckForWinCondition() {
    const SharedGameManager& shared = *sharedGameManager;
    if (shared.currentGameState != NetworkGameState::PLAYING) return;
    if (shared.currentGameMode == NetworkGameMode::RED_VS_BLUE_MODE) {
        CheckForRvBWinCondition();
        CheckForTimerEndCondition();
    } else if (shared.ShouldScoresBePlayerRankOnDeath()) {
        CheckForRoyaleWinCondition();
    } else if (shared.currentGameMode == NetworkGameMode::ROUND_GOLD_STEALING) {
        CheckForGoldWinCondition();
    } else {
        CheckForTimerEndCondition();
    }
}

// Keeps the mode and asks for the ending screen. The change is scheduled through
// ChangeModeAndStateLater, so callers should not count on the new state right after this call.
void ZandrelManager::EndMatch() {
    ChangeModeAndStateLater(sharedGameManager->currentGameMode, NetworkGameState::ENDING_SCREEN,
                            static_cast<int>(playerComponents.Size()));
}

// One player whose result is still out is enough for false. With no players, or with nobody but
// spectators when those are not awaited, the answer is true.
bool ZandrelManager::HaveAllResultsReturned(bool alsoOfSpectators) const {
    for (const auto& [actorNumber, player] : playerComponents) {
        const bool isAwaited = alsoOfSpectators || !player->sharedPlayerComponent->IsSpectator();
        if (isAwaited && !HasResultReturned(*player)) return false;
    }
    return true;
}

// Results get a while to reach the account service before everybody sees the end.
void ZandrelManager::EndMatchWhenResultsReturned(const std::string& modeName, bool alsoOfSpectators) {
    const bool haveAllReturned = HaveAllResultsReturned(alsoOfSpectators);
    // The last resort: after this further period the match ends even if results are still out, so
    // that a report that never returns cannot hold it open.
    const bool hasWaitedEnough = serverTime > endTimeForWinToOccur + POST_END_GAME_PERIOD_FOR_CLOSURE;
    // The normal way out, with all results back. Training does not wait for them. With an end time
    // of 100 and a closure period of 10, the match ends at the first check after 100 if they are
    // back, and otherwise at the first one after 110.
    const bool mayEnd = serverTime > endTimeForWinToOccur && (haveAllReturned || sharedGameManager->IsInTraining());
    if (!mayEnd && !hasWaitedEnough) return;
    // The bonus has to be given before the change of state, while the towers can still be counted.
    // In other modes the call does nothing.
    AwardRvBWinBonus();
    EndMatch();
    if (haveAllReturned) return;
    Log().Warn(
        "ZandrelManager CheckForWinCondition {0} changing to ENDING_SCREEN with allPlayerMatchResultsReturned set to: "
        "{1}",
        modeName, haveAllReturned);
}

// The last stretch of a timed match, as long as the grace period, is used to report results. With
// an end at 300 and a grace period of 5, results and scores go out at each check after 295, and
// the match may end from 300 on.
void ZandrelManager::CheckForTimerEndCondition() {
    const SharedGameManager& shared = *sharedGameManager;
    const float grace = shared.gameData->endGameGracePeriodForMatchResult;
    if (!shared.IsModeEndTimeSet() || serverTime <= shared.modeEndTime - grace) return;
    SendAllPlayerMatchResultsIfNecessary();
    networkManager->SendAllLeaderBoardScoresToPlayers();
    // In red versus blue this also stops the score updates, because CheckForRvBWinCondition makes
    // them only while this time is not positive.
    endTimeForWinToOccur = shared.modeEndTime;
    if (serverTime >= shared.modeEndTime) EndMatchWhenResultsReturned(NameOf(shared.currentGameMode), true);
}

// Runs once at most one team is alive, so also when nobody is left. The first such check names the
// winners and sets the end time; the later ones wait for that time and for the results.
void ZandrelManager::CheckForRoyaleWinCondition() {
    const SharedGameManager& shared = *sharedGameManager;
    if (shared.currentGameState != NetworkGameState::PLAYING || shared.GetNumberOfAliveTeams() > 1) return;
    NameWinners();
    SendAllPlayerMatchResultsIfNecessary();
    networkManager->SendAllLeaderBoardScoresToPlayers();
    // Returning here keeps the end time from being set again at each check, which would push the
    // end ahead forever.
    if (endTimeForWinToOccur > 0) return EndMatchWhenResultsReturned("ROYALE_MODE", false);
    const GameData& data = *shared.gameData;
    endTimeForWinToOccur = serverTime + (shared.IsInTraining() ? data.endGameGracePeriodForMatchResultInTraining
                                                               : data.endGameGracePeriodForMatchResult);
}

// The dead of the winning team have won, too.
void ZandrelManager::NameWinners() {
    // Gives rank 1 to each player still in the match and, in team modes, to the teammates as well.
    // Repeating it does no harm, as the score is set and not added to.
    SharedLeaderboardManager& board = *sharedGameManager->sharedLeaderBoardManager;
    for (const int winner : GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers()) {
        board.SetScore(static_cast<std::uint16_t>(winner), 1);
        const std::uint16_t teamID = serverTeamManager->GetTeamID(static_cast<std::uint16_t>(winner));
        // Without teams, or for a player who has none, there is nobody to share the win with.
        if (sharedGameManager->teamSize <= 1 || teamID == SharedGameManager::NO_TEAM_ID) continue;
        if (const auto* team = serverTeamManager->GetPlayersOnTeam(teamID)) {
            for (const PlayerComponent* member : *team)
                board.SetScore(static_cast<std::uint16_t>(member->actorNumber), 1);
        }
    }
}

// The leader has to hold enough gold for a set time. With a holding time of 30, a player who takes
// the lead at 200 with enough gold gets an end time of 230, and wins at the first check after it
// if still leading with enough.
void ZandrelManager::CheckForGoldWinCondition() {
    const GameData& data = *sharedGameManager->gameData;
    const std::vector<LeaderBoardScore> sorted = sharedGameManager->sharedLeaderBoardManager->GetSortedScores();
    if (sorted.empty()) return;
    const std::uint16_t leader = sorted.front().playerID;
    const bool holdsEnough = sorted.front().score >= data.amountOfGoldToHoldToWin;
    // Keeps the stored countdown and the one shown to the players the same, so changes to either
    // value should go through here.
    const auto announce = [&](std::uint16_t playerID, float endTime) {
        playerIDCurrentlyWinning = playerID;
        endTimeForWinToOccur = endTime;
        networkManager->SendEventToAllPlayers(WinConditionTimerEvent{playerID, endTime});
    };
    if (leader != playerIDCurrentlyWinning) {
        // A new leader gets the full holding time and does not inherit what is left of the former
        // one's.
        if (holdsEnough) announce(leader, serverTime + data.timeToHoldGoldToWin);
    } else if (!holdsEnough) {
        // Player 0 with time 0 tells the clients that no countdown is running.
        announce(0, 0);
    } else if (serverTime > endTimeForWinToOccur) {
        EndMatch();
    }
}

// --- Red versus blue -----------------------------------------------------------------------------------------------

void ZandrelManager::CheckForRvBWinCondition() {
    // No positive end time means that both sides still stand, so the towers are counted again.
    // Once it is set, by a fallen side or by the clock, the counting stops and the check just
    // waits for it.
    if (endTimeForWinToOccur <= 0) return UpdateRvBTeamScores();
    if (endTimeForWinToOccur > serverTime) return;
    AwardRvBWinBonus();
    EndMatch();
}

// Adds up what each side has left. A standing tower is worth a fixed bonus plus its health in
// whole points: with a bonus of 1000, towers at 250.7 and 400 give 2650 and two goals. Goals of
// any other team are ignored.
ZandrelManager::RvBHealth ZandrelManager::CalculateRvBHealth() const {
    RvBHealth health;
    for (const auto& [goalID, team] : sharedGameManager->teamGoalObjects) {
        const ZandrelObject* goal = GetServerObject(goalID);
        // A tower that no longer exists is left out, which is how a destroyed one lowers the
        // count.
        if (!goal) continue;
        if (!goal->GetComponent<ServerBuildableComponent>()) {
            Log().Warn("CheckForRvBWinCondition() couldn't find SBC for building {0}", goalID);
            continue;
        }
        if (!goal->networkHandler) {
            Log().Warn("CheckForRvBWinCondition() couldn't find ONH for building {0}", goalID);
            continue;
        }
        // Negative health is raised to zero first, because converting a negative float to an
        // unsigned number is undefined.
        const float left = std::max(
            goal->networkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::HEALTH, 0), 0.0F);
        const std::uint32_t worth = sharedGameManager->gameData->rvbBonusHPPerTower + static_cast<std::uint32_t>(left);
        if (team == SharedGameManager::LUMA_TEAM_ID) {
            health.luma += worth;
            ++health.lumaGoalsLeft;
        } else if (team == SharedGameManager::SOLA_TEAM_ID) {
            health.sola += worth;
            ++health.solaGoalsLeft;
        }
    }
    return health;
}

// Sends the new totals if they call for an event, and starts the final countdown when a side has
// no goals left. Each call that finds such a side sets the end time anew, so
// CheckForRvBWinCondition stops calling it once the time is set.
void ZandrelManager::UpdateRvBTeamScores() {
    if (sharedGameManager->currentGameMode != NetworkGameMode::RED_VS_BLUE_MODE) return;
    const RvBHealth health = CalculateRvBHealth();
    const auto event = sharedGameManager->ModifyTeamBuildingHealthAndGenerateEventIfNecessary(
        health.luma, health.sola, health.lumaGoalsLeft, health.solaGoalsLeft);
    if (event) networkManager->SendEventToAllPlayers(*event);
    if (health.lumaGoalsLeft == 0 || health.solaGoalsLeft == 0) {
        endTimeForWinToOccur = serverTime + TIME_TO_ENJOY_VICTORY;
    }
}

// Can be reached from both ways in which this mode ends. The flag makes sure that the points are
// given once.
void ZandrelManager::AwardRvBWinBonus() {
    const bool isRvB = sharedGameManager->currentGameMode == NetworkGameMode::RED_VS_BLUE_MODE;
    if (!isRvB || wasEndGameBonusAwarded) return;
    wasEndGameBonusAwarded = true;
    const RvBHealth health = CalculateRvBHealth();
    // More towers win, whatever their health. Health decides when the counts are equal: at two
    // towers each, 2650 beats 2400. If health is equal too, the comparison is false and
    // SOLA_TEAM_ID is taken.
    const bool hasLumaWon = health.lumaGoalsLeft != health.solaGoalsLeft ? health.lumaGoalsLeft > health.solaGoalsLeft
                                                                         : health.luma > health.sola;
    const std::uint16_t winner = hasLumaWon ? SharedGameManager::LUMA_TEAM_ID : SharedGameManager::SOLA_TEAM_ID;
    for (const auto& [actorNumber, player] : playerComponents) {
        if (player->gameObject->teamID != winner) continue;
        const auto event =
            sharedGameManager->sharedLeaderBoardManager->ModifyScoreAndGenerateLeaderboardEventForThisPlayer(
                static_cast<std::uint16_t>(actorNumber), sharedGameManager->gameData->pointsForWinning);
        // The score is changed in any case; the event exists just when there is something to tell
        // the clients.
        if (event) networkManager->SendEventToAllPlayers(*event);
    }
}

// --- Rules that others ask for -------------------------------------------------------------------------------------

bool ZandrelManager::CanPickupLoot() const {
    // Loot closes when the grace period before the end begins, the same moment from which
    // CheckForTimerEndCondition sends results. Modes without an end time do not close it.
    const SharedGameManager& shared = *sharedGameManager;
    return !shared.IsModeEndTimeSet() ||
           serverTime < shared.modeEndTime - shared.gameData->endGameGracePeriodForMatchResult;
}

bool ZandrelManager::CanDamageCrystals() const {
    // In the first seconds the goals are not counted, so a side without any registered yet does
    // not block damage.
    constexpr float TIME_BEFORE_GOALS_COUNT = 3;
    if (sharedGameManager->currentGameMode != NetworkGameMode::RED_VS_BLUE_MODE) return true;
    if (GetModeElapsedTime() < TIME_BEFORE_GOALS_COUNT) return true;
    const RvBHealth health = CalculateRvBHealth();
    // After that, damage stops as soon as one side has lost its goals or the last grace period has
    // begun, which keeps the outcome as it was.
    return health.lumaGoalsLeft != 0 && health.solaGoalsLeft != 0 && CanPickupLoot();
}

// Looks for a main tower of the attacker's own team around the hit, which means that the attacker
// is defending it. The radius comes from the game data.
bool ZandrelManager::IsThereMainTowerNearHitEnemy(const PlayerComponent& attacker, KessVec2 positionOfHit) const {
    const KessamarManager& physics = *sharedGameManager->kessamarManager;
    const auto isTower = [&](const KessBody& body) { return physics.MainTowerBodyFilter(body); };
    const KessBodyList towers =
        physics.world->QueryCircle(positionOfHit, sharedGameManager->gameData->distanceForDefendingBonus, isTower);
    // The circle query filters by body, but the team is known to the object behind it. A body may
    // have no such object, so userData is tested before use.
    return std::any_of(towers.begin(), towers.end(), [&](const KessBody* body) {
        return body->userData && body->userData->GetObjectType() == ObjectType::MAIN_TOWER &&
               body->userData->GetTeamID() == attacker.objectNetworkHandler->teamID;
    });
}

// Trees give wood and rocks give stone. UNINITIALIZED tells the caller that there is nothing to
// collect.
StatisticType ZandrelManager::GetResourceStatForObjectType(ObjectType type) {
    if (type == ObjectType::TREE) return StatisticType::WOOD;
    return type == ObjectType::ROCK ? StatisticType::STONE : StatisticType::UNINITIALIZED;
}

// Moves one portion of a resource from the object to the collector. Nothing happens if the object
// is no source, the resource has no limit in the game data, or the collector is already at that
// limit.
void ZandrelManager::CollectResourceIfPossible(ObjectNetworkHandler& collector, PlayerComponent& player,
                                               ZandrelObject& objectInteractedWith, ObjectNetworkHandler& /*handler*/) {
    const StatisticType resource = GetResourceStatForObjectType(objectInteractedWith.objectType);
    auto* source = objectInteractedWith.GetComponent<ServerResourceBuildableComponent>();
    const GameData& data = *sharedGameManager->gameData;
    const float* limit = data.playerMaxResourceStats.Find(resource);
    SharedAbilityHandler& numbers = *collector.sharedAbilityHandler;
    // The limit is tested before the portion is added: with a limit of 100, a collector at 95
    // still collects and one at 100 does not.
    if (!source || !limit || numbers.GetStatisticValueIfExists(resource, 0) >= *limit) return;
    numbers.ChangeStatistic(resource, data.resourceCollectionAmount);
    source->CollectResourceFromObject(data.resourceCollectionAmount, player.gameObject->serverObjectID);
}

// An unknown player is ignored, so callers may pass the id of somebody who has left.
void ZandrelManager::ChangeGoldStatisticForPlayer(std::uint16_t playerID, float changeAmount) {
    if (const PlayerComponent* player = GetPlayerComponent(playerID)) {
        player->objectNetworkHandler->sharedAbilityHandler->ChangeStatistic(StatisticType::GOLD, changeAmount);
    }
}

// Needed only with teams of two or more; solo modes have no team board to send.
void ZandrelManager::RefreshPlayersTeamLeaderboard() {
    if (sharedGameManager->teamSize < 2) return;
    const auto event = sharedGameManager->sharedLeaderBoardManager->GenerateServerToClientTeamLeaderBoardEvent();
    if (event) networkManager->SendEventToAllPlayers(*event);
}

}  // namespace zandrel
