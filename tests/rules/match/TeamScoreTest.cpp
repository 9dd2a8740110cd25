/*
 * Checks how two sides are scored, how a winner is found, what a repair costs and which names the
 * sides bear. Building health and tower counts are turned into one number per side on the
 * leaderboard, and the winner is later read from those numbers together with the match times. The
 * fixture sets a two-sided mode with known starting health and tower counts, since scores are
 * measured against them. Tests change the manager's fields and game data directly between calls.
 */
#include <gtest/gtest.h>

#include "Side.h"
#include "protocol/events/StatisticValue.h"
#include "protocol/events/TeamLeaderBoardEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {
namespace {

constexpr std::uint16_t RED = SharedGameManager::SOLA_TEAM_ID;
constexpr std::uint16_t BLUE = SharedGameManager::LUMA_TEAM_ID;
constexpr std::uint16_t NOBODY = SharedGameManager::NO_TEAM_ID;

class TeamScoreTest : public testing::Test {
protected:
    // The two sides start with different health and tower counts, so mixing them up changes the
    // scores. The log is cleared so that a later check for an empty log sees nothing from the
    // setup.
    void SetUp() override {
        shared.currentGameMode = NetworkGameMode::RED_VS_BLUE_MODE;
        shared.teamStartingGoalHP = {{RED, 5000}, {BLUE, 6000}};
        shared.teamStartingGoalCount = {{RED, 2}, {BLUE, 3}};
        side.log.Clear();
    }

    Side side;
    SharedGameManager& shared = side.shared;
    SharedLeaderboardManager& board = *shared.sharedLeaderBoardManager;
};

constexpr int FALLEN = 8192;  // what a felled tower adds to the score

TEST_F(TeamScoreTest, ASideScoresItsHealthAndTheOthersFallenTowers) {
    // A score is the share of starting health left, in percent and rounded up, plus 8192 for each
    // tower the other side has lost. Blue with 2000 of 6000 gets 33.3, hence 34; red with 1 of
    // 5000 gets 1 rather than 0. Blue's fall from 3 towers to 1 gives red 2 * 8192.
    const struct {
        const char* name;
        std::uint32_t blueHealth;
        std::uint32_t redHealth;
        int blueTowers;
        int redTowers;
        int blueScore;
        int redScore;
    } cases[] = {
        {"untouched", 6000, 5000, 3, 2, 100, 100},
        {"a last breath is a percent", 6000, 1, 3, 1, 100 + FALLEN, 1},
        {"two towers of the other side fell", 2000, 5000, 1, 2, 34, 100 + 2 * FALLEN},
        {"all is lost", 0, 5000, 0, 2, 0, 100 + 3 * FALLEN},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        // Called twice per row: the first call must report a change, the second none. All rows
        // share one board, so each has to differ from the row before it.
        const auto update = [&] {
            return shared.ModifyTeamBuildingHealthAndGenerateEventIfNecessary(expected.blueHealth, expected.redHealth,
                                                                              expected.blueTowers, expected.redTowers);
        };
        EXPECT_TRUE(update());
        EXPECT_EQ(board.GetTeamScore(BLUE), expected.blueScore);
        EXPECT_EQ(board.GetTeamScore(RED), expected.redScore);
        EXPECT_FALSE(update()) << "nothing changed";
    }
    EXPECT_EQ(side.log.Text(), "");

    // Without a starting value there is nothing to measure health against, so the call reports no
    // change and logs a message.
    shared.teamStartingGoalHP.erase(RED);
    EXPECT_FALSE(shared.ModifyTeamBuildingHealthAndGenerateEventIfNecessary(1, 1, 1, 1));
    EXPECT_TRUE(side.log.Contains("Maybe no crystals?"));
}

TEST_F(TeamScoreTest, TheLastHealthyTowerWinsAndTimeDecidesTheRest) {
    shared.modeStartTime = 10;
    shared.modeEndTime = 100;
    // The match runs from 10 to 100. A fallen side loses from 13 on, three after the start, and
    // scores are compared from 97 on, three before the end. One felled tower outweighs any
    // percentage: 40 + 8192 beats 60.
    const struct {
        const char* name;
        float now;
        std::uint16_t red;
        std::uint16_t blue;
        std::uint16_t winner;
    } cases[] = {
        {"too early to tell", 12.9F, 0, 40, NOBODY},
        {"red is gone", 13, 0, 40, BLUE},
        {"blue is gone", 13, 40, 0, RED},
        {"nobody stands", 13, 0, 0, NOBODY},
        {"both stand", 96.9F, 60, 40, NOBODY},
        {"the healthier one at the end", 97, 60, 40, RED},
        {"who felled more towers at the end", 97, 60, 40 + FALLEN, BLUE},
        {"a draw goes to red", 97, 40, 40, RED},
    };
    for (const auto& expected : cases) {
        side.serverTime = expected.now;
        board.SetTeamScore(RED, expected.red);
        board.SetTeamScore(BLUE, expected.blue);
        EXPECT_EQ(shared.GetWinningTeam(), expected.winner) << expected.name;
        // Without a winner there is no rank to look up.
        if (expected.winner == NOBODY) continue;
        EXPECT_EQ(board.GetDisplayRankForTeam(expected.winner), 1) << expected.name;
    }
    // Time and scores are still those of the last row, where red won, so the missing end alone
    // changes the answer.
    shared.modeEndTime = -1;
    EXPECT_EQ(shared.GetWinningTeam(), NOBODY) << "without an end";
}

TEST_F(TeamScoreTest, ARepairCostsItsShareOfTheBuilding) {
    GameData& data = *shared.gameData;
    // Adds up the parts of the price and checks that each is wood. A free repair gives 0, with or
    // without parts.
    const auto costAt = [&](float remaining) {
        float sum = 0;
        for (const StatisticValue& part : shared.GetRepairCost(AbilityType::WALL, remaining)) {
            EXPECT_EQ(part.statisticType, StatisticType::WOOD);
            sum += part.value;
        }
        return sum;
    };
    // The cost is the price times the missing share, less the discount, rounded to the nearest
    // whole number with halves going to the even one: 10 * 0.75 = 7.5 becomes 8, but 5 * 0.5 = 2.5
    // becomes 2. Slight damage can therefore cost nothing.
    const struct {
        float price;
        float discount;
        float remaining;
        float cost;
    } cases[] = {
        {10, 0, 0.25F, 8}, {5, 0, 0.25F, 4}, {5, 0, 0.5F, 2}, {10, 0.5F, 0, 5}, {10, 0, 0.99F, 0}, {10, 0, 1, 0},
    };
    for (const auto& expected : cases) {
        // The price and discount are replaced between calls, so GetRepairCost has to read them
        // afresh.
        data.abilityCosts.Set(AbilityType::WALL, {{StatisticType::WOOD, expected.price}});
        data.discountToRepair = expected.discount;
        EXPECT_FLOAT_EQ(costAt(expected.remaining), expected.cost) << expected.price << " at " << expected.remaining;
    }
    EXPECT_TRUE(shared.GetRepairCost(AbilityType::CHAIN_LIGHTNING, 0).empty());
}

TEST_F(TeamScoreTest, SidesHaveNamesOnlyWhereTheyFight) {
    EXPECT_EQ(SharedGameManager::GetTeamForPosition({0, 0.1F}), RED);
    // The boundary itself, y = 0, belongs to blue.
    EXPECT_EQ(SharedGameManager::GetTeamForPosition({0, 0}), BLUE);
    EXPECT_EQ(shared.GetPredefinedTeamName(RED), "SOLA");
    EXPECT_EQ(shared.GetPredefinedTeamName(BLUE), "LUMA");
    // The same team id has a name in one mode and none in another.
    shared.currentGameMode = NetworkGameMode::ROYALE_MODE;
    EXPECT_EQ(shared.GetPredefinedTeamName(RED), "");
}

}  // namespace
}  // namespace zandrel
