/*
 * Checks how a match ranks players and teams, and which changes of the ranking are sent. Scores go
 * in through the Set and Modify calls, the sorted list and the ranks are read back, and the
 * generating calls return an event only when there is something to tell. The game mode decides
 * whether a high or a low score is better, so Board sets mode, state and team size before it
 * resets the board.
 */
#include <gtest/gtest.h>

#include "Side.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {
namespace {

using Ids = std::vector<int>;

/// The board of a match that has not begun.
struct Board : Side {
    explicit Board(NetworkGameMode mode = NetworkGameMode::ENDLESS_MODE, int teamSize = 1)
        : board(*shared.sharedLeaderBoardManager) {
        shared.currentGameMode = mode;
        shared.currentGameState = NetworkGameState::PLAYING;
        shared.teamSize = teamSize;
        board.ResetValues();
    }

    // Players are listed before they score, and the order of listing matters: it settles the
    // places of players who have no points yet.
    void List(std::initializer_list<std::uint16_t> players) {
        for (const std::uint16_t player : players)
            board.AddPlayerIfNecessary(player, SharedGameManager::NO_TEAM_ID);
    }
    // Reduces entries to their ids, so that the expectations below speak of the order alone.
    static Ids Players(const std::vector<LeaderBoardScore>& scores) {
        Ids ids;
        for (const LeaderBoardScore& entry : scores)
            ids.push_back(entry.playerID);
        return ids;
    }

    SharedLeaderboardManager& board;
};

TEST(LeaderboardTest, WhoReachesAScoreFirstLeads) {
    Board arena;
    SharedLeaderboardManager& board = arena.board;
    arena.List({1, 2, 3});
    board.SetScore(3, 5);
    board.SetScore(1, 5);
    // Kills do not break a tie: player 1 has 4 of them and still stands behind player 3, who had
    // the 5 points earlier.
    board.SetNumKills(1, 4);
    EXPECT_EQ(Board::Players(board.GetSortedScores()), (Ids{3, 1, 2}));
    EXPECT_EQ(board.GetCurrentLeaderID(), 3);
    // With 6 against 5 points player 1 now leads, and changing the score leaves the kills as they
    // were.
    board.ModifyScore(1, 1);
    EXPECT_EQ(Board::Players(board.GetSortedScores()), (Ids{1, 3, 2}));
    EXPECT_EQ(board.GetScore(1).kills, 4);

    // Scores stop at both ends of 16 bits. Without these limits 0 - 10 would turn into a huge
    // score and 65535 + 1 into 0.
    board.ModifyScore(2, -10);
    EXPECT_EQ(board.GetScore(2).score, 0);
    board.SetScore(2, 65535);
    board.ModifyScore(2, 1);
    EXPECT_EQ(board.GetScore(2).score, 65535);
}

TEST(LeaderboardTest, APlacementIsTheBetterTheSmallerItIs) {
    Board arena(NetworkGameMode::ROYALE_MODE);
    arena.board.numTeamsAtStartOfMatch = 3;
    arena.List({1, 2, 3});
    arena.board.SetScore(2, 2);
    arena.board.SetScore(1, 1);
    EXPECT_EQ(Board::Players(arena.board.GetSortedScores()), (Ids{1, 2, 3}));
    // Player 3 has no placement yet and is still shown last of three, not before those who have
    // one.
    EXPECT_EQ(arena.board.GetDisplayRankForPlayerID(3), 3);
    EXPECT_EQ(arena.board.GetCurrentLeaderID(), 1);

    // The number limits the event to the first two entries.
    const auto best = arena.board.GenerateServerToClientLeaderBoardEvent(2);
    EXPECT_EQ(Board::Players(best->scores), (Ids{1, 2}));
    // With placements the later of two equals goes in front, the reverse of what happens with
    // points.
    arena.board.SetScore(3, 2);
    EXPECT_EQ(Board::Players(arena.board.GetSortedScores()), (Ids{1, 3, 2})) << "who came later stands before";
    EXPECT_FALSE(arena.board.SetScoreAndGenerateLeaderboardEventIfNecessary(2, 3)) << "only the best is watched";
    // A placement of 0 beats the 1 of player 1, so the top changes and the event holds only the
    // new first player.
    EXPECT_EQ(Board::Players(arena.board.SetScoreAndGenerateLeaderboardEventIfNecessary(2, 0)->scores), (Ids{2}));
}

TEST(LeaderboardTest, EverybodyStaysListedWhenScoresStartAgain) {
    Board arena;
    arena.List({1, 2, 3, 4});
    arena.board.SetScore(1, 7);
    // Resetting takes the points but not the entries. The order goes back to that of listing, and
    // a single point is then enough for player 4 to lead.
    arena.board.ResetScoresToZero();
    EXPECT_EQ(Board::Players(arena.board.GetSortedScores()), (Ids{1, 2, 3, 4}));
    arena.board.ModifyScore(4, 1);
    EXPECT_EQ(Board::Players(arena.board.GetSortedScores()), (Ids{4, 1, 2, 3}));
}

TEST(LeaderboardTest, EqualScoresShareTheMeanOfTheirPlaces) {
    Board arena;
    arena.List({1, 2, 3, 4, 5, 6});
    const std::uint16_t scores[] = {9, 7, 5, 5, 5, 1};
    for (std::uint16_t player = 1; player <= 6; ++player)
        arena.board.SetScore(player, scores[player - 1]);
    // The three players with 5 points fill places 3, 4 and 5 and share the mean, (3 + 4 + 5) / 3 =
    // 4. Nobody gets 3 or 5.
    const float ranks[] = {1, 2, 4, 4, 4, 6};
    for (std::uint16_t player = 1; player <= 6; ++player) {
        EXPECT_FLOAT_EQ(arena.board.GetRankForPlayerID(player), ranks[player - 1]);
        // The displayed rank is never shared: equals stand one after another, here in the order in
        // which they scored.
        EXPECT_EQ(arena.board.GetDisplayRankForPlayerID(player), player);
    }
    // -1 marks a player who is not on the board, as real ranks begin at 1.
    EXPECT_EQ(arena.board.GetRankForPlayerID(77), -1);
    EXPECT_EQ(arena.board.GetDisplayRankForPlayerID(77), -1);
}

TEST(LeaderboardTest, TeamsAreTheSumOfTheirPlayers) {
    Board arena(NetworkGameMode::HOLD_THE_GOLD, 2);
    SharedLeaderboardManager& board = arena.board;
    const struct {
        std::uint16_t player, team, score;
    } players[] = {{1, 20000, 6}, {2, 20000, 4}, {3, 20003, 7}, {4, 20004, 7}, {5, 20005, 3}};
    for (const auto& entry : players) {
        board.AddPlayerIfNecessary(entry.player, entry.team);
        board.SetScore(entry.player, entry.score);
    }
    // The numbers of red and blue mean nothing here: who came first stands first.
    const std::pair<std::uint16_t, float> ranks[] = {{20000, 1}, {20003, 2.5F}, {20004, 2.5F}, {20005, 4}};
    int place = 0;
    for (const auto& [team, rank] : ranks) {
        EXPECT_FLOAT_EQ(board.GetRankForTeam(team), rank);
        EXPECT_EQ(board.GetDisplayRankForTeam(team), ++place);
    }
    EXPECT_EQ(board.GetTeamScore(20000), 10);
    // Player 2 has only 4 points, fewer than players 3 and 4, but the 10 points of its team
    // decide.
    EXPECT_EQ(board.GetDisplayRankForPlayerID(2), 1) << "a player stands where its team stands";
    EXPECT_EQ(board.GetWinningTeamId(), 20000);
    EXPECT_EQ(board.GenerateServerToClientTeamLeaderBoardEvent()->teamScores.size(), 4U);
}

TEST(LeaderboardTest, OnlyWhatChangedAtTheTopIsSent) {
    Board arena;
    SharedLeaderboardManager& board = arena.board;
    arena.List({1, 2, 3});
    const auto first = board.ModifyScoreAndGenerateLeaderboardEventIfNecessary(1, 5);
    ASSERT_TRUE(first);
    // Player 1 was first in the list already, so nobody else moves and the event holds one entry.
    EXPECT_EQ(Board::Players(first->scores), (Ids{1}));
    const auto overtaking = board.ModifyScoreAndGenerateLeaderboardEventIfNecessary(3, 9);
    // Player 3 goes from last to first and pushes the other two down by one, so all three places
    // have changed and are sent.
    EXPECT_EQ(Board::Players(overtaking->scores), (Ids{3, 1, 2}));
    // Takes the present top as what is already known. Later events are measured against it, and
    // kills alone do not count as a change.
    board.UpdatePreviousTopScores();
    board.SetNumKills(2, 1);
    EXPECT_FALSE(board.GenerateServerToClientLeaderBoardEventForTopChangedScores());
    // An unknown player gets no event.
    EXPECT_FALSE(board.ModifyScoreAndGenerateLeaderboardEventForThisPlayer(99, 1));
    EXPECT_FALSE(board.AddPlayerIfNecessaryAndGenerateLeaderboardEventIfNecessary(4, 0, SharedGameManager::NO_TEAM_ID))
        << "whoever comes behind all others changes nothing for them";
}

TEST(LeaderboardTest, WhoLeavesARunningMatchKeepsItsPlace) {
    // Before the match a leaving player is taken off the board. Once it runs the entry stays,
    // because the others are still ranked against it, and on the ending screen there is nothing
    // left to announce.
    const struct {
        NetworkGameState state;
        bool isKept;
        bool isAnnounced;
    } cases[] = {{NetworkGameState::WAITING_FOR_PLAYERS, false, true},
                 {NetworkGameState::PLAYING, true, true},
                 {NetworkGameState::ENDING_SCREEN, true, false}};
    for (const auto& expected : cases) {
        Board arena;
        arena.List({1, 2});
        arena.shared.currentGameState = expected.state;
        EXPECT_EQ(arena.board.RemovePlayer(1).has_value(), expected.isAnnounced);
        EXPECT_EQ(arena.board.GetScoreForPlayerID(1) != nullptr, expected.isKept);
    }
}

TEST(LeaderboardTest, ClientsShowTheBoardOfTheServer) {
    Board server;
    server.List({1, 2, 3});
    server.board.SetScore(2, 8);
    server.board.SetNumBuilt(2, 3);
    server.board.SetScore(3, 4);

    Board client;
    // The client knows only player 3, so the update has to add the missing players as well as
    // bring the scores.
    client.List({3});
    // -1 asks for the whole board instead of a number of first entries. The event is read with a
    // function that names each player's team, here 2 * 10 = 20 for player 2.
    client.board.ConsumeLeaderBoardUpdate(*server.board.GenerateServerToClientLeaderBoardEvent(-1), false,
                                          [](std::uint16_t player) { return static_cast<std::uint16_t>(player * 10); });
    EXPECT_EQ(Board::Players(client.board.GetSortedScores()), (Ids{2, 3, 1}));
    EXPECT_EQ(client.board.GetScore(2).itemsBuilt, 3);
    EXPECT_EQ(client.board.GetPlayerTeam(2), 20);

    Board royale(NetworkGameMode::ROYALE_MODE);
    royale.board.numTeamsAtStartOfMatch = 4;
    // An update without entries must not overwrite the number of teams, which placements are
    // counted from.
    royale.board.ConsumeLeaderBoardUpdate({}, true, {});
    EXPECT_EQ(royale.board.numTeamsAtStartOfMatch, 4);
}

}  // namespace
}  // namespace zandrel
