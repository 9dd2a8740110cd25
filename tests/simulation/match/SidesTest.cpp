/*
 * Lets small matches run in a simulated arena and checks who wins them, when they end and what is
 * reported. The two red versus blue tests share a fixture with four towers and one person per
 * team, while the others start a plain hold-the-gold room themselves. Tests set up a mode, then
 * change towers, scores, end time or players directly, let time pass with Run, and read the state,
 * the leaderboard, the match results and the events that clients received. Time matters
 * throughout, because a decided match does not end at once and results are counted before the
 * clock runs out.
 */
#include <gtest/gtest.h>
#include <limits>

#include "protocol/events/TeamLeaderBoardEvent.h"
#include "protocol/events/WinConditionTimerEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "simulation/Arena.h"
#include "simulation/match/RedVersusBlue.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

using State = NetworkGameState;
constexpr std::uint16_t RED = SharedGameManager::SOLA_TEAM_ID;
constexpr std::uint16_t BLUE = SharedGameManager::LUMA_TEAM_ID;

/// Two towers on each side, and one person in each team.
struct TwoSides : Arena {
    TwoSides() {
        CastleTemplate field = Field();
        // The loops give (-6, -12), (-6, 12), (6, -12) and (6, 12). The towers go into the map
        // before Start, and no team is named for them here.
        for (const int x : {-6, 6}) {
            for (const int y : {-12, 12}) {
                field.castleObjects.push_back(MapEntry(x, y, ObjectType::MAIN_TOWER));
            }
        }
        maps["Small"] = field;
        Start(PrivateRoom(NetworkRoomMode::RVB));
        // Player 1 is on LUMA, which is BLUE, and player 2 on SOLA, which is RED. The tests rely
        // on these numbers.
        Admit({.actorNumber = 1, .teamName = "LUMA"});
        Admit({.actorNumber = 2, .teamName = "SOLA"});
        ChangeTo(NetworkGameMode::RED_VS_BLUE_MODE);
        Run(4);
    }

    // Hits up to numTowers towers of one team; damage is given as a positive number and negated
    // into a change of health.
    void HitTowers(std::uint16_t team, int numTowers, float damage) {
        for (const auto& [id, goalTeam] : match->sharedGameManager->teamGoalObjects) {
            const ZandrelObject* tower = match->GetServerObject(id);
            // The order of the conditions matters: the counter goes down only for a tower that
            // exists and belongs to the team. With numTowers 1 and two red towers, the first sees
            // 1 and is hit, the second sees 0 and is spared. A tower that is gone uses up no hit,
            // so a second call reaches the one still standing.
            if (!tower || goalTeam != team || numTowers-- <= 0) continue;
            tower->GetComponent<ServerBuildableComponent>()->HitForDamage(0, -damage);
        }
    }
    int PointsOf(std::uint16_t player) const {
        return match->sharedGameManager->sharedLeaderBoardManager->GetScore(player).score;
    }
};

// Infinite damage fells a tower whatever health the configuration gives it.
constexpr float ALL = std::numeric_limits<float>::infinity();

TEST(SidesTest, ASideThatLosesItsLastTowerLosesTheMatch) {
    TwoSides arena;
    ASSERT_EQ(arena.match->sharedGameManager->teamGoalObjects.Size(), 4U);
    arena.HitTowers(RED, 1, ALL);
    arena.Run(15);
    // Fifteen seconds with one red tower left must not end the match, though blue already leads on
    // the board.
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    EXPECT_EQ(arena.match->sharedGameManager->sharedLeaderBoardManager->GetWinningTeamId(), BLUE);

    arena.HitTowers(RED, 1, ALL);
    arena.Run(4);
    // The end comes with a delay: four seconds after the last red tower the match is still being
    // played, but towers can no longer be damaged. After ten seconds in all the ending screen must
    // be there.
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    EXPECT_FALSE(arena.match->redVersusBlue->CanDamageTowers()) << "it is decided";
    arena.Run(6);
    EXPECT_EQ(arena.CurrentState(), State::ENDING_SCREEN);
    EXPECT_EQ(arena.PointsOf(1), arena.match->sharedGameManager->gameData->pointsForWinning);
    EXPECT_EQ(arena.PointsOf(2), 0);
    EXPECT_FALSE(arena.Received<TeamLeaderBoardEvent>(2).empty());
}

// A standing tower counts for more than health: in the first case red loses one tower, and blue
// wins although both of its own have lost 900. With equal numbers the health decides, so 100 lost
// per red tower against 300 per blue one makes player 2 win. When all is equal, red wins.
TEST(SidesTest, AtTheEndOfTimeTowersDecideThenTheirHealth) {
    const struct {
        const char* name;
        float damageToRed;
        float damageToBlue;
        int redTowersHit;
        int winner;  // the player
        bool isLate = false;
    } cases[] = {
        {"more towers", ALL, 900, 1, 1},      {"a tower that falls in the last moment", ALL, 900, 1, 1, true},
        {"healthier towers", 100, 300, 2, 2}, {"healthier towers of the other side", 500, 300, 2, 1},
        {"nothing between them", 0, 0, 0, 2},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        TwoSides arena;
        const float counting = arena.match->sharedGameManager->gameData->endGameGracePeriodForMatchResult;
        // Results are counted when the grace period begins, which is 5 seconds from now, or 0.1 in
        // the late case. The towers are hit right after this, so even the late hit comes before
        // the count.
        arena.match->SetModeEndTime(arena.match->serverTime + counting + (expected.isLate ? 0.1F : 5));
        arena.HitTowers(RED, expected.redTowersHit, expected.damageToRed);
        arena.HitTowers(BLUE, 2, expected.damageToBlue);
        // Has to outlast the 5 seconds and the grace period together, or the ending screen is not
        // reached.
        arena.Run(11);
        ASSERT_EQ(arena.CurrentState(), State::ENDING_SCREEN);
        EXPECT_GT(arena.PointsOf(static_cast<std::uint16_t>(expected.winner)), 0);
        // 3 minus the winner is the other player: 3 - 1 = 2 and 3 - 2 = 1.
        EXPECT_EQ(arena.PointsOf(static_cast<std::uint16_t>(3 - expected.winner)), 0);
        const SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
        EXPECT_EQ(board.GetWinningTeamId(), expected.winner == 1 ? BLUE : RED);
        ASSERT_EQ(arena.results.size(), 2U);
        for (const PlayerMatchResult& result : arena.results)
            EXPECT_EQ(result.rank, result.serverObjectID == expected.winner ? 1 : 2);
    }
}

TEST(SidesTest, WhoHoldsEnoughGoldLongEnoughWins) {
    Arena arena;
    arena.Start(Arena::PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD));
    arena.Join(1);
    arena.Join(2);
    arena.ChangeTo(NetworkGameMode::ROUND_GOLD_STEALING);
    SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
    const GameData& data = *arena.match->sharedGameManager->gameData;
    const auto gold = static_cast<std::uint16_t>(data.amountOfGoldToHoldToWin);

    // Exactly the required amount is enough to start the countdown; one piece less stops it.
    board.SetScore(2, gold);
    arena.Run(2);
    board.SetScore(2, gold - 1);  // robbed in time
    // Longer than the whole holding time, so a countdown that had merely gone on would have ended
    // the match.
    arena.Run(data.timeToHoldGoldToWin + 2);
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    std::vector<int> told;
    for (const auto& countdown : arena.Received<WinConditionTimerEvent>(1))
        told.push_back(countdown.playerID);
    // One event names player 2 when the countdown starts, and one with 0 says that nobody holds
    // enough any more. Two entries in all also show that it is not repeated while nothing changes.
    EXPECT_EQ(told, (std::vector{2, 0}));

    board.SetScore(1, gold);
    // Player 1 has to hold the gold for the full time again; nothing is carried over from player
    // 2.
    arena.Run(data.timeToHoldGoldToWin + 3);
    EXPECT_EQ(arena.CurrentState(), State::ENDING_SCREEN);
}

TEST(SidesTest, WhoLeavesWithTheGoldLeadsNoMore) {
    Arena arena;
    arena.Start(Arena::PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD));
    PlayerComponent& leader = arena.Join(1, ObjectType::WIZARD, "ann");
    arena.Join(2, ObjectType::WIZARD, "ben");
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
    arena.Land(1, {0, 0});
    arena.Run(1);
    // Counted beforehand, so that loot already lying around is not taken for what the leader
    // drops.
    const std::size_t loot = arena.All(ObjectType::LOOT).size();
    // The gold is set in the player's own statistics as well as on the board, since these are two
    // separate values.
    leader.objectNetworkHandler->sharedAbilityHandler->SetStatisticValue(StatisticType::GOLD, 80);
    SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
    board.SetScore(1, 80);
    board.SetScore(2, 10);
    // No time passes between this call and the checks, so the new leader, the dropped loot and the
    // result must all come from the removal itself. Player 2 leads with 10 although the entry with
    // 80 stays on the board.
    arena.match->objectManager->RemovePlayerObject(1, true);
    EXPECT_EQ(board.GetCurrentLeaderID(), 2);
    ASSERT_TRUE(board.GetScoreForPlayerID(1)) << "it stays on the board";
    EXPECT_GT(arena.All(ObjectType::LOOT).size(), loot) << "for whoever comes by";
    ASSERT_EQ(arena.results.size(), 1U);
    EXPECT_EQ(arena.results[0].leftMatchEarly, 1);
}

TEST(SidesTest, WhoComesBackToWatchWinsNothingBack) {
    Arena arena;
    RoomProperties room = Arena::PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD);
    room.teamSize = 2;
    arena.Start(room);
    arena.Admit({.actorNumber = 1, .userID = "ann", .teamName = "PEGASUS"});
    arena.Admit({.actorNumber = 2, .userID = "ben", .teamName = "HYDRA"});
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
    arena.Run(1);
    const SharedLeaderboardManager& board = *arena.match->sharedGameManager->sharedLeaderBoardManager;
    const std::uint16_t team = board.GetPlayerTeam(1);
    // The score has to be above zero first, or the zero after leaving would prove nothing.
    EXPECT_GT(board.GetTeamScore(team), 0);
    arena.match->objectManager->RemovePlayerObject(1, true);
    arena.Run(1);
    EXPECT_EQ(board.GetTeamScore(team), 0);
    // The same user returns under a new actor number and only as a spectator. Neither the old
    // team's score nor a board entry for number 3 may appear, even after ten seconds.
    arena.Admit({.actorNumber = 3, .userID = "ann", .forceSpectateMode = true});
    arena.Run(10);
    EXPECT_EQ(board.GetTeamScore(team), 0);
    EXPECT_EQ(board.GetScoreForPlayerID(3), nullptr);
}

TEST(SidesTest, ResultsAreCountedJustBeforeTimeIsUp) {
    Arena arena;
    arena.Start(Arena::PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD));
    arena.Join(1, ObjectType::WIZARD, "ann");
    arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
    const float end = arena.match->serverTime + 20;
    // With a grace period of 5 seconds, say, and the end at 20, counting happens at 15. The runs
    // then stop at 14.9, 16.1, 19.9 and 21.1, which is just before and after each of the two
    // moments.
    const float counting = end - arena.match->sharedGameManager->gameData->endGameGracePeriodForMatchResult;
    arena.match->SetModeEndTime(end);
    arena.Run(counting - arena.match->serverTime - 0.1);
    EXPECT_TRUE(arena.match->CanPickupLoot());
    EXPECT_TRUE(arena.results.empty());
    arena.Run(1.2);
    EXPECT_FALSE(arena.match->CanPickupLoot()) << "it would not count any more";
    EXPECT_EQ(arena.results.size(), 1U);
    arena.Run(end - arena.match->serverTime - 0.1);
    EXPECT_EQ(arena.CurrentState(), State::PLAYING);
    arena.Run(1.2);
    EXPECT_EQ(arena.CurrentState(), State::ENDING_SCREEN);
    // Still one result: the ending screen must not report the player a second time.
    EXPECT_EQ(arena.results.size(), 1U);
}

}  // namespace
}  // namespace zandrel
