/*
 * Plays two matches one after the other in the same arena and checks that each hands over one log
 * with its own player.
 */
#include <gtest/gtest.h>

#include "rules/match/MatchData.h"
#include "simulation/Arena.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {
namespace {

struct ReadingArena : Arena {
    // Keeps a copy of each log, so that after both matches a log handed over twice or with players
    // left from before would show.
    void LogMatchData(const MatchData& data) override { logs.push_back(data); }

    std::vector<MatchData> logs;
};

TEST(MatchReportsTest, EachMatchOfAManagerHandsOverItsOwnLogOnce) {
    ReadingArena arena;
    for (const char* userID : {"ann", "ben"}) {
        arena.Start(Arena::PrivateRoom(NetworkRoomMode::HOLD_THE_GOLD));
        arena.Join(1, ObjectType::WIZARD, userID);
        arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD);
        arena.ChangeTo(NetworkGameMode::HOLD_THE_GOLD, NetworkGameState::ENDING_SCREEN);
        arena.match->EndGame();
    }
    ASSERT_EQ(arena.logs.size(), 2U);
    EXPECT_EQ(arena.logs[0].playerIds, std::vector<std::string>{"ann"});
    EXPECT_EQ(arena.logs[1].playerIds, std::vector<std::string>{"ben"});
}

}  // namespace
}  // namespace zandrel
