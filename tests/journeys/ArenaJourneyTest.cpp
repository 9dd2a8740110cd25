/*
 * Plays matches among bots in several modes and seeds, takes a picture of each on two screen
 * shapes, and at the end fails if the log says that a picture was missing. One client plays them
 * all in turn, so PlayOn leaves each match before the next begins.
 */
#include "Journey.h"

namespace zandrel {
namespace {

struct ArenaJourney : Journey {
    /// Among bots, a while after the match has begun. The seed chooses the map.
    void PlayOn(NetworkRoomMode mode, std::uint64_t seed, const std::string& picture) {
        // The seed is copied into the function, which the services keep after this call has
        // returned.
        client.services.matchSeed = [seed] { return seed; };
        client.hub->desiredStageId = mode == NetworkRoomMode::DEFENSE ? "extreme" : "";
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([this] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        Run(8);
        TakePicture(picture);
        SetScreen(844, 390);
        Run(0.3);
        TakePicture(picture);
        // The next match starts on the wide screen again.
        SetScreen(1280, 720);
        client.hub->LeaveGame();
        Run(0.5);
    }
};

TEST_F(ArenaJourney, EveryLandIsDrawnWithAllThatStandsInIt) {
    PlayOn(NetworkRoomMode::ROYALE_MODE, 1, "royale-1");
    PlayOn(NetworkRoomMode::ROYALE_MODE, 2, "royale-2");
    PlayOn(NetworkRoomMode::RVB, 1, "camps-1");
    PlayOn(NetworkRoomMode::RVB, 2, "camps-2");
    PlayOn(NetworkRoomMode::RVB, 3, "camps-3");
    PlayOn(NetworkRoomMode::HOLD_THE_GOLD, 1, "gold");
    PlayOn(NetworkRoomMode::DEFENSE, 1, "defense");
    PlayOn(NetworkRoomMode::ROYALE_TRAINING, 1, "training");
    EXPECT_FALSE(client.logger.Contains("there is no picture")) << client.logger.Text();
}

}  // namespace
}  // namespace zandrel
