/*
 * Keeps the scores of players and teams in a match, ranks them and turns changes into events. A
 * player's entry lives twice, in scores by id and in sortedListScores by place, and both copies
 * have to change together. A score change passes through Replace, which gives the entry a new
 * scoreIndex, and then renews the sum of the player's team where one is kept. Changes at the top
 * are found by comparison with previousTopScores, so that snapshot has to be taken before the
 * change. The client feeds received events into the same methods.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/OrderedMap.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/LeaderBoardEvent.h"
#include "protocol/events/TeamLeaderBoardEvent.h"

namespace zandrel {

class SharedGameManager;

/// Who leads, on server and client alike. Higher scores stand first; among equal ones whoever reached it first. Where
/// scores are ranks at death, the display order is the reverse.
class SharedLeaderboardManager {
public:
    explicit SharedLeaderboardManager(SharedGameManager& shared);

    // Reads the current mode, so it has to run again before a new mode takes effect here.
    // ResetValues does that.
    void SetBoardSize();
    void ResetValues();
    void ResetScoresToZero();

    // --- Players ---------------------------------------------------------------------------------------------------

    void AddPlayerIfNecessary(std::uint16_t playerID, std::uint16_t teamID);
    void SetScore(std::uint16_t playerID, std::uint16_t score);
    void ModifyScore(std::uint16_t playerID, int delta);
    void SetNumKills(std::uint16_t playerID, std::uint16_t numKills);
    void SetNumBuilt(std::uint16_t playerID, std::uint16_t numBuilt);
    // While waiting or playing, this returns an event with just the number of players and no
    // scores. Other states yield none.
    std::optional<LeaderBoardEvent> RemovePlayer(std::uint16_t playerID);
    const LeaderBoardScore* GetScoreForPlayerID(std::uint16_t playerID) const;
    // An unlisted player gets a default entry and a warning in the log, where GetScoreForPlayerID
    // gives null.
    LeaderBoardScore GetScore(std::uint16_t playerID) const;
    std::uint16_t GetPlayerTeam(std::uint16_t playerID) const;

    // --- Teams -----------------------------------------------------------------------------------------------------

    void RefreshTeamScore(std::uint16_t teamID);
    int GetTeamScore(std::uint16_t teamID) const;
    /// True when the score changed.
    bool SetTeamScore(std::uint16_t teamID, std::uint16_t newScore);
    bool ModifyTeamScore(std::uint16_t teamID, int delta) {
        return SetTeamScore(teamID, static_cast<std::uint16_t>(GetTeamScore(teamID) + delta));
    }
    std::uint16_t GetWinningTeamId() const;
    std::string GetWinningTeamName() const;

    // --- Views -----------------------------------------------------------------------------------------------------

    std::vector<LeaderBoardScore> GetSortedScores() const;
    std::vector<TeamScore> GetSortedTeamScores() const;
    int GetNumberScores() const { return static_cast<int>(scores.Size()); }
    std::uint16_t GetCurrentLeaderID() const;
    /// -1 for those who are not listed.
    float GetRankForPlayerID(std::uint16_t playerID) const;
    float GetRankForTeam(std::uint16_t teamID) const;
    // Gives whole places and tells equal scores apart by their order, whereas GetRankForPlayerID
    // lets them share a mean.
    int GetDisplayRankForPlayerID(std::uint16_t playerID) const;
    int GetDisplayRankForTeam(std::uint16_t teamID) const;

    // --- Events of the server; none when nothing worth sending changed ---------------------------------------------

    void UpdatePreviousTopScores();
    std::optional<LeaderBoardEvent> GenerateServerToClientLeaderBoardEventForTopChangedScores();
    std::optional<LeaderBoardEvent> ModifyScoreAndGenerateLeaderboardEventIfNecessary(std::uint16_t playerID,
                                                                                      int delta);
    std::optional<LeaderBoardEvent> SetScoreAndGenerateLeaderboardEventIfNecessary(std::uint16_t playerID,
                                                                                   int newValue);
    std::optional<LeaderBoardEvent> AddPlayerIfNecessaryAndGenerateLeaderboardEventIfNecessary(
        std::uint16_t playerID, std::uint16_t startingScore, std::uint16_t teamID);
    std::optional<LeaderBoardEvent> RemovePlayerAndGenerateLeaderboardEventIfNecessary(std::uint16_t playerID);
    std::optional<LeaderBoardEvent> ModifyScoreAndGenerateLeaderboardEventForThisPlayer(std::uint16_t playerID,
                                                                                        int delta);
    /// A limit below 1 means all scores.
    std::optional<LeaderBoardEvent> GenerateServerToClientLeaderBoardEvent(int limitNumScoresToSend) const;
    std::optional<LeaderBoardEvent> GenerateServerToClientRoyaleLeaderBoardEventForPlayers(
        const std::vector<std::uint16_t>& playerIDs) const;
    std::optional<TeamLeaderBoardEvent> GenerateServerToClientTeamLeaderBoardEvent() const;
    /// The team event in team games, else the changed top scores.
    std::optional<UpdateEvent> GenerateServerToClientUpdateEvent();

    // --- Events at the client --------------------------------------------------------------------------------------

    using TeamOfPlayer = std::function<std::uint16_t(std::uint16_t playerID)>;
    // teamOfPlayer may be empty; players are then added without a team.
    void ConsumeLeaderBoardUpdate(const LeaderBoardEvent& event, bool clearScoresFirst,
                                  const TeamOfPlayer& teamOfPlayer);
    void ConsumeTeamLeaderBoardUpdate(const TeamLeaderBoardEvent& event);

    int numTeamsAtStartOfMatch = 0;
    // In rank mode this follows the shared manager's positive counts with each set score. At the
    // client it is the numPlayers of the last event.
    int numTeamsStillAlive = 0;

private:
    struct BoardOrder {
        bool operator()(const LeaderBoardScore& a, const LeaderBoardScore& b) const {
            // By score alone the set would take equal players for one element. The index keeps
            // them apart: 7 with index 2 stands before 7 with index 5.
            return a.score != b.score ? a.score > b.score : a.scoreIndex < b.scoreIndex;
        }
    };
    using Board = std::set<LeaderBoardScore, BoardOrder>;

    /// Puts the entry on the board behind all with the same score.
    void Replace(LeaderBoardScore entry);
    void UpdateScoreForPlayer(std::uint16_t playerID, const LeaderBoardScore& newScore);
    void SetCount(std::uint16_t playerID, int LeaderBoardScore::*count, int value);
    void RefreshScoreForPlayersTeamIfNecessary(std::uint16_t playerID);
    void SetNumberOfPlayersForLeaderBoardEvent(LeaderBoardEvent& event) const;
    /// In display order; a limit below 1 means all.
    std::vector<LeaderBoardScore> TopScores(int limit) const;

    // Not owned. It must outlive this object and be able to tell its mode when the constructor
    // runs, which calls SetBoardSize.
    SharedGameManager& sharedGameManager;
    Board sortedListScores;
    OrderedMap<std::uint16_t, LeaderBoardScore> scores;
    OrderedMap<std::uint16_t, TeamScore> allTeamScores;
    // RemovePlayer leaves the team in here; ResetValues is what clears it.
    OrderedMap<std::uint16_t, std::uint16_t> playerTeams;
    // In display order and cut at numScoresForTruncatedBoard. An empty board does not overwrite
    // the snapshot.
    std::vector<LeaderBoardScore> previousTopScores;
    // The next index to hand out, one further with each Replace. It may go back to 0 only when the
    // board is emptied too, or old and new keys could coincide.
    std::uint32_t scoreIndex = 0;
    int numScoresForTruncatedBoard = 0;
};

}  // namespace zandrel
