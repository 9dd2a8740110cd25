// What players are told of the board. The server sends only what has changed at its top.

#include <algorithm>

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "schema/Names.h"

namespace zandrel {

std::vector<LeaderBoardScore> SharedLeaderboardManager::TopScores(int limit) const {
    std::vector<LeaderBoardScore> top = GetSortedScores();
    // Testing for at least 1 first keeps a negative limit from turning into a huge size, and the
    // size test keeps resize from adding blank entries.
    if (limit >= 1 && static_cast<std::size_t>(limit) < top.size()) top.resize(static_cast<std::size_t>(limit));
    return top;
}

void SharedLeaderboardManager::UpdatePreviousTopScores() {
    if (!sortedListScores.empty()) previousTopScores = TopScores(numScoresForTruncatedBoard);
}

void SharedLeaderboardManager::SetNumberOfPlayersForLeaderBoardEvent(LeaderBoardEvent& event) const {
    event.numPlayers = static_cast<std::uint16_t>(sharedGameManager.GetNumPlayersForMode());
}

// Compares place by place with the last snapshot and takes no new one, so a second call without a
// change reports the same places again.
std::optional<LeaderBoardEvent> SharedLeaderboardManager::GenerateServerToClientLeaderBoardEventForTopChangedScores() {
    const std::vector<LeaderBoardScore> top = TopScores(numScoresForTruncatedBoard);
    LeaderBoardEvent event;
    // Whoever has come behind all others is no change at the top.
    for (std::size_t place = 0; place < std::min(top.size(), previousTopScores.size()); ++place) {
        const LeaderBoardScore& previous = previousTopScores[place];
        // Kills and built items are not compared, so a change in them alone sends nothing. If the
        // last of 9, 7, 5 rises by 3, the board reads 9, 8, 7 and the second and third places are
        // sent.
        const bool isSame = previous.score == top[place].score && previous.scoreIndex == top[place].scoreIndex;
        if (!isSame) event.scores.push_back(top[place]);
    }
    if (event.scores.empty()) return std::nullopt;
    SetNumberOfPlayersForLeaderBoardEvent(event);
    return event;
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::ModifyScoreAndGenerateLeaderboardEventIfNecessary(
    std::uint16_t playerID, int delta) {
    if (delta == 0) return std::nullopt;
    // Taken before the change, or the comparison below would find the board equal to itself.
    UpdatePreviousTopScores();
    ModifyScore(playerID, delta);
    return GenerateServerToClientLeaderBoardEventForTopChangedScores();
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::SetScoreAndGenerateLeaderboardEventIfNecessary(
    std::uint16_t playerID, int newValue) {
    UpdatePreviousTopScores();
    // Limited before the narrowing: 70000 becomes 65535, where the bare cast would give 4464.
    SetScore(playerID, static_cast<std::uint16_t>(std::clamp(newValue, 0, 65535)));
    return GenerateServerToClientLeaderBoardEventForTopChangedScores();
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::AddPlayerIfNecessaryAndGenerateLeaderboardEventIfNecessary(
    std::uint16_t playerID, std::uint16_t startingScore, std::uint16_t teamID) {
    UpdatePreviousTopScores();
    AddPlayerIfNecessary(playerID, teamID);
    // Adds to the score the player has by now, so one already listed at 10 ends at 15 with a
    // startingScore of 5.
    ModifyScore(playerID, startingScore);
    return GenerateServerToClientLeaderBoardEventForTopChangedScores();
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::RemovePlayerAndGenerateLeaderboardEventIfNecessary(
    std::uint16_t playerID) {
    UpdatePreviousTopScores();
    // The event returned here is dropped in favour of the comparison. If the first of three leaves
    // a board shown in full, the two who move up are sent. If the last leaves, or the entry stays
    // during a running match, there is nothing to send.
    RemovePlayer(playerID);
    return GenerateServerToClientLeaderBoardEventForTopChangedScores();
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::ModifyScoreAndGenerateLeaderboardEventForThisPlayer(
    std::uint16_t playerID, int delta) {
    if (delta == 0 || playerID == 0) return std::nullopt;
    ModifyScore(playerID, delta);
    // Looked up after the change so that the event carries the new score. Null means the player is
    // not listed and ModifyScore did nothing.
    const LeaderBoardScore* entry = scores.Find(playerID);
    if (!entry) {
        sharedGameManager.Log().Warn(
            "ModifyScoreAndGenerateLeaderboardEventForThisPlayer got null newScore! playerID={0} delta={1} mode={2} "
            "state={3}",
            playerID, delta, NameOf(sharedGameManager.currentGameMode), NameOf(sharedGameManager.currentGameState));
        return std::nullopt;
    }
    LeaderBoardEvent event;
    event.scores.push_back(*entry);
    SetNumberOfPlayersForLeaderBoardEvent(event);
    return event;
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::GenerateServerToClientLeaderBoardEvent(
    int limitNumScoresToSend) const {
    LeaderBoardEvent event;
    event.scores = TopScores(limitNumScoresToSend);
    SetNumberOfPlayersForLeaderBoardEvent(event);
    return event;
}

std::optional<LeaderBoardEvent> SharedLeaderboardManager::GenerateServerToClientRoyaleLeaderBoardEventForPlayers(
    const std::vector<std::uint16_t>& playerIDs) const {
    LeaderBoardEvent event;
    // Gives one entry for each id in the same order; GetScore fills in a default entry for a
    // player who is not listed.
    for (const std::uint16_t playerID : playerIDs)
        event.scores.push_back(GetScore(playerID));
    SetNumberOfPlayersForLeaderBoardEvent(event);
    return event;
}

// Returns a value in all cases, even without teams, and GenerateServerToClientUpdateEvent relies
// on that. The teams come in the order of the map, not by score.
std::optional<TeamLeaderBoardEvent> SharedLeaderboardManager::GenerateServerToClientTeamLeaderBoardEvent() const {
    TeamLeaderBoardEvent event;
    for (const auto& [teamID, team] : allTeamScores)
        event.teamScores.push_back(team);
    return event;
}

std::optional<UpdateEvent> SharedLeaderboardManager::GenerateServerToClientUpdateEvent() {
    if (sharedGameManager.teamSize >= 2) return UpdateEvent(*GenerateServerToClientTeamLeaderBoardEvent());
    const auto changed = GenerateServerToClientLeaderBoardEventForTopChangedScores();
    return changed ? std::optional(UpdateEvent(*changed)) : std::nullopt;
}

// --- At the client -------------------------------------------------------------------------------------------------

void SharedLeaderboardManager::ConsumeLeaderBoardUpdate(const LeaderBoardEvent& event, bool clearScoresFirst,
                                                        const TeamOfPlayer& teamOfPlayer) {
    // Kept aside because ResetValues sets the count to 1 in rank mode, while AddPlayerIfNecessary
    // needs it as the starting rank.
    const int numTeams = numTeamsAtStartOfMatch;
    if (clearScoresFirst) ResetValues();
    numTeamsAtStartOfMatch = numTeams;
    for (const LeaderBoardScore& received : event.scores) {
        AddPlayerIfNecessary(received.playerID,
                             teamOfPlayer ? teamOfPlayer(received.playerID) : SharedGameManager::NO_TEAM_ID);
        // Refused ids and spectators may not be listed and are passed over. The received
        // scoreIndex is replaced by a local one, so new equals stand in the order in which the
        // event lists them.
        if (scores.Contains(received.playerID)) UpdateScoreForPlayer(received.playerID, received);
    }
    // Comes after the loop, since UpdateScoreForPlayer writes this count from the local shared
    // manager in rank mode.
    numTeamsStillAlive = event.numPlayers;
}

// Teams that the event does not name keep their score.
void SharedLeaderboardManager::ConsumeTeamLeaderBoardUpdate(const TeamLeaderBoardEvent& event) {
    for (const TeamScore& team : event.teamScores)
        SetTeamScore(team.teamID, static_cast<std::uint16_t>(team.score));
}

}  // namespace zandrel
