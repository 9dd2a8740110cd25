/*
 * Plays whole matches without people and judges them by their results: the same seed must repeat a
 * match, each listed mode must end properly, and players must keep moving.
 */
#include <gtest/gtest.h>

#include "hosting/ResourceFolder.h"
#include "hosting/SimulatedMatch.h"

namespace zandrel {
namespace {

SimulatedMatchResult Play(NetworkRoomMode mode, std::uint64_t seed, int numPlayers = 10) {
    const ResourceFolder resources(BUILD_FOLDER "/data/Resources");
    SimulatedMatchSettings settings;
    settings.mode = mode;
    settings.seed = seed;
    settings.numPlayers = numPlayers;
    settings.logLevel = LogLevel::WARN;
    return SimulatedMatch(resources, settings).Run();
}

TEST(SimulatedMatchTest, OneSeedIsOneMatch) {
    const SimulatedMatchResult first = Play(NetworkRoomMode::ROYALE_MODE, 3);
    const SimulatedMatchResult again = Play(NetworkRoomMode::ROYALE_MODE, 3);
    EXPECT_EQ(first.checksum, again.checksum);
    EXPECT_EQ(first.winner, again.winner);
    EXPECT_EQ(first.matchSeconds, again.matchSeconds);
    // Another seed must give another checksum, or the equal ones above would mean little.
    EXPECT_NE(first.checksum, Play(NetworkRoomMode::ROYALE_MODE, 4).checksum);
}

TEST(SimulatedMatchTest, EveryModeEndsWithAWinnerAndWithoutErrors) {
    for (const NetworkRoomMode mode :
         {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::ROYALE_TRAINING, NetworkRoomMode::HOLD_THE_GOLD,
          NetworkRoomMode::GOLD_TRAINING, NetworkRoomMode::RVB, NetworkRoomMode::DEFENSE, NetworkRoomMode::TUTORIAL}) {
        // Names the mode in each failure below, as a number.
        SCOPED_TRACE(static_cast<int>(mode));
        const SimulatedMatchResult result = Play(mode, 5);
        EXPECT_FALSE(result.winner.empty());
        EXPECT_EQ(result.numErrors, 0);
        for (const std::uint32_t bytes : result.updateBytes)
            ASSERT_LT(bytes, 1024U);
    }
}

TEST(SimulatedMatchTest, NobodyStandsStillForLong) {
    for (const std::uint64_t seed : {1U, 2U}) {
        // The loop keeps the whole result alive, though it names only its players.
        for (const auto& [id, player] : Play(NetworkRoomMode::ROYALE_MODE, seed, 50).players)
            EXPECT_LT(player.secondsStanding, 60) << "seed " << seed << ", " << player.name;
    }
}

}  // namespace
}  // namespace zandrel
