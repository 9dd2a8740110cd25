/*
 * Checks path finding and line of sight on small maps drawn as text. Draw turns a picture into a
 * grid and marks its blocked cells, AllOf and PlaceOf turn symbols into world places, and Walked
 * writes a found way back into the picture, so that a failure shows the route. The helpers read
 * the picture last drawn, so Draw has to come before them.
 */
#include <gtest/gtest.h>
#include <limits>
#include <string>
#include <vector>

#include "Side.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// Rows from the top; '#' is blocked, and so is the lower-case 'e'.
using Picture = std::vector<std::string>;

struct PathManagerTest : testing::Test, Side {
    // The grid needs its new size before cells are marked, because AllOf asks currentGrid for
    // their world places. 'E' stays free, so the letter of the end also tells whether it can be
    // entered.
    PathManager& Draw(const Picture& picture) {
        map = picture;
        const int width = static_cast<int>(map.front().size());
        const int height = static_cast<int>(map.size());
        shared.gridManager->ResetWorldStateWithSize(width, height);
        shared.pathManager->InitializeNodeArray2D(width, height);
        for (const char blocked : {'#', 'e'}) {
            for (const KessVec2 place : AllOf(blocked))
                shared.pathManager->SetIsBlockedWorldPosition(place, true);
        }
        return *shared.pathManager;
    }
    std::vector<KessVec2> AllOf(char symbol) const {
        std::vector<KessVec2> places;
        for (int row = 0; row < static_cast<int>(map.size()); ++row) {
            for (int x = 0; x < static_cast<int>(map.front().size()); ++x) {
                if (SymbolAt(x, row) != symbol) continue;
                // Pictures are read from the top while y grows upwards: row 0 of three rows
                // becomes y = 2.
                const Vector2i cell{x, static_cast<int>(map.size()) - 1 - row};
                places.push_back(shared.gridManager->currentGrid.GetWorldPositionFromArrayPosition(cell));
            }
        }
        return places;
    }
    // Throws if the symbol is not in the picture, as at() checks its index.
    KessVec2 PlaceOf(char symbol) const { return AllOf(symbol).at(0); }
    char SymbolAt(int x, int row) const { return map[static_cast<std::size_t>(row)][static_cast<std::size_t>(x)]; }
    /// The picture with the places of the way numbered in their order.
    Picture Walked(const std::vector<KessVec2>& way) const {
        Picture walked = map;
        // One character for each place, so this can only number ways of up to nine places.
        char number = '1';
        for (const KessVec2 place : way) {
            const Vector2i cell = shared.gridManager->currentGrid.GetArrayPositionFromWorldPosition(place);
            walked[map.size() - 1 - static_cast<std::size_t>(cell.y)][static_cast<std::size_t>(cell.x)] = number++;
        }
        return walked;
    }

    Picture map;
};

TEST_F(PathManagerTest, FindsShortWaysWithFewTurns) {
    // The start is not part of a way, so an end in sight gives one place. Where no way exists, the
    // result is present but empty and the picture stays as drawn.
    const struct {
        const char* name;
        Picture map;
        Picture walked;
    } cases[] = {
        {"in sight", {"S....", ".....", "....E"}, {"S....", ".....", "....1"}},
        {"next door", {"SE."}, {"S1."}},
        {"around a wall", {"S.#.E", "..#..", "....."}, {"S.#.3", "..#2.", "..1.."}},
        {"not between two corners", {"S#.", "#E.", "..."}, {"S#.", "#E.", "..."}},
        {"to a free place beside the end", {".....", "S..e.", "....."}, {".....", "S.1e.", "....."}},
        {"walled in", {"S.#..", "..#.E", "..#.."}, {"S.#..", "..#.E", "..#.."}},
    };
    for (const auto& [name, picture, walked] : cases) {
        PathManager& paths = Draw(picture);
        const KessVec2 end = AllOf('E').empty() ? PlaceOf('e') : PlaceOf('E');
        // Begins as true, so that the check below fails unless FindPath itself writes false.
        bool hitLimit = true;
        const auto way = paths.FindPath(PlaceOf('S'), end, 1200, hitLimit);
        ASSERT_TRUE(way) << name;
        EXPECT_EQ(Walked(*way), walked) << name;
        EXPECT_FALSE(hitLimit) << name;
    }
}

TEST_F(PathManagerTest, GivesUpAtItsLimitNearTheEnd) {
    PathManager& paths = Draw({".........##", "S........#E", ".........##"});
    bool hitLimit = false;
    const auto way = paths.FindPath(PlaceOf('S'), PlaceOf('E'), 12, hitLimit);
    EXPECT_TRUE(hitLimit);
    ASSERT_TRUE(way);
    // The last free cell before the wall is column 8 of 11, and the middle column 5 is x = 0,
    // hence x = 3.
    EXPECT_EQ(way->back(), (KessVec2{3, 0.0F})) << "beside the wall";
}

TEST_F(PathManagerTest, StartAndEndNeedAFreeCell) {
    PathManager& paths = Draw({"Se."});
    bool hitLimit = false;
    // No result at all, unlike the empty way of a walled-in start.
    EXPECT_FALSE(paths.FindPath(PlaceOf('S'), PlaceOf('e'), 99, hitLimit)) << "only the start is free";
    EXPECT_EQ(paths.FindPath(PlaceOf('S'), PlaceOf('S'), 99, hitLimit), std::vector{PlaceOf('S')});
}

TEST_F(PathManagerTest, SeesPastObstaclesBesideTheLine) {
    constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();
    // A blocked cell straight above B leaves the sight open, one straight below A closes it. Do
    // not count on the same answer when the ends are swapped.
    const struct {
        Picture map;
        bool isSeen;
    } cases[] = {
        {{"A...B"}, true},
        {{"A.#.B"}, false},
        {{"A...#", "....B", "....."}, true},
        {{"A#...", "....B", "....."}, false},
        {{"A....", "....B", "#...."}, true},
        {{"A....", "#...B", "....."}, false},
        {{"A..", ".#.", "..B"}, false},
        {{"A#.", "...", "..B"}, false},
    };
    for (const auto& [picture, isSeen] : cases) {
        PathManager& paths = Draw(picture);
        EXPECT_EQ(paths.CheckWorldLineOfSight(PlaceOf('A'), PlaceOf('B')), isSeen) << picture.front();
    }
    EXPECT_FALSE(Draw({"A"}).CheckWorldLineOfSight({NOT_A_NUMBER, 0}, {}));
}

TEST_F(PathManagerTest, NamesTheFreeCellsAround) {
    PathManager& paths = Draw({"#.#", ".C#", "###"});
    // The order counts too: the left cell comes before the upper one. All diagonal cells are
    // blocked here, so nothing is said about them.
    EXPECT_EQ(paths.GetOpenAdjacentCells(PlaceOf('C')), (std::vector<KessVec2>{{-1, 0}, {0, 1}}));
}

}  // namespace
}  // namespace zandrel
