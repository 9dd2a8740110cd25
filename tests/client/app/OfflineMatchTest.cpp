#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

TEST(OfflineMatchTest, APlayerWhoPressesPlayIsInAMatchAmongBots) {
    TestClient client;
    ASSERT_TRUE(client.Play(NetworkRoomMode::ROYALE_MODE));
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->allPlayersObjectIds.Size() > 5; }));
    EXPECT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
}

TEST(OfflineMatchTest, NothingIsLeftOfAMatchThatWasLeft) {
    TestClient client;
    for (int match = 0; match < 3; ++match) {
        ASSERT_TRUE(client.Play());
        client.Run(1);
        client.hub->LeaveGame();
        EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
        EXPECT_FALSE(client.hub->localPlayer);
        EXPECT_TRUE(client.hub->allGameObjects.Empty());
        EXPECT_TRUE(client.hub->clientPhysicsComponents.Empty());
        client.Run(0.5);
        EXPECT_EQ(client.hub->smoothLocalServerTime, 0);
    }
    EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
}

}  // namespace
}  // namespace zandrel
