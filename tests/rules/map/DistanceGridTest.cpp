/*
 * Checks the cost field that DistanceGrid::RefreshGrid computes from cell costs and goals, mostly
 * by comparing the whole printed grid, whose first row is y = 0.
 */
#include <gtest/gtest.h>

#include "Side.h"
#include "rules/map/DistanceGrid.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

TEST(DistanceGridTest, CountsTheCheapestWayToTheNearestGoal) {
    Side side;
    DistanceGrid grid(side.shared);
    grid.Initialize(5, 3);
    // The goal at {99, 0} lies outside the 5x3 grid and has no effect.
    grid.SetGoalPositions({{0, 0}, {99, 0}});
    // Leaves one gap in column 3, so {4, 2} costs 40 + 50 + 10 = 100.
    for (int y = 0; y < 3; ++y)
        grid.SetPositionCost(3, y, y == 2 ? 50 : DistanceGrid::IMPASSABLE);
    grid.SetPositionCost(0, 0, 1000);  // who stands on the goal has arrived
    EXPECT_TRUE(grid.RefreshGrid());
    EXPECT_EQ(grid.ToString(),
              "size: 5x3\n"
              "0,10,20,1073741823,120,\n"
              "10,20,30,1073741823,110,\n"
              "20,30,40,90,100,\n");

    grid.SetPositionCost(3, 2, DistanceGrid::IMPASSABLE);
    EXPECT_TRUE(grid.RefreshGrid());
    EXPECT_EQ(grid.GetCostFrom(4, 2), DistanceGrid::UNREACHABLE);
    EXPECT_EQ(grid.GetCostFrom(-1, 0), DistanceGrid::UNREACHABLE);
    grid.SetGoalPositions({});
    EXPECT_TRUE(grid.RefreshGrid());
    EXPECT_EQ(grid.GetCostFrom(0, 0), DistanceGrid::UNREACHABLE);
}

TEST(DistanceGridTest, ARoadIsWorthADetour) {
    Side side;
    DistanceGrid grid(side.shared);
    grid.Initialize(5, 3);
    // From {4, 0} the straight way costs 10 + 3 * 100 = 310, the detour along the bottom row only
    // 53.
    for (int x = 1; x < 4; ++x) {
        grid.SetPositionCost(x, 0, 100);
        grid.SetPositionCost(x, 1, x == 2 ? 500 : 100);
        grid.SetPositionCost(x, 2, 1);
    }
    grid.SetGoalPositions({{0, 0}});
    EXPECT_TRUE(grid.RefreshGrid());
    EXPECT_EQ(grid.ToString(),
              "size: 5x3\n"
              "0,100,200,153,53,\n"
              "10,110,522,123,43,\n"
              "20,21,22,23,33,\n");
}

}  // namespace
}  // namespace zandrel
