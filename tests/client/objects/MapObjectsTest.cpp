/*
 * Plays a match in each of four modes with loaded art, from the start until the client leaves the
 * match states. The log must then hold no error, and after LeaveGame no parent may have a child
 * left.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/objects/ParentTransformType.h"

namespace zandrel {
namespace {

// The client complains when it has numbered what lies on the map in another way than the server.
TEST(MapObjectsTest, WholeMatchesOfEveryModeAreShownWithoutAnErrorAndLeaveNothing) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD,
                                       NetworkRoomMode::RVB, NetworkRoomMode::DEFENSE}) {
        SCOPED_TRACE(static_cast<int>(mode));
        TestClient client(TestClient::Art::LOADED);
        // Set before Play, which starts the match.
        client.hub->desiredStageId = mode == NetworkRoomMode::DEFENSE ? "easy" : "";
        ASSERT_TRUE(client.Play(mode));
        ASSERT_TRUE(client.RunUntil([&] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 120));
        EXPECT_TRUE(client.RunUntil([&] { return !IsMatch(client.hub->gameState); }, 900));
        EXPECT_FALSE(client.logger.Contains("ERROR")) << client.logger.Text();
        client.hub->LeaveGame();
        // Walks the enum by number, so it relies on values without gaps and on MARK being the
        // last. A kind added behind it would go unchecked.
        for (int kind = 0; kind <= static_cast<int>(ParentTransformType::MARK); ++kind) {
            const SceneObject& parent = client.hub->ParentOf(static_cast<ParentTransformType>(kind));
            EXPECT_EQ(parent.NumChildren(), 0U) << parent.name;
        }
    }
}

}  // namespace
}  // namespace zandrel
