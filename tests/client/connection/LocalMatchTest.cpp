#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

TEST(LocalMatchTest, NobodyWarmsUpForLongOnTheirOwnMachine) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD,
                                       NetworkRoomMode::DEFENSE, NetworkRoomMode::RVB}) {
        SCOPED_TRACE(NameOf(mode));
        TestClient client;
        ASSERT_TRUE(client.Play(mode));
        EXPECT_TRUE(client.RunUntil([&client] { return client.hub->gameState == GameState::OFFLINE_PLAYING; }, 20));
    }
}

}  // namespace
}  // namespace zandrel
