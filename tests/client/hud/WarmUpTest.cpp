/*
 * Lets the waiting time before a match run out while the local player holds a score, and measures
 * how long after its end the announcement appears.
 */
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {
namespace {

TEST(WarmUpTest, ItsBestAreToldOnceNobodyCanOvertakeThem) {
    TestClient client;
    GameManager& hub = *client.hub;
    ASSERT_TRUE(client.Play(NetworkRoomMode::RVB));
    const SharedGameManager& rules = *hub.sharedGameManager;
    std::vector<float> secondsAfterEnd;
    hub.playerNews->AnnouncementShown.Add([&](const std::string&, const std::string&) {
        secondsAfterEnd.push_back(hub.lastReceivedServerTime - rules.GameEndTime());
    });
    // The score is written again on each poll, so the player still holds 7 when the waiting ends.
    client.RunUntil([&] {
        rules.sharedLeaderBoardManager->SetScore(static_cast<std::uint16_t>(hub.localPlayer->ServerObjectID()), 7);
        return !rules.IsWaitingGame();
    });
    ASSERT_EQ(secondsAfterEnd.size(), 1U);
    // Anything from 0.8 to 1.2 seconds passes.
    EXPECT_NEAR(secondsAfterEnd.front(), 1, 0.2F);
}

}  // namespace
}  // namespace zandrel
