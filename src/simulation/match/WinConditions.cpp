/*
 * Decides when a running match is over and moves it to the ending screen. CheckForWinCondition
 * picks the test that fits the mode, and that test stores a future end in pendingEnd; later passes
 * compare it with the server time and finally call EndMatch. IsDecided and IsRoyaleWon read the
 * same field, so a change to how one test fills it also changes their answers. Because the work is
 * spread over several passes, the tests have to be called again and again, and ResetState must
 * clear pendingEnd before the next match or map.
 */
#include "simulation/match/WinConditions.h"

#include "core/LoggerBase.h"
#include "protocol/events/WinConditionTimerEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "schema/Names.h"
#include "simulation/match/DefenseModeManager.h"
#include "simulation/match/MatchReports.h"
#include "simulation/match/RedVersusBlue.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

void WinConditions::CheckForWinCondition() {
    if (Shared().currentGameState != NetworkGameState::PLAYING) return;
    if (Shared().TeamsScoreGoalDamage()) {
        // Both tests run here because towers and the clock can each end such a match; they share
        // pendingEnd, and the clock writes last.
        CheckForRvBWinCondition();
        CheckForTimerEndCondition();
    } else if (Shared().ShouldScoresBePlayerRankOnDeath()) {
        CheckForRoyaleWinCondition();
    } else if (Shared().currentGameMode == NetworkGameMode::ROUND_GOLD_STEALING) {
        CheckForGoldWinCondition();
    } else {
        CheckForTimerEndCondition();
    }
}

bool WinConditions::IsDecided() const {
    if (Shared().IsDefenseMode()) return zandrelManager.defenseModeManager->IsDecided();
    if (Shared().ShouldScoresBePlayerRankOnDeath()) return IsRoyaleDecided();
    // A gold countdown carries its leader and can still be called off, so an end counts as decided
    // only when no leader is attached.
    return pendingEnd.time > 0 && pendingEnd.leadingPlayer == 0;
}

bool WinConditions::IsRoyaleWon() const {
    // The mode is tested too, since other modes also fill pendingEnd.
    return pendingEnd.time > 0 && Shared().ShouldScoresBePlayerRankOnDeath();
}

bool WinConditions::IsRoyaleDecided() const {
    // Zero teams count as well, so a last fight that kills both sides still ends the match.
    return Shared().GetNumberOfAliveTeams() <= 1 || zandrelManager.GameModeIsOver();
}

// --- One condition after the other ---------------------------------------------------------------------------------

void WinConditions::CheckForRvBWinCondition() {
    constexpr float TIME_TO_ENJOY_VICTORY = 5;  // after the fall of the last tower
    RedVersusBlue& sides = *zandrelManager.redVersusBlue;
    if (pendingEnd.time <= 0) {
        // Once the time is set this branch is closed, so a further pass cannot push the end back.
        if (sides.UpdateTeamScores()) pendingEnd.time = zandrelManager.serverTime + TIME_TO_ENJOY_VICTORY;
    } else if (zandrelManager.serverTime >= pendingEnd.time) {
        sides.AwardWinBonus();
        EndMatch();
    }
}

void WinConditions::CheckForTimerEndCondition() {
    const float endTime = Shared().modeEndTime;
    const float grace = Data().endGameGracePeriodForMatchResult;
    // With an end at 600 and a grace of 10, nothing happens up to and including 590; the steps
    // below then run on each pass.
    if (!Shared().IsModeEndTimeSet() || zandrelManager.serverTime <= endTime - grace) return;
    // Towers stand firm from now on, and the results tell who has won.
    zandrelManager.redVersusBlue->AwardWinBonus();
    zandrelManager.matchReports->SendAllPlayerMatchResultsIfNecessary();
    zandrelManager.networkManager->SendAllLeaderBoardScoresToPlayers();
    pendingEnd.time = endTime;
    // During the grace period the end is only noted. From endTime on, the match waits for the
    // results, those of spectators included.
    if (zandrelManager.serverTime >= endTime) EndMatchWhenResultsReturned(NameOf(Shared().currentGameMode), true);
}

void WinConditions::CheckForRoyaleWinCondition() {
    // Callers can enter here directly, without the state check in CheckForWinCondition.
    if (Shared().currentGameState != NetworkGameState::PLAYING) return;
    if (!IsRoyaleDecided()) return;
    // The winners' scores must stand before results and leaderboard go out.
    NameWinners();
    zandrelManager.matchReports->SendAllPlayerMatchResultsIfNecessary();
    zandrelManager.networkManager->SendAllLeaderBoardScoresToPlayers();
    // The first pass after the decision finds no time and sets one below; later passes end here
    // and leave that time alone.
    if (pendingEnd.time > 0) return EndMatchWhenResultsReturned("ROYALE_MODE", false);
    pendingEnd.time =
        zandrelManager.serverTime + (Shared().IsInTraining() ? Data().endGameGracePeriodForMatchResultInTraining
                                                             : Data().endGameGracePeriodForMatchResult);
    zandrelManager.networkManager->SendAllLeaderBoardScoresToPlayers();
}

// The dead of the winning team have won, too.
void WinConditions::NameWinners() {
    SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const ServerTeamManagerV2& teams = *zandrelManager.serverTeamManager;
    for (const int winner : zandrelManager.GetIdsOfAliveOrSpawningOrChoosingSpawnOrRespawningPlayers()) {
        // The score is set, not added to, so naming the same winner on each pass changes nothing.
        board.SetScore(static_cast<std::uint16_t>(winner), 1);
        const std::uint16_t teamID = teams.GetTeamID(static_cast<std::uint16_t>(winner));
        // Without a team there are no mates to name.
        if (Shared().teamSize <= 1 || teamID == SharedGameManager::NO_TEAM_ID) continue;
        if (const auto* team = teams.GetPlayersOnTeam(teamID)) {
            for (const PlayerComponent* member : *team)
                board.SetScore(static_cast<std::uint16_t>(member->actorNumber), 1);
        }
    }
}

void WinConditions::CheckForGoldWinCondition() {
    const std::vector<LeaderBoardScore> sorted = Shared().sharedLeaderBoardManager->GetSortedScores();
    if (sorted.empty()) return;
    const std::uint16_t leader = sorted.front().playerID;
    const bool holdsEnough = sorted.front().score >= Data().amountOfGoldToHoldToWin;
    const auto announce = [&](const PendingEnd& end) {
        // The end is stored before it is sent, so server and players count towards the same time.
        pendingEnd = end;
        zandrelManager.networkManager->SendEventToAllPlayers(WinConditionTimerEvent{end.leadingPlayer, end.time});
    };
    if (leader != pendingEnd.leadingPlayer) {
        // A new leader gets a full countdown, even while another's is running: at 100 with 30 to
        // hold, the end becomes 130.
        if (holdsEnough) announce({zandrelManager.serverTime + Data().timeToHoldGoldToWin, leader});
    } else if (!holdsEnough) {
        // An empty end, time 0 and leader 0, tells the players that the countdown is off.
        announce({});
    } else if (zandrelManager.serverTime > pendingEnd.time) {
        EndMatch();
    }
}

// --- The end -------------------------------------------------------------------------------------------------------

// Results get a while to reach the account service before everybody sees the end.
void WinConditions::EndMatchWhenResultsReturned(const std::string& modeName, bool alsoOfSpectators) {
    constexpr float LONGEST_WAIT_FOR_RESULTS = 17;
    const float now = zandrelManager.serverTime;
    const bool haveAllReturned = zandrelManager.matchReports->HaveAllResultsReturned(alsoOfSpectators);
    // With an end at 600, the match closes after 600 if the results are back; training does not
    // wait for them.
    const bool mayEnd = now > pendingEnd.time && (haveAllReturned || Shared().IsInTraining());
    // Otherwise it waits up to and including 617, so a lost result cannot hold the match open for
    // ever.
    if (!mayEnd && now <= pendingEnd.time + LONGEST_WAIT_FOR_RESULTS) return;
    EndMatch();
    if (haveAllReturned) return;
    Log().Warn(
        "ZandrelManager CheckForWinCondition {0} changing to ENDING_SCREEN with allPlayerMatchResultsReturned set to: "
        "{1}",
        modeName, haveAllReturned);
}

void WinConditions::EndMatch() {
    // The mode stays as it is; only the state changes.
    zandrelManager.ChangeModeAndStateLater(Shared().currentGameMode, NetworkGameState::ENDING_SCREEN,
                                           static_cast<int>(zandrelManager.playerComponents.Size()));
}

}  // namespace zandrel
