/*
 * Plays four modes in a local match and checks that play begins before the limit of 20 and that
 * the countdown had run down by then.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

TEST(LocalMatchTest, NobodyWarmsUpForLongOnTheirOwnMachineAndTheCountdownIsTrue) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD,
                                       NetworkRoomMode::DEFENSE, NetworkRoomMode::RVB}) {
        SCOPED_TRACE(NameOf(mode));
        TestClient client;
        ASSERT_TRUE(client.Play(mode));
        const GameManager& hub = *client.hub;
        float secondsLeft = 0;
        const auto hasBegun = [&] {
            if (hub.gameState == GameState::OFFLINE_PLAYING) return true;
            // Not reached once play has begun, so secondsLeft keeps the last value before it; the
            // end time may miss zero by 1.1.
            secondsLeft = hub.sharedGameManager->modeEndTime - hub.lastReceivedServerTime;
            return false;
        };
        EXPECT_TRUE(client.RunUntil(hasBegun, 20));
        EXPECT_NEAR(secondsLeft, 0, 1.1);
    }
}

}  // namespace
}  // namespace zandrel
