// The board itself: entries, team scores and ranks.

#include "rules/match/SharedLeaderboardManager.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "core/LoggerBase.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

// Upper limit for the entries that are compared as the top of the board. The gold mode has the
// smaller one below, and rank mode replaces both with 1.
constexpr int BOARD_SIZE = 105;
constexpr int BOARD_SIZE_FOR_GOLD = 100;
constexpr std::uint16_t NO_TEAM = SharedGameManager::NO_TEAM_ID;

// Keeps a score within 0 to 65535, the range of the 16-bit values that SetScore and SetTeamScore
// take: 65530 + 10 becomes 65535 and 3 - 5 becomes 0.
int ClampScore(int score) {
    return std::clamp(score, 0, static_cast<int>(std::numeric_limits<std::uint16_t>::max()));
}

}  // namespace

SharedLeaderboardManager::SharedLeaderboardManager(SharedGameManager& shared) : sharedGameManager(shared) {
    SetBoardSize();
}

void SharedLeaderboardManager::SetBoardSize() {
    if (sharedGameManager.ShouldScoresBePlayerRankOnDeath()) {
        // Where scores are ranks, the top is a single entry and both team counts start at 1 until
        // ResetScoresToZero puts in the number of teams. The other modes leave the counts alone.
        numScoresForTruncatedBoard = numTeamsAtStartOfMatch = numTeamsStillAlive = 1;
    } else {
        numScoresForTruncatedBoard = sharedGameManager.ShouldScoresBeGoldCarried() ? BOARD_SIZE_FOR_GOLD : BOARD_SIZE;
    }
}

void SharedLeaderboardManager::ResetValues() {
    sortedListScores.clear();
    scores.Clear();
    previousTopScores.clear();
    allTeamScores.Clear();
    playerTeams.Clear();
    scoreIndex = 0;
    SetBoardSize();
}

void SharedLeaderboardManager::ResetScoresToZero() {
    // Teams are zeroed on their own because the refresh further down does nothing when teamSize is
    // 1, when TeamsScoreGoalDamage holds, or for teams without members.
    for (auto& [teamID, team] : allTeamScores)
        team.score = 0;
    scoreIndex = 0;
    numTeamsAtStartOfMatch = sharedGameManager.GetNumberOfTeams();
    if (numTeamsAtStartOfMatch > 0) numTeamsStillAlive = numTeamsAtStartOfMatch;
    int startingScore = 0;
    if (sharedGameManager.ShouldScoresBePlayerRankOnDeath()) {
        // In rank mode everyone starts on the last rank, so with 30 teams each player holds 30.
        startingScore = numTeamsAtStartOfMatch;
    } else if (sharedGameManager.ShouldScoresBeGoldCarried()) {
        startingScore = static_cast<int>(sharedGameManager.gameData->PlayerInitialGold());
    }
    // All leave the board first: the numbers that tell equal scores apart start again.
    sortedListScores.clear();
    // Each entry is built anew, so kills and built items are not carried over. The indices follow
    // the order of the map, which decides the places while all are level.
    for (auto& [playerID, entry] : scores) {
        entry = {.playerID = playerID, .score = ClampScore(startingScore), .scoreIndex = scoreIndex++};
        sortedListScores.insert(entry);
    }
    // A second pass, since a team's sum reads the entries of all its members and must not mix old
    // scores with new ones.
    for (const auto& [playerID, entry] : scores)
        RefreshScoreForPlayersTeamIfNecessary(playerID);
    UpdatePreviousTopScores();
}

// --- Players -------------------------------------------------------------------------------------------------------

void SharedLeaderboardManager::Replace(LeaderBoardScore entry) {
    // The set finds an entry by score and scoreIndex, so it has to be removed with the stored
    // values before scores is overwritten. Otherwise the old entry would stay on the board beside
    // the new one.
    if (const LeaderBoardScore* old = scores.Find(entry.playerID)) sortedListScores.erase(*old);
    // The index also keeps the keys unique: the set would take two entries with equal score and
    // index for one and drop the second insert. Whatever index the caller passed in is replaced.
    entry.scoreIndex = scoreIndex++;
    scores.Set(entry.playerID, entry);
    sortedListScores.insert(entry);
}

void SharedLeaderboardManager::UpdateScoreForPlayer(std::uint16_t playerID, const LeaderBoardScore& newScore) {
    Replace(newScore);
    if (sharedGameManager.ShouldScoresBePlayerRankOnDeath()) {
        const int numAlive = sharedGameManager.GetNumberOfAliveTeams();
        // A count of 0 is not taken over, so the last positive number stays when no team is left.
        if (numAlive >= 1) numTeamsStillAlive = numAlive;
    }
    RefreshScoreForPlayersTeamIfNecessary(playerID);
}

void SharedLeaderboardManager::AddPlayerIfNecessary(std::uint16_t playerID, std::uint16_t teamID) {
    if (playerID == 0 || playerID == std::numeric_limits<std::uint16_t>::max()) {
        sharedGameManager.Log().Warn("SharedLeaderBoardManager warning, someone tried to add player with id: {0}",
                                     playerID);
        return;
    }
    SharedPlayerComponent* const* player = sharedGameManager.players.Find(playerID);
    if (player && (*player)->IsSpectator()) {
        sharedGameManager.Log().Warn("AddPlayerIfNecessary tried to add spectator with id: {0}", playerID);
        return;
    }
    if (!scores.Contains(playerID)) {
        const bool isRank = sharedGameManager.ShouldScoresBePlayerRankOnDeath();
        // A newcomer starts on the last rank in rank mode, 30 with 30 teams, and at 0 otherwise.
        // Someone already listed keeps both score and place.
        Replace({.playerID = playerID, .score = isRank ? numTeamsAtStartOfMatch : 0});
    }
    // NO_TEAM does not wipe out a known team, which lets SetCount call this method without one.
    if (teamID != NO_TEAM) playerTeams.Set(playerID, teamID);
    RefreshTeamScore(teamID);
}

void SharedLeaderboardManager::SetScore(std::uint16_t playerID, std::uint16_t score) {
    const LeaderBoardScore* entry = scores.Find(playerID);
    if (!entry) return;
    LeaderBoardScore changed = *entry;
    // Even an unchanged score goes through Replace and gets a new index: of two players at 5,
    // setting the first to 5 again puts it second.
    changed.score = score;
    UpdateScoreForPlayer(playerID, changed);
}

void SharedLeaderboardManager::ModifyScore(std::uint16_t playerID, int delta) {
    const LeaderBoardScore* entry = scores.Find(playerID);
    // Zero returns early because Replace would otherwise move the player behind those with the
    // same score.
    if (!entry || delta == 0) return;
    LeaderBoardScore changed = *entry;
    changed.score = ClampScore(entry->score + delta);
    Replace(changed);
    RefreshScoreForPlayersTeamIfNecessary(playerID);
}

// Counts do not move an entry.
void SharedLeaderboardManager::SetCount(std::uint16_t playerID, int LeaderBoardScore::*count, int value) {
    // Lists an unknown player at the starting score first. The lookup can still find nothing, as
    // for a refused id or a spectator.
    AddPlayerIfNecessary(playerID, NO_TEAM);
    LeaderBoardScore* entry = scores.Find(playerID);
    if (!entry) return;
    // The set holds its own copy and its elements are constant, so the entry is taken out and put
    // back. Score and index stay the same, hence its place does too.
    sortedListScores.erase(*entry);
    entry->*count = value;
    sortedListScores.insert(*entry);
}

void SharedLeaderboardManager::SetNumKills(std::uint16_t playerID, std::uint16_t numKills) {
    SetCount(playerID, &LeaderBoardScore::kills, numKills);
}

void SharedLeaderboardManager::SetNumBuilt(std::uint16_t playerID, std::uint16_t numBuilt) {
    SetCount(playerID, &LeaderBoardScore::itemsBuilt, numBuilt);
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::RemovePlayer(std::uint16_t playerID) {
    const NetworkGameState state = sharedGameManager.currentGameState;
    // Who leaves a running match keeps its place.
    if (state != NetworkGameState::PLAYING && state != NetworkGameState::ENDING_SCREEN) {
        // The board goes first, since the key for it is read from scores.
        if (const LeaderBoardScore* entry = scores.Find(playerID)) sortedListScores.erase(*entry);
        scores.Erase(playerID);
    }
    if (state != NetworkGameState::WAITING_FOR_PLAYERS && state != NetworkGameState::PLAYING) return std::nullopt;
    LeaderBoardEvent event;
    SetNumberOfPlayersForLeaderBoardEvent(event);
    return event;
}

const LeaderBoardScore* SharedLeaderboardManager::GetScoreForPlayerID(std::uint16_t playerID) const {
    return scores.Find(playerID);
}

LeaderBoardScore SharedLeaderboardManager::GetScore(std::uint16_t playerID) const {
    if (const LeaderBoardScore* entry = scores.Find(playerID)) return *entry;
    sharedGameManager.Log().Warn("SharedLeaderBoardManager GetScore no score for playerID: {0}", playerID);
    return {};
}

std::uint16_t SharedLeaderboardManager::GetPlayerTeam(std::uint16_t playerID) const {
    const std::uint16_t* team = playerTeams.Find(playerID);
    return team ? *team : NO_TEAM;
}

// --- Teams ---------------------------------------------------------------------------------------------------------

void SharedLeaderboardManager::RefreshScoreForPlayersTeamIfNecessary(std::uint16_t playerID) {
    if (sharedGameManager.teamSize > 1) RefreshTeamScore(GetPlayerTeam(playerID));
}

void SharedLeaderboardManager::RefreshTeamScore(std::uint16_t teamID) {
    // When TeamsScoreGoalDamage holds, the value set through SetTeamScore stands and is not
    // replaced by the sum of the members.
    if (teamID == NO_TEAM || sharedGameManager.TeamsScoreGoalDamage()) return;
    int sum = 0;
    // Adds up from scratch, so the result does not depend on the earlier sum, at the cost of a
    // pass over all players. Members at 40000 and 30000 give 65535 after the clamp.
    for (const auto& [playerID, entry] : scores) {
        if (GetPlayerTeam(playerID) == teamID) sum += entry.score;
    }
    SetTeamScore(teamID, static_cast<std::uint16_t>(ClampScore(sum)));
}

int SharedLeaderboardManager::GetTeamScore(std::uint16_t teamID) const {
    const TeamScore* team = allTeamScores.Find(teamID);
    return team ? team->score : 0;
}

bool SharedLeaderboardManager::SetTeamScore(std::uint16_t teamID, std::uint16_t newScore) {
    TeamScore& team = allTeamScores[teamID];
    team.teamID = teamID;
    return std::exchange(team.score, newScore) != newScore;
}

std::uint16_t SharedLeaderboardManager::GetWinningTeamId() const {
    const std::vector<TeamScore> sorted = GetSortedTeamScores();
    return sorted.empty() ? NO_TEAM : sorted.front().teamID;
}

std::string SharedLeaderboardManager::GetWinningTeamName() const {
    const std::uint16_t winner = GetWinningTeamId();
    return winner == NO_TEAM ? std::string() : sharedGameManager.GetPredefinedTeamName(winner);
}

// --- Views and ranks -----------------------------------------------------------------------------------------------

std::vector<LeaderBoardScore> SharedLeaderboardManager::GetSortedScores() const {
    std::vector<LeaderBoardScore> sorted(sortedListScores.begin(), sortedListScores.end());
    if (sharedGameManager.ShouldScoresBePlayerRankOnDeath()) std::reverse(sorted.begin(), sorted.end());
    return sorted;
}

// Teams that are level stay in the order in which they came. Only between red and blue there is no draw: it goes to
// red, whose number is the higher one.
std::vector<TeamScore> SharedLeaderboardManager::GetSortedTeamScores() const {
    std::vector<TeamScore> sorted;
    for (const auto& [teamID, team] : allTeamScores)
        sorted.push_back(team);
    // The order by id must come before the stable sort, which keeps it for equal scores: ids 1 and
    // 2 at 3 points each come out as 2, 1, while 4 to 3 for team 1 gives 1, 2.
    if (sharedGameManager.HasRedAndBlueTeams()) std::ranges::sort(sorted, std::greater(), &TeamScore::teamID);
    std::ranges::stable_sort(sorted, std::greater(), &TeamScore::score);
    return sorted;
}

std::uint16_t SharedLeaderboardManager::GetCurrentLeaderID() const {
    if (sortedListScores.empty()) return 0;
    // A low rank is the better one, so in rank mode the leader is the last entry: ranks 1, 4 and 9
    // stand on the board as 9, 4, 1.
    return sharedGameManager.ShouldScoresBePlayerRankOnDeath() ? sortedListScores.rbegin()->playerID
                                                               : sortedListScores.begin()->playerID;
}

// Tries the rank at death, then the rank of the team, then the player's own place. A player
// without a team reaches the last step even in a team game.
float SharedLeaderboardManager::GetRankForPlayerID(std::uint16_t playerID) const {
    const LeaderBoardScore* own = scores.Find(playerID);
    if (!own) return -1;
    if (sharedGameManager.ShouldScoresBePlayerRankOnDeath()) return static_cast<float>(own->score);
    if (sharedGameManager.teamSize > 1 && !sharedGameManager.ShouldScoresBePoints()) {
        const float teamRank = GetRankForTeam(GetPlayerTeam(playerID));
        if (teamRank > -1) return teamRank;
    }
    // Equal scores share the mean of their places.
    int numBetter = 0;
    int numEqual = 0;
    for (const LeaderBoardScore& entry : sortedListScores) {
        if (entry.score < own->score) break;
        ++(entry.score > own->score ? numBetter : numEqual);
    }
    // numEqual includes the player. With scores 9, 7, 7, 7, 3 a player at 7 has one better and
    // three equal, so 2 + 2 * 0.5 = 3, the mean of places 2, 3 and 4.
    return static_cast<float>(numBetter + 1) + static_cast<float>(numEqual - 1) * 0.5F;
}

// The team itself is not among the equals here, so nothing is subtracted: with 5, 5 and 2 points
// the first two get 1.5 and the third gets 3. A team without an entry counts as 0.
float SharedLeaderboardManager::GetRankForTeam(std::uint16_t teamID) const {
    if (teamID == NO_TEAM) return -1;
    const int score = GetTeamScore(teamID);
    int numBetter = 0;
    int numEqual = 0;
    for (const auto& [otherID, team] : allTeamScores) {
        numBetter += team.score > score ? 1 : 0;
        numEqual += team.score == score && otherID != teamID ? 1 : 0;
    }
    return static_cast<float>(1 + numBetter) + static_cast<float>(numEqual) * 0.5F;
}

int SharedLeaderboardManager::GetDisplayRankForPlayerID(std::uint16_t playerID) const {
    const LeaderBoardScore* own = scores.Find(playerID);
    if (!own) return -1;
    if (sharedGameManager.ShouldScoresBePlayerRankOnDeath()) return own->score;
    if (sharedGameManager.teamSize > 1) {
        const int teamRank = GetDisplayRankForTeam(GetPlayerTeam(playerID));
        if (teamRank >= 0) return teamRank;
    }
    return static_cast<int>(std::distance(sortedListScores.begin(), sortedListScores.find(*own))) + 1;
}

int SharedLeaderboardManager::GetDisplayRankForTeam(std::uint16_t teamID) const {
    if (teamID == NO_TEAM) return -1;
    const std::vector<TeamScore> sorted = GetSortedTeamScores();
    const auto own = std::ranges::find(sorted, teamID, &TeamScore::teamID);
    // The first place is 1. A team without an entry lands one behind the last, at 4 when three
    // teams are listed.
    return static_cast<int>(own - sorted.begin()) + 1;
}

}  // namespace zandrel
